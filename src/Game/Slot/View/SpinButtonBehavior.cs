using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// Makes a button the spin button: a tap spins as it ends, a longer press while it lasts, and one of a whole second
/// asks for automatic spins. The space bar taps it.
/// </summary>
public sealed class SpinButtonBehavior(SlotController slot) : Component
{
    const float ShortPressTime = .2f, LongPressTime = 1;

    /// <summary>No finger has it.</summary>
    const int KeyId = -1;

    double downTime;
    bool isDown, clicked;

    protected override void OnCreate()
    {
        var button = Object.Get<Button>() ?? throw new InvalidOperationException($"{Object} is no button");
        button.Pressed += PointerDown;
        button.Released += PointerUp;
    }

    protected override void OnEnable() => App.Keyboard.Pressed += TapByKey;

    protected override void OnDisable() => App.Keyboard.Pressed -= TapByKey;

    protected override void OnLateUpdate()
    {
        if (!isDown) return;
        double held = App.Clock.Now - downTime;
        if (!clicked && held > ShortPressTime) Click();
        if (held <= LongPressTime) return;
        isDown = false;
        slot.Spin_LongPointerDown();
    }

    void PointerDown()
    {
        (isDown, clicked, downTime) = (true, false, App.Clock.Now);
    }

    void PointerUp()
    {
        // A button that goes away while it is held, alone or with the whole game, asks for nothing.
        if (isDown && !clicked && Object.IsActive && Object.IsInteractable && App.Current.HasFocus) Click();
        isDown = false;
    }

    // What a finger could not reach, behind a window, the key does not either.
    void TapByKey(Key key)
    {
        var middle = Object.ToCanvas(Vector2.Zero);
        if (key != Key.Space || Touches.ObjectAt(middle)?.GetAbove<Button>() != Object) return;
        var pixel = App.Screen.ToPixel(middle);
        App.Touches.Down(pixel.X, pixel.Y, KeyId);
        App.Touches.Up(pixel.X, pixel.Y, KeyId);
    }

    void Click()
    {
        clicked = true;
        slot.Spin_Click();
    }
}
