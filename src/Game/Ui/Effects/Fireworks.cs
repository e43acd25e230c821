namespace Hopreel.Game.Ui.Effects;

/// <summary>Rockets that rise and burst.</summary>
public static class Fireworks
{
    /// <summary>As long as it whistles.</summary>
    const float RisingSeconds = .55f;

    /// <summary>Shoots one up in a bow, from one world place to the other, where it bursts.</summary>
    public static void Launch(SceneObject layer, Vector2 from, Vector2 to)
    {
        var rocket = layer.Add(new SceneObject("Rocket") { WorldPosition = from, Children = [Sparkle.Trail()] });
        AudioManager.Instance?.PlaySceneSound("firework", .5f);
        // Thrown as high as that, it stands still at its highest point.
        rocket.CurveTo([new((from.X + to.X) / 2, to.Y), to], RisingSeconds).OnComplete(() =>
        {
            layer.Add(Sparkle.Firework()).WorldPosition = to;
            rocket.Destroy();
        });
    }
}
