namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture that fits into a square and keeps its proportions.</summary>
public class KitIcon : Image
{
    public KitIcon(string picture, float side)
        : base(picture) => (Width, Height, KeepAspect) = (side, side, true);
}
