using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>
/// A message in the chat: the writer's face, and the content in a bubble beside it. For the player's own messages, the face is on the right.
/// </summary>
public abstract class ChatBubble : Row
{
    /// <summary>Width of the content in the bubble.</summary>
    protected const float ContentWidth = 562;

    const float FaceSide = 96,
        NameWidth = 400,
        TailX = 4,
        TailY = 54;

    static readonly TextStyle plain = Styles.Small with { Size = 32, Weight = FontWeight.Black },
        golden = Styles.Gold with { Size = 34, Outline = 5, Shadow = 3 };

    readonly PlayerButton face = new(FaceSide);
    readonly KitName name = new(NameWidth, plain);
    readonly Label time = new("", Styles.Small with { Size = 26 })
    {
        Width = ContentWidth - NameWidth,
        Height = 34,
        Align = Anchor.Right,
    };
    readonly Column paper = new(8) { Padding = new(34, 20, 34, 34), Align = Anchor.TopLeft };
    readonly Image tail = new("social/chat-words-tail") { Components = [new LayoutElement { Ignore = true }] };

    protected ChatBubble(params ReadOnlySpan<SceneObject> content)
        : base(gap: 14)
    {
        (Width, Align) = (PopupPanel.ContentWidth, Anchor.TopLeft);
        paper.Add(new Row { Children = [name, time] });
        foreach (var piece in content)
            paper.Add(piece);
        paper.Add(tail);
        Add(face, paper);
    }

    protected SceneObject Face => face;

    /// <param name="look">Part of the name of the bubble's picture, such as "words".</param>
    protected void Show(ClanChatMsgCommon message, string look, bool isGolden = false)
    {
        var writer = message.Writer;
        face.Show(writer);
        name.Style = isGolden ? golden : plain;
        name.Show(message.IsOwn && writer.HasName ? $"{writer.DisplayName} {Language.Get("clan.chat.you")}" : writer.DisplayName);
        time.Text = GetAgeText(message.timestamp);
        paper.Picture = App.Art.Get($"social/chat-{look}");
        tail.Picture = App.Art.Get($"social/chat-{look}-tail");
        tail.Anchor = message.IsOwn ? Anchor.TopRight : Anchor.TopLeft;
        (tail.X, tail.Y, tail.ScaleX) = (message.IsOwn ? TailX : -TailX, -TailY, message.IsOwn ? -1 : 1);
        // The last child is on the right.
        if (message.IsOwn)
            face.MoveToFront();
        else
            face.MoveToBack();
    }

    static string GetAgeText(string timestamp)
    {
        _ = long.TryParse(timestamp, out long time);
        long minutes = Math.Max(0, GameServerTimer.GetServerTime() - time / 1000) / 60;
        return minutes < 1 ? Language.Get("clan.chat.now")
            : minutes < 60 ? Language.Get("clan.chat.minutes", minutes)
            : minutes < 24 * 60 ? Language.Get("clan.chat.hours", minutes / 60)
            : Language.Get("clan.chat.days", minutes / 24 / 60);
    }
}
