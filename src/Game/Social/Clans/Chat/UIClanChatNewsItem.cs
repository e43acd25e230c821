using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>A small line between the messages that reports what has happened to a member.</summary>
public sealed class UIClanChatNewsItem : Row, IView<ClanChatMsgNews>
{
    const float FaceSide = 64,
        WordsWidth = 600;

    readonly PlayerButton face = new(FaceSide);
    readonly Label words = new("", Styles.Small with { Size = 30 }) { MaxWidth = WordsWidth };

    public UIClanChatNewsItem()
        : base(gap: 14)
    {
        Width = PopupPanel.ContentWidth;
        Add(face, words);
    }

    public void Show(ClanChatMsgNews message)
    {
        face.Show(message.Writer);
        words.Text = message.Text;
    }
}
