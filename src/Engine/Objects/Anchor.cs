namespace Hopreel.Engine.Objects;

/// <summary>
/// The part of the parent that an object is positioned against. If it is an area and not a point, the object stretches with that area.
/// Both corners are given as shares of the parent's size: (0, 0) is the lower left corner of the parent, (1, 1) the upper right.
/// </summary>
public readonly record struct Anchor(Vector2 Min, Vector2 Max)
{
    public static readonly Anchor TopLeft = At(0, 1),
        Top = At(.5f, 1),
        TopRight = At(1, 1),
        Left = At(0, .5f),
        Centre = At(.5f, .5f),
        Right = At(1, .5f),
        BottomLeft = At(0, 0),
        Bottom = At(.5f, 0),
        BottomRight = At(1, 0),
        Fill = new(Vector2.Zero, Vector2.One),
        TopWide = new(new(0, 1), Vector2.One),
        BottomWide = new(Vector2.Zero, new(1, 0)),
        MiddleWide = new(new(0, .5f), new(1, .5f)),
        LeftTall = new(Vector2.Zero, new(0, 1)),
        CentreTall = new(new(.5f, 0), new(.5f, 1)),
        RightTall = new(new(1, 0), Vector2.One);

    public static Anchor At(float x, float y) => new(new(x, y), new(x, y));
}
