namespace Hopreel.Game.Ui.Kit;

/// <summary>A strip of a list; what it holds stands side by side. The player's own is golden.</summary>
public sealed class KitRow : Row
{
    public KitRow(float width, float height = 136, bool own = false) : base(gap: 24)
    {
        Picture = App.Art.Get(own ? "kit/row-own" : "kit/row");
        (Width, Height, Padding, Align) = (width, height, new(34, 12, 34, 20), Anchor.Left);
    }
}
