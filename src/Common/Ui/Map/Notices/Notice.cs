namespace Hopreel.Common.Ui.Map.Notices;

/// <summary>A page of the notice board: a short text, and an icon that is shown on the board's roof at the same time.</summary>
public class Notice : SceneObject
{
    const float IconSide = 84,
        Margin = 14;

    public Notice(string icon, string textKey = "")
    {
        (Width, Height) = (NoticeBoard.PageWidth, NoticeBoard.PageHeight);
        Add(
            Words = new Caption(textKey, Styles.Body with { Size = 46 })
            {
                Anchor = Anchor.Fill,
                Width = -2 * Margin,
                Wrap = true,
                LineSpacing = .94f,
            }
        );
        Icon = new KitIcon(icon, IconSide);
    }

    public KitIcon Icon { get; }

    public Caption Words { get; }
}
