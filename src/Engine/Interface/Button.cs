using Hopreel.Engine.Input;

namespace Hopreel.Engine.Interface;

/// <summary>
/// Answers to taps: it sinks while it is held and springs back. Give it what it shows as children, or a picture of its own
/// with one for the held state. Children move with the face of the button.
/// </summary>
public class Button : SceneObject, IPressable
{
    const float HeldScale = .93f, Stiffness = 520, Damping = 22, OffOpacity = .55f;

    static readonly PerRun<Action<Button>?> clickSound = new(() => null);

    readonly Image? face;
    readonly Drawing.Picture? idle, held;
    float speed;

    public Button() => Touchable = true;

    public Button(string picture, string? heldPicture = null) : this()
    {
        idle = App.Art.Get(picture);
        held = heldPicture == null ? null : App.Art.Get(heldPicture);
        (Width, Height) = (idle.Width, idle.Height);
        face = Add(new Image(idle) { Anchor = Anchor.Fill });
    }

    /// <summary>Called with every button that is clicked, for its sound.</summary>
    public static Action<Button>? ClickSound
    {
        get => clickSound.Value;
        set => clickSound.Value = value;
    }

    public event Action? Clicked;

    /// <summary>A finger went down on it.</summary>
    public event Action? Pressed;

    /// <summary>That finger went up, here or elsewhere, or began to drag something.</summary>
    public event Action? Released;

    public bool IsHeld { get; private set; }

    /// <summary>Whether it makes the usual sound.</summary>
    public bool Silent { get; init; }

    public void ClearListeners() => Clicked = Pressed = Released = null;

    /// <summary>Does what a tap does.</summary>
    public void Click()
    {
        if (!Silent) ClickSound?.Invoke(this);
        Clicked.Raise();
    }

    void IPressable.Press(Touch touch)
    {
        SetHeld(true);
        Pressed.Raise();
    }

    void IPressable.Release(Touch touch)
    {
        SetHeld(false);
        Released.Raise();
    }

    void IPressable.Click(Touch touch) => Click();

    protected override void OnDisable()
    {
        if (IsHeld) ((IPressable)this).Release(null!);
        (PressScale, speed) = (1, 0);
    }

    protected override void OnUpdate()
    {
        float target = IsHeld ? HeldScale : 1, off = target - PressScale;
        if (off == 0 && speed == 0) return;
        speed += (off * Stiffness - speed * Damping) * App.Clock.RealDelta;
        PressScale += speed * App.Clock.RealDelta;
        if (MathF.Abs(off) < .001f && MathF.Abs(speed) < .01f) (PressScale, speed) = (target, 0);
    }

    protected override float DrawnOpacity => Interactable ? 1 : OffOpacity;

    void SetHeld(bool isHeld)
    {
        IsHeld = isHeld;
        if (face != null && held != null) face.Picture = isHeld ? held : idle;
    }
}
