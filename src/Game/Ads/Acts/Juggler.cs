namespace Hopreel.Game.Ads.Acts;

/// <summary>A bear that juggles any objects that it is given.</summary>
sealed class Juggler : Skeleton
{
    /// <summary>Seconds that an object flies from one paw to the other.</summary>
    public const float ThrowSeconds = .9f;

    const float PawX = 125,
        PawY = 115,
        High = 490,
        Low = 380,
        Turning = 400;

    readonly List<(SceneObject Thing, double Thrown)> air = [];

    public Juggler()
        : base("bear")
    {
        Player.Skin = "artist";
        Player.Play("juggle", loop: true);
    }

    public int Count => air.Count;

    /// <param name="ago">Seconds since the object was thrown. Different values spread the objects along their path.</param>
    public void Give(SceneObject thing, float ago = 0)
    {
        Add(thing);
        air.Add((thing, App.Clock.Now - ago));
    }

    /// <summary>Stops juggling the leftmost object and returns it. The object stays where it is.</summary>
    public SceneObject DropLeftmost()
    {
        var missed = air.MinBy(flying => flying.Thing.X);
        air.Remove(missed);
        return missed.Thing;
    }

    // Objects fly high in one direction, and lower on the way back.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        foreach (var (thing, thrown) in air)
        {
            float time = (float)(App.Clock.Now - thrown),
                way = time / ThrowSeconds % 2,
                part = way % 1;
            thing.LocalPosition = new(PawX * (2 * part - 1) * (way < 1 ? 1 : -1), PawY + (way < 1 ? High : Low) * 4 * part * (1 - part));
            thing.Rotation = time * Turning;
        }
    }
}
