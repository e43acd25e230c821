using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

/// <summary>A row for a friend, with buttons to send them a life once a day and, if the friendship is mutual, to ask them for one.</summary>
public sealed class FriendItem : KitRow, IView<FriendInfoS>
{
    const float PictureSide = 96,
        NameWidth = 250,
        ButtonWidth = 128,
        ButtonHeight = 106;

    readonly PlayerButton face = new(PictureSide);
    readonly KitName name = new(NameWidth, Styles.Body with { Size = 36 });
    readonly Label level = new("", Styles.Small)
    {
        Width = NameWidth,
        Height = 40,
        Align = Anchor.Left,
    };
    readonly KitIconButton ask = new(ButtonColour.Blue, "icons/ask-heart")
    {
        Width = ButtonWidth,
        Height = ButtonHeight,
        Name = "Ask",
    };
    readonly KitIconButton send = new(ButtonColour.Green, "icons/send-heart")
    {
        Width = ButtonWidth,
        Height = ButtonHeight,
        Name = "Send",
    };
    FriendInfoS friend = new();

    public FriendItem()
        : base(PopupPanel.ContentWidth)
    {
        Gap = 18;
        Add(face, new Column(0) { Children = [name, level] }, new Spacer(), ask, send);
        ask.Clicked += () => MessagesManager.Instance.AskLives([friend]);
        send.Clicked += () =>
        {
            MessagesManager.Instance.SendLives([friend]);
            GetInParents<UIInboxPopup>()?.ShowLife(send, face);
        };
    }

    public void Show(FriendInfoS data)
    {
        friend = data;
        Name = data.usertag;
        face.Show(data);
        name.Show(data.DisplayName);
        level.Text = Language.Get("HUD.Level", data.level);
        ask.Active = data.HasMeAsFriend;
    }

    protected override void OnUpdate()
    {
        Show(ask, isLife: false, "icons/ask-heart");
        Show(send, isLife: true, "icons/send-heart");
    }

    // Shows a tick instead of the icon if the player has already done this for the friend today.
    void Show(KitIconButton button, bool isLife, string icon)
    {
        bool isDone = MessagesManager.Instance.HasSentToday(friend.usertag, isLife);
        button.Interactable = !isDone;
        button.Icon.Picture = App.Art.Get(isDone ? "icons/tick" : icon);
    }
}
