namespace Hopreel.Engine.Interface;

/// <summary>A button that is on or off, such as a switch, a check box or a tab.</summary>
public class Toggle : Button
{
    readonly Picture? onPicture,
        offPicture;
    ToggleGroup? group;
    Spring slide;
    bool on;

    public Toggle() { }

    public Toggle(string onPicture, string offPicture)
        : base(offPicture)
    {
        this.onPicture = App.Art.Get(onPicture);
        this.offPicture = Picture;
    }

    /// <summary>Raised when the toggle is turned on or off, whether by the player or by code.</summary>
    public event Action<bool>? Changed;

    public bool IsOn
    {
        get => on;
        set
        {
            if (on == value)
                return;
            on = value;
            if (onPicture != null)
                Picture = on ? onPicture : offPicture;
            if (Mark != null)
                Mark.Active = on;
            if (on)
                group?.TurnOthersOff(this);
            Changed.Raise(on);
        }
    }

    /// <summary>The group in which only one toggle can be on; null for none.</summary>
    public ToggleGroup? Group
    {
        get => group;
        set
        {
            group?.Members.Remove(this);
            group = value;
            group?.Members.Add(this);
            if (on)
                group?.TurnOthersOff(this);
        }
    }

    /// <summary>A child that is visible only while the toggle is on, such as a tick.</summary>
    public SceneObject? Mark
    {
        get;
        init
        {
            field = value;
            if (value != null)
                Add(value).Active = on;
        }
    }

    /// <summary>A child that slides to the right when the toggle is turned on, and to the left when it is turned off.</summary>
    public SceneObject? Knob
    {
        get;
        init
        {
            field = value;
            if (value != null)
                Add(value);
        }
    }

    /// <summary>How far the knob slides from the middle to each side, in canvas units.</summary>
    public float KnobReach { get; init; }

    // In a group, a tap on the toggle that is on changes nothing.
    protected override void OnClick() => IsOn = !on || group != null;

    protected override void OnEnable()
    {
        slide = new(on ? 1 : 0);
        PlaceKnob();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (slide.Step(on ? 1 : 0, .3f, .3f, App.Clock.RealDelta))
            PlaceKnob();
    }

    protected override void OnDestroy() => Group = null;

    void PlaceKnob()
    {
        if (Knob != null)
            Knob.X = KnobReach * (2 * slide.Value - 1);
    }
}
