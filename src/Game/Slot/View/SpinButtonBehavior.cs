using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// Makes a button the spin button. After a short press, the machine spins when the button is released. After a longer press, it spins while the button is
/// still held. Holding the button for a second starts automatic spins, if the machine's settings allow it. The space bar has the same effect as a tap.
/// </summary>
public sealed class SpinButtonBehavior(SlotController slot) : Component
{
    const float ShortPressTime = .2f,
        LongPressTime = 1;

    /// <summary>Touch number that stands for the space bar. No finger has this number.</summary>
    const int KeyId = -1;

    double downTime;
    bool isDown,
        clicked;

    Vector2 Middle => Object.ToCanvas(Vector2.Zero);

    /// <summary>Whether a finger could reach the button now. False while something, such as a window, covers it.</summary>
    bool CanBeTouched => Touches.ObjectAt(Middle)?.GetInParents<Button>() == Object;

    protected override void OnCreate()
    {
        var button = Object.Get<Button>() ?? throw new InvalidOperationException($"the spin button's behaviour must be added to a Button, not to {Object}");
        button.Pressed += PointerDown;
        button.Released += PointerUp;
    }

    protected override void OnEnable() => App.Keyboard.Pressed += TapByKey;

    protected override void OnDisable() => App.Keyboard.Pressed -= TapByKey;

    protected override void OnLateUpdate()
    {
        if (!isDown)
            return;
        // Once the finger has left the button, only its release counts, even if the finger comes back.
        if (!Object.Contains(((Button)Object).PressingTouch!.Position))
            downTime = double.PositiveInfinity;
        double held = App.Clock.Now - downTime;
        if (!clicked && held > ShortPressTime)
            Click();
        if (!isDown || held <= LongPressTime)
            return;
        isDown = false;
        slot.Spin_LongPointerDown();
    }

    void PointerDown()
    {
        (isDown, clicked, downTime) = (true, false, App.Clock.Now);
    }

    void PointerUp()
    {
        // Does not spin if the press has ended because the button was hidden or disabled, or because the window was minimised.
        if (isDown && !clicked && Object.IsActiveInTree && Object.IsInteractableInTree && App.Current.IsVisible)
            Click();
        isDown = false;
    }

    // The key does nothing if a finger could not reach the button, for example because a window is in front of it.
    void TapByKey(Key key)
    {
        if (key != Key.Space || !CanBeTouched)
            return;
        var pixel = App.Screen.ToPixel(Middle);
        App.Touches.Down(pixel.X, pixel.Y, KeyId);
        App.Touches.Up(pixel.X, pixel.Y, KeyId);
    }

    void Click()
    {
        clicked = true;
        // A press that stops the reels or automatic spins must not start automatic spins when the player keeps holding the button.
        isDown = !slot.CanStop;
        slot.Spin_Click();
    }
}
