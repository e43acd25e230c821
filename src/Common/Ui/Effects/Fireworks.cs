namespace Hopreel.Common.Ui.Effects;

/// <summary>Rockets that rise and burst, and chains of bursts for great moments.</summary>
public static class Fireworks
{
    /// <summary>As long as it whistles.</summary>
    const float RisingSeconds = .55f;

    const float Gap = .3f;

    /// <summary>Where they burst one after another, about the middle: in a bow, from the middle outwards, or up and down.</summary>
    static readonly Vector2[][] chains =
    [
        [new(-380, 0), new(-210, 170), new(0, 240), new(210, 170), new(380, 0)],
        [new(0, 120), new(-210, 60), new(210, 60), new(-400, 180), new(400, 180)],
        [new(-400, 200), new(-200, -20), new(0, 200), new(200, -20), new(400, 200)],
    ];

    /// <summary>Shoots one up in a bow, from one world place to the other, where it bursts.</summary>
    public static void Launch(SceneObject layer, Vector2 from, Vector2 to)
    {
        var rocket = layer.Add(new SceneObject("Rocket") { WorldPosition = from, Children = [Sparkle.Trail()] });
        AudioManager.PlaySceneSound("firework", .5f);
        // Thrown as high as that, it stands still at its highest point.
        rocket.CurveTo([new((from.X + to.X) / 2, to.Y), to], RisingSeconds).OnComplete(() =>
        {
            layer.Add(Sparkle.Firework()).WorldPosition = to;
            rocket.Destroy();
        });
    }

    /// <summary>A chain of bursts about an object's middle, each time in another order.</summary>
    public static void Chain(SceneObject layer)
    {
        var chain = new Sequence(layer);
        foreach (var place in chains[App.Random.Range(0, chains.Length)])
            chain.Call(() => layer.Add(Sparkle.Firework()).Position = place).Wait(Gap);
    }
}
