/*
 * Tests two passing things in the sky: a paper plane that can be tapped and a firework that has to
 * clean up after itself.
 */
namespace Hopreel.Tests.Game.Ui.Map;

public class SkyTests
{
    [Fact]
    public void A_paper_plane_passes_now_and_then_and_opens_its_letter_when_tapped()
    {
        using var game = GameHost.StartOnMap();
        // Waits up to 2000 half seconds, until a plane is within 300 units of the middle and can
        // be tapped.
        for (int i = 0; i < 2000 && !(game.Find("Paper plane") is { } plane && MathF.Abs(Host.Middle(plane).X) < 300); i++)
            game.Step(.5f);
        // The second tap of a double-click changes nothing.
        game.Tap("Paper plane").Tap("Paper plane").Step(1.2f);
        Assert.True(game.IsOpen("InformationTextPopup"));
        Assert.False(game.IsOpen("FlyToolPopup"));
        Assert.Null(game.Find("Paper plane"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_firework_rocket_bursts_and_leaves_nothing_behind()
    {
        using var host = new Host();
        var sky = App.Root.Add(new SceneObject());
        Fireworks.Launch(sky, new(0, 1), new(1, 5));
        host.Step(.8f);
        Assert.NotNull(host.Find("Firework"));
        host.Step(2);
        Assert.Empty(sky.Children);
        // The rocket may not leave anything beside the sky either, so the root is checked too.
        Assert.Equal([sky], App.Root.Children);
    }
}
