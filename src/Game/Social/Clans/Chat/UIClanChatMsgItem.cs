/*
 * Shows a text message as a single label, which the private constructor takes as a parameter so
 * that the bubble and the field hold the same object.
 */
namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>A message that consists only of text.</summary>
public sealed class UIClanChatMsgItem : ChatBubble, IView<ClanChatMsgWords>
{
    readonly Label words;

    public UIClanChatMsgItem()
        : this(new("", Styles.Body with { Size = 36 }) { MaxWidth = ContentWidth, Align = Anchor.Left }) { }

    UIClanChatMsgItem(Label words)
        : base(words) => this.words = words;

    public void Show(ClanChatMsgWords message)
    {
        words.Text = message.Text;
        Show(message, "words");
    }
}
