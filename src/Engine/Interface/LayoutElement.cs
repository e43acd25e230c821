namespace Hopreel.Engine.Interface;

/// <summary>Tells the layout around an object how to size and place it.</summary>
public sealed class LayoutElement : Component
{
    public float MinWidth { get; init; }

    /// <summary>
    /// The object's share of the free length in a row or column, in relation to the values of the other children; 0 for none. Has no effect
    /// if the row or column is only as long as its children need.
    /// </summary>
    public float Grow { get; init; }

    /// <summary>Whether the layout ignores the object, which then keeps its place and takes no space.</summary>
    public bool Ignore { get; init; }
}
