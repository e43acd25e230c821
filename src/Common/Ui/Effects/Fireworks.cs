namespace Hopreel.Common.Ui.Effects;

/// <summary>Shows fireworks: single rockets, and series of bursts to celebrate something.</summary>
public static class Fireworks
{
    /// <summary>Seconds that a rocket rises. The whistle in the rocket's sound has the same length.</summary>
    const float RisingSeconds = .55f;

    const float Gap = .3f;

    /// <summary>
    /// Patterns for a series of bursts. Each lists the positions of the bursts in order: along an arc, from the middle outwards, and in a zigzag.
    /// </summary>
    static readonly Vector2[][] chains =
    [
        [new(-380, 0), new(-210, 170), new(0, 240), new(210, 170), new(380, 0)],
        [new(0, 120), new(-210, 60), new(210, 60), new(-400, 180), new(400, 180)],
        [new(-400, 200), new(-200, -20), new(0, 200), new(200, -20), new(400, 200)],
    ];

    /// <summary>Launches a rocket on a curve from one world position to another, where it bursts.</summary>
    public static void Launch(SceneObject layer, Vector2 from, Vector2 to)
    {
        var rocket = layer.Add(new SceneObject("Rocket") { WorldPosition = from, Children = [Sparkle.Trail()] });
        AudioManager.PlaySceneSound("firework", .5f);
        // With this control point, the rocket has no vertical speed left at its target, like a ball at the highest point of a throw.
        rocket
            .CurveTo([new((from.X + to.X) / 2, to.Y), to], RisingSeconds)
            .OnComplete(() =>
            {
                layer.Add(Sparkle.Firework()).WorldPosition = to;
                rocket.Destroy();
            });
    }

    /// <summary>Starts a series of bursts around a layer's middle, in one of the patterns at random.</summary>
    public static void Chain(SceneObject layer)
    {
        var chain = new Sequence(layer);
        foreach (var place in chains[App.Random.Range(0, chains.Length)])
            chain.Call(() => layer.Add(Sparkle.Firework()).Position = place).Wait(Gap);
    }
}
