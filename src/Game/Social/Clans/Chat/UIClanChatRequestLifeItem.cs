/*
 * Shows a request as its text, a row of hearts with a count, and a button for the other members.
 * Show compares the new message with the one stored by the previous call, so that lives received
 * in between are animated. Clicks go to the enclosing ClanChatView, which sends the life and loads
 * the newest messages.
 */
namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>A chat message in which a member asks for lives. Each of the other members can give one life, which fills a heart.</summary>
public sealed class UIClanChatRequestLifeItem : ChatBubble, IView<ClanChatMsgRequestLife>
{
    const float HeartSide = 44,
        ButtonWidth = 190,
        PleaWidth = 360,
        FillingSeconds = .5f;

    readonly Label plea = new("", Styles.Small)
    {
        Width = PleaWidth,
        Height = 40,
        Align = Anchor.Left,
    };
    readonly Row hearts = new();
    readonly Label number = new("", Styles.Body with { Size = 34, Weight = FontWeight.Black });
    readonly KitSmallButton help = new(ButtonColour.Green, "clan.chat.help", ButtonWidth),
        helped = new(ButtonColour.Grey, "clan.chat.done", ButtonWidth);
    ClanChatMsgRequestLife message = new();

    public UIClanChatRequestLifeItem()
        : this(new(0) { Width = ContentWidth, Align = Anchor.Left }) { }

    UIClanChatRequestLifeItem(Row row)
        : base(row)
    {
        row.Add(new Column(2) { Align = Anchor.Left, Children = [plea, new Row(10) { Children = [hearts, number] }] }, new Spacer(), help, helped);
        help.Clicked += () => GetInParents<ClanChatView>()!.Answer(message, help.WorldPosition);
        // Still clickable: Answer sees that the message is answered, and only tells the player so.
        helped.Clicked += () => GetInParents<ClanChatView>()!.Answer(message, helped.WorldPosition);
    }

    public void Show(ClanChatMsgRequestLife message)
    {
        // Must be read before the field is replaced. For a different request it equals the new
        // count, so a reused bubble animates nothing.
        int before = message.timestamp == this.message.timestamp ? this.message.received : message.received;
        this.message = message;
        // The names of players with the season pass are golden.
        bool isGolden = message.request >= ClanChatView.LivesPerRequestWithPass;
        Show(message, message.IsOwn ? "own" : "words", isGolden);
        (help.Active, helped.Active) = (!message.IsOwn && !message.isAnswered, !message.IsOwn && message.isAnswered);
        plea.Text = message.Text;
        // A negative gap makes the hearts overlap: eight take 8 * 44 - 7 * 10 = 282, five take 5 *
        // 44 - 4 * 3 = 208.
        hearts.Gap = isGolden ? -10 : -3;
        number.Text = $"{message.received}/{message.request}";
        // Hearts are only added. After a request for 8, one for 5 hides the last three.
        while (hearts.Children.Count < message.request)
            hearts.Add(new KitIcon("icons/heart", HeartSide));
        for (int i = 0; i < hearts.Children.Count; i++)
        {
            var heart = (KitIcon)hearts.Children[i];
            heart.Active = i < message.request;
            heart.Picture = App.Art.Get(i < message.received ? "icons/heart" : "social/heart-empty");
            // If the count rises from 2 to 4, the hearts at 2 and 3 bounce.
            if (i >= before && i < message.received)
                heart.ScaleFrom(2, FillingSeconds).Ease(Ease.OutBounce);
        }
        if (before < message.received)
            Face.ScaleFrom(1.3f, FillingSeconds).Ease(Ease.OutBounce);
    }

    protected override void OnUpdate() => help.Interactable = !(GetInParents<ClanChatView>()?.IsAnswering(message) ?? false);
}
