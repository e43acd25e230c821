using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Social.Mail;

/// <summary>The letterbox on the map. A tap on it opens the inbox. While messages wait there, its flag is up and the postman sits on it.</summary>
sealed class UIMailNotificationElement : Postbox
{
    const float BoxScale = .7f,
        FlightSeconds = .9f;

    readonly Badge badge = new()
    {
        Anchor = Anchor.Left,
        Position = new(18, 30),
        Scale = 1 / BoxScale,
    };
    bool isDelivering;

    public UIMailNotificationElement()
    {
        (Name, Position, Scale) = ("Inbox", new(-240, -728), BoxScale);
        Add(badge);
        Clicked += () =>
        {
            badge.MarkAsSeen();
            TooltipsController.MarkAsKnown(Name);
            UIMainController.Open<UIInboxPopup>();
        };
    }

    /// <summary>Shows how the postman flies from the letterbox to the middle of the screen. Then calls <paramref name="arrived"/>.</summary>
    public void Deliver(Action arrived)
    {
        isDelivering = true;
        var bringer = new Postman
        {
            Pivot = Postman.Pivot,
            Scale = BoxScale,
            WorldPosition = Postman.WorldPosition,
        };
        UIGameWindow
            .Instance!.TopContainerForFlyingTrans.Add(bringer)
            .Deliver(FlightSeconds, () =>
            {
                isDelivering = false;
                arrived();
            });
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var post = MessagesManager.Instance;
        HasPost = UIGameWindow.HasBadges && post.Count > 0;
        if (HasPost)
            badge.ShowCount(post.GiftCount, post.Count - post.GiftCount);
        else
            badge.ShowCount(0);
        Postman.Active = HasPost && !isDelivering;
    }
}
