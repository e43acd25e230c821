namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>A row of a list, with its content side by side. The player's own row is golden.</summary>
public class KitRow : Row
{
    public KitRow(float width, float height = 136)
        : base(gap: 24)
    {
        (Width, Height, Padding, Align) = (width, height, new(34, 12, 34, 20), Anchor.Left);
        IsOwn = false;
    }

    public bool IsOwn
    {
        set => Picture = App.Art.Get(value ? "kit/row-own" : "kit/row");
    }
}
