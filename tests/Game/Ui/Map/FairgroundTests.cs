/*
 * Plays with the pictures of the map: balloons, Ferris wheel and popcorn stand. Settings are
 * changed in the prepare step of StartOnMap, and pictures that react to taps are found under "Tap"
 * and their name. Timing carries much of the meaning, since the tests look at the scene in the
 * middle of a movement and after it.
 */
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Tests.Game.Ui.Map;

public class FairgroundTests
{
    [Theory]
    [InlineData(1, true)]
    [InlineData(2.1f, false)]
    public void Balloons_swell_under_a_finger_until_they_burst_and_new_ones_come(float held, bool stay)
    {
        // A scale other than 1 shows at the end whether the new balloons return to the size from
        // the settings.
        using var game = GameHost.StartOnMap(prepare: () =>
            ResourceManager.GetSettings<List<PlacedPicture>>("MapLayers").Find(picture => picture.name == "world/balloons")!.scale = .9f
        );
        var balloons = game.Find("Tap world/balloons")!;
        var top = balloons.ToCanvas(new(0, balloons.Height * .85f));
        game.Down(top).Step(held);
        Assert.Equal(stay, balloons.IsActiveInTree);
        game.Up(top).Step(5);
        Assert.True(balloons.IsActiveInTree);
        Assert.Equal(.9f, balloons.Parent!.Parent!.Scale);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_turning_picture_that_reacts_to_taps_turns_around_its_middle()
    {
        // The sound makes the wheel react to taps, and so gives it the "Tap" object looked up
        // next.
        using var game = GameHost.StartOnMap(prepare: () => ResourceManager.GetSettings<MapHabits>()["world/ferris-wheel"].sound = "bell_ring");
        var wheel = game.Find("Tap world/ferris-wheel")!;
        var middle = Host.Middle(wheel);
        game.Step(10);
        // The whole scenery sways a little.
        Assert.InRange(Vector2.Distance(middle, Host.Middle(wheel)), 0, 12);
    }

    [Fact]
    public void Tapping_the_popcorn_stand_throws_popcorn_to_a_character_who_reacts()
    {
        using var game = GameHost.StartOnMap();
        // At .4 seconds the popcorn is still in the air; at a full second it has landed and is
        // gone.
        game.Step(1.5f).Tap("Tap world/popcorn-stand").Step(.4f);
        Assert.NotNull(game.Find("world/popcorn"));
        game.Step(.6f);
        Assert.Null(game.Find("world/popcorn"));
        Assert.Contains(App.Scenes.Current!.GetAllInChildren<Skeleton>(), friend => friend.Player.ClipName is "peek" or "wave");
    }

    [Fact]
    public void The_popcorn_stand_throws_nothing_if_there_is_no_character_on_the_map()
    {
        using var game = GameHost.StartOnMap();
        // Clears the whole scene and puts back a fairground with nothing but the stand, so the
        // throw finds no target.
        App.Scenes.Current!.DestroyChildren();
        App.Scenes.Current.Add(new Fairground([new() { name = "world/popcorn-stand" }]));
        game.Step().Tap("Tap world/popcorn-stand").Step(1);
        Assert.Empty(game.Errors);
    }
}
