namespace Hopreel.Game.Ads.Acts;

/// <summary>A bear who keeps in the air whatever he is given.</summary>
sealed class Juggler : Skeleton
{
    /// <summary>Seconds that a thing flies from paw to paw.</summary>
    public const float Throw = .9f;

    const float PawX = 125, PawY = 115, High = 490, Low = 380, Turning = 400;

    readonly List<(SceneObject Thing, double Thrown)> air = [];

    public Juggler() : base("bear")
    {
        Player.Skin = "artist";
        Player.Play("juggle", loop: true);
    }

    public int Count => air.Count;

    /// <param name="ago">Seconds since it has left his paw.</param>
    public void Give(SceneObject thing, float ago = 0)
    {
        Add(thing);
        air.Add((thing, App.Clock.Now - ago));
    }

    /// <summary>He misses the one that is farthest to his right paw's side, which stays where it is.</summary>
    public SceneObject Miss()
    {
        var missed = air.MinBy(flying => flying.Thing.X);
        air.Remove(missed);
        return missed.Thing;
    }

    // High across and lower back.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        foreach (var (thing, thrown) in air)
        {
            float time = (float)(App.Clock.Now - thrown), way = time / Throw % 2, part = way % 1;
            thing.LocalPosition = new(PawX * (2 * part - 1) * (way < 1 ? 1 : -1), PawY + (way < 1 ? High : Low) * 4 * part * (1 - part));
            thing.Rotation = time * Turning;
        }
    }
}
