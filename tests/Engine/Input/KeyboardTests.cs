/*
 * Presses one key three times within a frame, first fresh and then twice as held, and counts
 * InputReceived: Left is heard three times, while Escape, Space and Enter are heard once.
 */
namespace Hopreel.Tests.Engine.Input;

public class KeyboardTests
{
    [Theory]
    [InlineData(Key.Escape, 1)]
    [InlineData(Key.Space, 1)]
    [InlineData(Key.Enter, 1)]
    [InlineData(Key.Left, 3)]
    public void A_held_key_repeats_but_Escape_Space_and_Enter_act_only_once(Key key, int times)
    {
        using var host = new Host();
        int heard = 0;
        App.Keyboard.InputReceived += () => heard++;
        foreach (bool isHeld in (bool[])[false, true, true])
            App.Keyboard.Press(key, isHeld);
        host.Step();
        Assert.Equal(times, heard);
    }
}
