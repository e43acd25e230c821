/*
 * Checks the events of a button: their order in a tap, that a failing sound does not stop the
 * click, and that hiding a held button releases it. ClickSound is static and receives the clicked
 * button, so the tests set it on the class and not on the button.
 */
namespace Hopreel.Tests.Engine.Interface;

public class ButtonTests
{
    [Fact]
    public void A_tap_plays_the_click_sound_and_calls_every_listener_once()
    {
        using var host = new Host();
        var heard = new List<string>();
        Button.ClickSound = button => heard.Add(button.Name);
        var button = App.Root.Add(new Button { Name = "Play" });
        button.Pressed += () => heard.Add("down");
        button.Released += () => heard.Add("up");
        button.Clicked += () => heard.Add("one");
        button.Clicked += () => heard.Add("two");
        host.Tap("Play");
        // The press and release come first, then the sound, which logs the name Play, then the
        // listeners in the order they were added.
        Assert.Equal(["down", "up", "Play", "one", "two"], heard);

        heard.Clear();
        button.Interactable = false;
        host.Tap("Play");
        Assert.Empty(heard);
    }

    [Fact]
    public void A_click_is_raised_even_if_its_sound_fails()
    {
        using var host = new Host();
        bool clicked = false;
        Button.ClickSound = _ => throw new IOException();
        App.Root.Add(new Button { Name = "Play" }).Clicked += () => clicked = true;
        host.Tap("Play");
        Assert.True(clicked);
    }

    [Fact]
    public void A_pressed_button_is_released_when_it_is_hidden()
    {
        using var host = new Host();
        var button = App.Root.Add(new Button());
        bool released = false;
        button.Released += () => released = true;
        host.Down(Vector2.Zero).Step();
        // No step follows before the asserts, so the release has to happen within this assignment.
        button.Active = false;
        Assert.True(released);
        Assert.False(button.IsPressed);
    }
}
