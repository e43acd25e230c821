namespace Hopreel.Engine.Interface;

/// <summary>Tells the layout around an object which size the object should get. With a preferred width or height of -1, the object keeps its own.</summary>
public sealed class LayoutElement : Component
{
    float preferredWidth = -1,
        preferredHeight = -1,
        minWidth,
        minHeight,
        grow;
    bool ignore;

    public float PreferredWidth
    {
        get => preferredWidth;
        set => Change(ref preferredWidth, value);
    }

    public float PreferredHeight
    {
        get => preferredHeight;
        set => Change(ref preferredHeight, value);
    }

    public float MinWidth
    {
        get => minWidth;
        set => Change(ref minWidth, value);
    }

    public float MinHeight
    {
        get => minHeight;
        set => Change(ref minHeight, value);
    }

    /// <summary>
    /// The object's share of the free length in a row or column, in relation to the values of the other children; 0 for none. Has no effect
    /// if the row or column is only as long as its children need.
    /// </summary>
    public float Grow
    {
        get => grow;
        set => Change(ref grow, value);
    }

    /// <summary>Whether the layout ignores the object, which then keeps its place and takes no space.</summary>
    public bool Ignore
    {
        get => ignore;
        set => Change(ref ignore, value);
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        // In an object initialiser, this component does not belong to an object yet.
        if (Object == null!)
            return;
        Object.RequestLayout();
        Object.Parent?.RequestLayout();
    }
}
