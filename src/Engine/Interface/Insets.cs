namespace Hopreel.Engine.Interface;

/// <summary>Space kept free at the edges of a rectangle. One number stands for all four.</summary>
public readonly record struct Insets(float Left, float Top, float Right, float Bottom)
{
    public Insets(float across, float down) : this(across, down, across, down) { }

    public static implicit operator Insets(float all) => new(all, all);
}
