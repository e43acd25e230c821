using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Social.Mail;

/// <summary>
/// A badge on the counter of hearts, with the number of lives that wait in the inbox. While there are such lives, a tap on the counter opens the inbox.
/// </summary>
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
        int count = MessagesManager.Instance.LifeCount;
        if (count > shown)
            badge.ScaleFrom(1.8f, .35f).Ease(Ease.OutBack);
        shown = count;
        badge.ShowCount(presents: 0, UIGameWindow.HasBadges ? count : 0);
        // If no lives wait in the inbox, taps must reach the counter itself.
        Touchable = count > 0;
    }
}
