/*
 * Checks the paths that FreeGround.FindPath finds for guests, at the shipped fairs and on a small
 * ground made for the test. Each path is cut into points by Steps, and at each point the guest's
 * outline is compared with the obstacles, the booth and the notices. The coordinates are canvas
 * units with y pointing up, so a larger y is further back.
 */
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Guests;
using SkiaSharp;

namespace Hopreel.Tests.Game.Guests;

public class FreeGroundTests
{
    /// <summary>Horizontal distance from the middle of the canvas to where guests enter, outside the window.</summary>
    const float Edge = 660;

    [Fact]
    public void At_every_fair_guests_walk_around_obstacles_and_cover_neither_the_booth_nor_the_notices()
    {
        using var game = GameHost.StartOnMap();
        // The parts of the booth that must stay readable: its label and the picture of the play
        // button.
        SKRect[] clear = [OnCanvas(game.Find("Booth")!.GetInChildren<Label>()!), OnCanvas(game.Find("Play")!.GetInChildren<Image>()!)];
        var notices = OnCanvas(App.Scenes.Current!.GetInChildren<PagedView>()!);
        var ground = FreeGround.Current;
        // Each stop yields three places: itself and the points at the same depth where guests
        // enter on the left and right.
        Vector2[] places = [.. ground.stops.SelectMany(stop => new[] { stop, new(-Edge, stop.Y), new(Edge, stop.Y) })];
        foreach (var fair in AreaSettings.Current.Fairs)
        {
            // GetObstacle returns null for a picture that blocks nobody, and OfType drops these.
            Obstacle[] taken = [.. fair.Layers.Select(picture => ground.GetObstacle(picture.name, new(picture.x, picture.y))).OfType<Obstacle>()];
            var booth = fair.Layers.Find(picture => picture.name == AreaData.Booth)!;
            float boothBack = ground.GetObstacle(booth.name, new(booth.x, booth.y))!.back;
            foreach (var from in places)
            foreach (var to in places)
            {
                string where = $"{fair.Name}, from {from} to {to}";
                var way = ground.FindPath(from, to, taken);
                // Also fails if there is no path, since null does not equal the target.
                Assert.True(way?[^1] == to, where);
                foreach (var at in Steps(from, way))
                {
                    // Touching an obstacle's border is allowed, so a path may run right along it.
                    Assert.True(
                        taken.All(plot => at.X <= plot.left || at.X >= plot.right || at.Y <= plot.front || at.Y >= plot.back),
                        $"{where}: walks through an obstacle at {at}"
                    );
                    // A guest whose feet are further back than the booth stands behind it and
                    // cannot cover it.
                    Assert.True(at.Y > boothBack || !clear.Any(Guest(at).IntersectsWith), $"{where}: covers the booth at {at}");
                    // SKRect assumes that y points down, so with y pointing up Bottom is the upper
                    // edge of the notices.
                    Assert.True(at.Y > notices.Bottom || !Guest(at).IntersectsWith(notices), $"{where}: covers the notices at {at}");
                }
            }
        }

        // The outline of a hedgehog, scaled for its depth. The foot is the middle of its lower
        // edge.
        SKRect Guest(Vector2 foot)
        {
            var size = Rigs.Get("hedgehog").Size * ground.SizeAt(foot.Y);
            return SKRect.Create(foot.X - size.X / 2, foot.Y, size.X, size.Y);
        }
    }

    [Fact]
    public void There_is_no_path_if_an_obstacle_blocks_the_whole_width()
    {
        var ground = new FreeGround { back = 0, front = -100 };
        // The ground reaches from -100 to 0. The first obstacle covers -110 to 10 and closes it
        // entirely; the second ends at -90 and leaves a strip of 10 units in front to pass
        // through.
        Assert.Null(
            ground.FindPath(
                new(-50, -50),
                new(50, -50),
                [
                    new()
                    {
                        left = -10,
                        right = 10,
                        back = 10,
                        front = -110,
                    },
                ]
            )
        );
        Assert.NotNull(
            ground.FindPath(
                new(-50, -50),
                new(50, -50),
                [
                    new()
                    {
                        left = -10,
                        right = 10,
                        back = 10,
                        front = -90,
                    },
                ]
            )
        );
    }

    /// <summary>
    /// Yields 40 points for each straight part, including its end but not the start of the path.
    /// Across the whole width, from -660 to 660, they are 33 units apart.
    /// </summary>
    static IEnumerable<Vector2> Steps(Vector2 from, Vector2[] way)
    {
        foreach (var corner in way)
        {
            for (int i = 1; i <= 40; i++)
                yield return Vector2.Lerp(from, corner, i / 40f);
            // The next part begins at the corner where this one ended.
            from = corner;
        }
    }

    // In canvas units with y pointing up, like positions at a fair.
    static SKRect OnCanvas(SceneObject thing)
    {
        var (middle, size) = (thing.WorldPosition * SceneObject.UnitsPerWorldUnit, thing.Size);
        return SKRect.Create(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y);
    }
}
