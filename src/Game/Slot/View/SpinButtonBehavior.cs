using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// Makes a button the spin button: a tap spins as it ends, a longer press while it lasts, and one of a whole second
/// asks for automatic spins. The space bar taps it.
/// </summary>
public sealed class SpinButtonBehavior(SlotController slot) : Component
{
    const float ShortPressTime = .2f, LongPressTime = 1;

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

    // Only where a finger could.
    void TapByKey(Key key)
    {
        if (key != Key.Space || isDown || !App.Touches.Enabled || !Object.IsInteractable) return;
        if (Touches.ObjectAt(Object.ToCanvas(Vector2.Zero))?.GetAbove<Button>() == Object) slot.Spin_Click();
    }

    void Click()
    {
        clicked = true;
        slot.Spin_Click();
    }
}
