namespace Hopreel.Game.Ui.Map;

/// <summary>A page of the notice board: a picture and a few words.</summary>
public class Notice : SceneObject
{
    const float IconSide = 104, Margin = 10;

    public Notice(string icon, string textKey = "")
    {
        (Width, Height) = (NoticeBoard.PageWidth, NoticeBoard.PageHeight);
        Add(Icon = new KitIcon(icon, IconSide) { Anchor = Anchor.Left, X = IconSide / 2 });
        Add(Words = new Caption(textKey, Styles.Body with { Size = 35 }) { Anchor = Anchor.Fill, X = (IconSide + Margin) / 2, Width = -IconSide - Margin, Wrap = true });
    }

    public KitIcon Icon { get; }

    public Caption Words { get; }
}
