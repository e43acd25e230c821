/*
 * Shows a gift as a box picture, a few words and a button to open it. One bubble displays
 * different gifts as the list scrolls, so Show stores the current message in a field, which the
 * click handler and OnUpdate read. A click hands that message to the enclosing ClanChatView, which
 * talks to the server.
 */
namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>A chat message with a gift: a member has bought something that includes a gift for each of the other members.</summary>
public sealed class UIClanChatBattlePassItem : ChatBubble, IView<ClanChatMsgGift>
{
    const float BoxSide = 104,
        ButtonWidth = 190,
        WordsWidth = 250;

    readonly KitIcon box = new("icons/gift-green", BoxSide);
    readonly Caption words = new("", Styles.Body with { Size = 32 })
    {
        Width = WordsWidth,
        Height = 84,
        Wrap = true,
        Align = Anchor.Left,
    };
    readonly KitSmallButton claim = new(ButtonColour.Orange, "clan.chat.open", ButtonWidth);
    ClanChatMsgGift message = new();

    public UIClanChatBattlePassItem()
        : this(new(12) { Width = ContentWidth, Align = Anchor.Left }) { }

    UIClanChatBattlePassItem(Row row)
        : base(row)
    {
        row.Add(box, words, new Spacer(), claim);
        claim.Clicked += () => GetInParents<ClanChatView>()!.Answer(message, box.WorldPosition);
    }

    public void Show(ClanChatMsgGift message)
    {
        this.message = message;
        Show(message, "gift");
        claim.Active = message.IsUnopened;
        words.Key =
            message.IsOwn ? "clan.chat.gift.own"
            : message.isAnswered ? "clan.chat.gift.taken"
            : "clan.chat.gift";
        // Without the button, the words get 562 - 104 - 12 = 446 instead of 250; the 12 is the
        // row's gap.
        words.Width = claim.Active ? WordsWidth : ContentWidth - BoxSide - 12;
        box.Picture = App.Art.Get(message.isAnswered ? "social/gift-open" : "icons/gift-green");
    }

    /// <summary>
    /// Disabled while the view waits for the server's answer to this gift.
    /// </summary>
    protected override void OnUpdate() => claim.Interactable = !(GetInParents<ClanChatView>()?.IsAnswering(message) ?? false);
}
