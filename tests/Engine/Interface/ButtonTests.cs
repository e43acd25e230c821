namespace Hopreel.Tests.Engine.Interface;

public class ButtonTests
{
    [Fact]
    public void A_tap_clicks_once_for_every_listener_and_sounds()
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
        Assert.Equal(["down", "up", "Play", "one", "two"], heard);

        heard.Clear();
        button.Interactable = false;
        host.Tap("Play");
        Assert.Empty(heard);
    }

    [Fact]
    public void A_click_counts_though_its_sound_fails()
    {
        using var host = new Host();
        bool clicked = false;
        Button.ClickSound = _ => throw new IOException();
        App.Root.Add(new Button { Name = "Play" }).Clicked += () => clicked = true;
        host.Tap("Play");
        Assert.True(clicked);
    }

    [Fact]
    public void Two_quick_taps_count_once_where_a_pause_is_asked_for()
    {
        using var host = new Host();
        int clicks = 0;
        App.Root.Add(new Button { Name = "Buy", Pause = .5f }).Clicked += () => clicks++;
        host.Tap("Buy").Tap("Buy");
        Assert.Equal(1, clicks);
        host.Step(.5f).Tap("Buy");
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void A_held_button_that_disappears_is_let_go()
    {
        using var host = new Host();
        var button = App.Root.Add(new Button());
        bool released = false;
        button.Released += () => released = true;
        host.Down(Vector2.Zero).Step();
        button.Active = false;
        Assert.True(released);
        Assert.False(button.IsHeld);
    }
}
