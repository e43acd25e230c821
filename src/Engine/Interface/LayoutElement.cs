namespace Hopreel.Engine.Interface;

/// <summary>What an object asks of the row, column or grid that it stands in. A preferred size of -1 leaves its own.</summary>
public sealed class LayoutElement : Component
{
    float preferredWidth = -1, preferredHeight = -1, minWidth, minHeight, grow;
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

    /// <summary>Its share of the length that a row or column of a given length has left; 0 for none.</summary>
    public float Grow
    {
        get => grow;
        set => Change(ref grow, value);
    }

    /// <summary>Stays where it is and takes no room.</summary>
    public bool Ignore
    {
        get => ignore;
        set => Change(ref ignore, value);
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        // In an object initialiser it sits on nothing yet.
        if (Object == null!) return;
        Object.AskForLayout();
        Object.Parent?.AskForLayout();
    }
}
