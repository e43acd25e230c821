namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture that keeps its shape within a square.</summary>
public class KitIcon : Image
{
    public KitIcon(string picture, float side) : base(picture) => (Width, Height, KeepAspect) = (side, side, true);
}
