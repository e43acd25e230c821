namespace Hopreel.Engine.Interface;

/// <summary>
/// Answers to taps: it sinks while it is held and springs back. It shows a picture, its children, or both. While it is held
/// it shows the picture of the same name with "-pressed" at its end, where there is one.
/// Switched off, it and all on it turn grey.
/// </summary>
public class Button : Image, IPressable
{
    const float HeldScale = .92f;

    static readonly PerRun<Action<Button>?> clickSound = new(() => null);

    Picture? held;
    Spring press = new(1);
    double readyAt;

    public Button() => Touchable = true;

    public Button(string picture) : base(picture)
    {
        Touchable = true;
        Wear(picture);
    }

    /// <summary>Called with every button that is clicked, for its sound.</summary>
    public static Action<Button>? ClickSound
    {
        get => clickSound.Value;
        set => clickSound.Value = value;
    }

    public event Action? Clicked;

    /// <summary>What a click does, told where the button is made.</summary>
    public Action WhenClicked
    {
        init => Clicked += value;
    }

    /// <summary>A finger went down on it.</summary>
    public event Action? Pressed;

    /// <summary>That finger went up, here or elsewhere, or began to drag something.</summary>
    public event Action? Released;

    public bool IsHeld { get; private set; }

    /// <summary>Whether it makes the usual sound.</summary>
    public bool Silent { get; init; }

    /// <summary>How far the children go down with the face of the held picture.</summary>
    public float HeldDrop { get; init; }

    /// <summary>Seconds in which it takes no second click.</summary>
    public float Pause { get; init; }

    /// <summary>Does what a tap does.</summary>
    public void Click()
    {
        if (App.Clock.RealNow < readyAt) return;
        readyAt = App.Clock.RealNow + Pause;
        if (!Silent) ClickSound.Raise(this);
        OnClick();
        Clicked.Raise();
    }

    void IPressable.Press(Touch touch)
    {
        IsHeld = true;
        Pressed.Raise();
    }

    void IPressable.Release(Touch touch) => Release();

    void IPressable.Click(Touch touch) => Click();

    /// <summary>What the button itself does at a click, before its listeners hear of it.</summary>
    protected virtual void OnClick() { }

    /// <summary>Shows another picture from now on, in the size that it has.</summary>
    protected void Wear(string picture)
    {
        Picture = App.Art.Get(picture);
        held = App.Art.Has($"{picture}-pressed") ? App.Art.Get($"{picture}-pressed") : null;
    }

    protected override void OnDisable()
    {
        Release();
        press = new(1);
    }

    protected override void OnUpdate() => press.Step(IsHeld ? HeldScale : 1, .3f, IsHeld ? .2f : .65f, App.Clock.RealDelta);

    protected override void Draw(Painter painter)
    {
        painter.Grey |= !Interactable;
        // Only drawing sinks: the scale stays free for other motion, and the finger does not slip off the edge.
        if (press.Value != 1) painter.Canvas.Scale(press.Value, press.Value, Bounds.MidX, Bounds.MidY);
        var shown = Picture;
        if (IsHeld && held != null) Picture = held;
        base.Draw(painter);
        Picture = shown;
        if (IsHeld) painter.Canvas.Translate(0, HeldDrop);
    }

    void Release()
    {
        if (!IsHeld) return;
        IsHeld = false;
        Released.Raise();
    }
}
