using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Social.Mail;

/// <summary>Lies on the hearts' counter and tells how many wait in the inbox. As long as there are some, a tap opens that.</summary>
sealed class UIHeartsNotificationElement : Button
{
    readonly Badge badge = new() { Anchor = Anchor.TopLeft, Position = new(2, -6) };
    int shown;

    public UIHeartsNotificationElement()
    {
        (Name, Anchor) = ("Lives", Anchor.Fill);
        Add(badge);
        Clicked += () => UIMainController.Open<UIInboxPopup>();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        int count = MessagesManager.Instance!.Lives;
        // Something has come.
        if (count > shown) badge.ScaleFrom(1.8f, .35f).Ease(Ease.OutBack);
        shown = count;
        badge.ShowCount(presents: 0, UIGameWindow.HasBadges ? count : 0);
        // Else the counter does what it does without it.
        Touchable = count > 0;
    }
}
