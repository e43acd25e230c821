namespace Hopreel.Engine.Interface;

/// <summary>Shows a number on a line and lets it be dragged. Without <see cref="SceneObject.Touchable"/> it only shows.</summary>
public class Slider : Image, IPressable, IDraggable
{
    float min, max = 1, number;

    public Slider(string? picture = null) : base(picture == null ? null : App.Art.Get(picture)) => Touchable = true;

    /// <summary>Raised by dragging and by code alike.</summary>
    public event Action<float>? Changed;

    public float Min
    {
        get => min;
        set
        {
            min = value;
            Value = number;
        }
    }

    public float Max
    {
        get => max;
        set
        {
            max = value;
            Value = number;
        }
    }

    /// <summary>Kept between the ends.</summary>
    public float Value
    {
        get => number;
        set
        {
            float before = number;
            number = Math.Clamp(value, min, Math.Max(min, max));
            Show();
            if (number != before) Changed.Raise(number);
        }
    }

    /// <summary>The value as a share of the way from end to end, 0 to 1.</summary>
    public float NormalisedValue
    {
        get => max > min ? (number - min) / (max - min) : 0;
        set => Value = min + value * (max - min);
    }

    /// <summary>Filled up to the value.</summary>
    public Image? Bar
    {
        get;
        init
        {
            field = value;
            if (value != null) Add(value);
            Show();
        }
    }

    /// <summary>Stands at the value.</summary>
    public SceneObject? Handle
    {
        get;
        init
        {
            field = value;
            if (value != null) Add(value);
            Show();
        }
    }

    /// <summary>How far the handle stays away from the ends.</summary>
    public float Inset { get; init; }

    void IPressable.Press(Touch touch) { }

    void IPressable.Release(Touch touch) { }

    void IPressable.Click(Touch touch) => Follow(touch);

    bool IDraggable.WantsDrag(Touch touch) => MathF.Abs(touch.Position.X - touch.Start.X) > MathF.Abs(touch.Position.Y - touch.Start.Y);

    void IDraggable.DragStart(Touch touch) => Follow(touch);

    void IDraggable.Drag(Touch touch) => Follow(touch);

    void IDraggable.DragEnd(Touch touch) { }

    void Follow(Touch touch)
    {
        var bounds = Bounds;
        NormalisedValue = (FromCanvas(touch.Position).X - bounds.Left - Inset) / (bounds.Width - 2 * Inset);
    }

    void Show()
    {
        float share = NormalisedValue;
        if (Bar != null) Bar.FillAmount = share;
        if (Handle == null) return;
        Handle.Anchor = Anchor.At(share, .5f);
        Handle.X = Inset * (1 - 2 * share);
    }
}
