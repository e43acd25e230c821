namespace Hopreel.Engine.Interface;

/// <summary>
/// A button that shows a picture, its children, or both. While pressed, the button and its children are drawn a little smaller and brighter. If there is a
/// picture of the same name with "-pressed" added, a pressed button shows that one. While not <see cref="SceneObject.Interactable"/>, the button and its
/// children are drawn grey.
/// </summary>
public class Button : Image, IPressable
{
    const float PressedScale = .92f;

    static readonly PerRun<Action<Button>?> clickSound = new(() => null);

    Picture? pressedPicture;
    Spring press = new(1);

    public Button() => Touchable = true;

    public Button(string picture)
        : base(picture)
    {
        Touchable = true;
        SetPicture(picture);
    }

    /// <summary>Plays the sound of a click. Called for each click on a button that is not <see cref="Silent"/>.</summary>
    public static Action<Button>? ClickSound
    {
        get => clickSound.Value;
        set => clickSound.Value = value;
    }

    public event Action? Clicked;

    /// <summary>Adds a listener to <see cref="Clicked"/> in an object initialiser.</summary>
    public Action WhenClicked
    {
        init => Clicked += value;
    }

    /// <summary>Raised when a finger or the mouse presses the button.</summary>
    public event Action? Pressed;

    /// <summary>Raised when the press ends: the touch ends anywhere, is cancelled or becomes a drag, or the button is deactivated.</summary>
    public event Action? Released;

    public bool IsPressed => PressingTouch != null;

    /// <summary>The touch that presses the button, wherever it has moved since. Null if the button is not pressed.</summary>
    public Touch? PressingTouch { get; private set; }

    /// <summary>Whether clicks make no sound.</summary>
    public bool Silent { get; init; }

    /// <summary>How far the children move down while the button is pressed, to match its "-pressed" picture. In canvas units.</summary>
    public float PressedOffset { get; init; }

    /// <summary>Clicks the button, even if it is not interactable. Raises neither <see cref="Pressed"/> nor <see cref="Released"/>.</summary>
    public void Click()
    {
        if (!Silent)
            ClickSound.Raise(this);
        OnClick();
        Clicked.Raise();
    }

    void IPressable.Press(Touch touch)
    {
        PressingTouch = touch;
        Pressed.Raise();
    }

    void IPressable.Release(Touch touch) => Release();

    void IPressable.Click(Touch touch) => Click();

    /// <summary>Called on a click, before the listeners of <see cref="Clicked"/>.</summary>
    protected virtual void OnClick() { }

    /// <summary>Changes the picture, but not the size of the button.</summary>
    protected void SetPicture(string picture)
    {
        Picture = App.Art.Get(picture);
        pressedPicture = App.Art.Has($"{picture}-pressed") ? App.Art.Get($"{picture}-pressed") : null;
    }

    protected override void OnDisable()
    {
        Release();
        press = new(1);
    }

    protected override void OnUpdate() => press.Step(IsPressed ? PressedScale : 1, .3f, IsPressed ? .2f : .65f, App.Clock.RealDelta);

    protected override void Draw(Painter painter)
    {
        painter.IsGrey |= !Interactable;
        painter.IsBright |= IsPressed;
        // Makes the drawing smaller, but does not change the button's Scale. So other animations can use Scale, and a finger at the edge stays on the button.
        if (press.Value != 1)
            painter.Canvas.Scale(press.Value, press.Value, Bounds.MidX, Bounds.MidY);
        var shown = Picture;
        if (IsPressed && pressedPicture != null)
            Picture = pressedPicture;
        base.Draw(painter);
        Picture = shown;
        if (IsPressed)
            painter.Canvas.Translate(0, PressedOffset);
    }

    void Release()
    {
        if (!IsPressed)
            return;
        PressingTouch = null;
        Released.Raise();
    }
}
