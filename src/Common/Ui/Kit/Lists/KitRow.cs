namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>A row of a list, with its content side by side. A highlighted row, such as the player's own, is golden.</summary>
public class KitRow : Row
{
    public KitRow(float width, float height = 136)
        : base(gap: 24)
    {
        (Width, Height, Padding, Align) = (width, height, new(34, 12, 34, 20), Anchor.Left);
        IsHighlighted = false;
    }

    public bool IsHighlighted
    {
        set => Picture = App.Art.Get(value ? "kit/row-own" : "kit/row");
    }
}
