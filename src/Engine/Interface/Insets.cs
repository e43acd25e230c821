namespace Hopreel.Engine.Interface;

/// <summary>Free space along the edges of a rectangle. A single number can be given for all four edges.</summary>
public readonly record struct Insets(float Left, float Top, float Right, float Bottom)
{
    public Insets(float horizontal, float vertical)
        : this(horizontal, vertical, horizontal, vertical) { }

    public static implicit operator Insets(float all) => new(all, all);
}
