using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Guests;

/// <summary>
/// A guest's walk across the map: in from one side, to a few places, and out again. The guest waits while the player does not look at
/// the map, or while something else is being shown there. So the guest is still there when the player returns from the slot machine.
/// </summary>
sealed class Stroll : SceneObject
{
    /// <summary>How much the guest moves with the swaying of the map, compared with the nearest layer.</summary>
    const float Drift = .65f;

    /// <summary>How far beyond the edge of the screen a guest is no longer visible.</summary>
    const float Outside = 120;

    const float LookSeconds = 5;
    const int Stops = 2;

    readonly NPCConfigure guest;
    readonly Character character;
    readonly FreeGround ground = FreeGround.Current;
    readonly List<(SceneObject Thing, Plot Plot)> standing = [];
    Vector2 place;

    public Stroll(NPCConfigure guest) : base("Stroll")
    {
        this.guest = guest;
        character = Add(new Character(guest));
    }

    Fairground Fair => (Fairground)Parent!;

    public void Rejoice() => character.SetPose(CharacterSkeletalPose.dancing);

    protected override void OnStart()
    {
        foreach (var (thing, home, _) in Fair.Layers)
            if (ground.TakenBy(thing.Name, home) is { } plot) standing.Add((thing, plot));
        Run(Go());
    }

    protected override void OnLateUpdate() => Position = place + Fair.Sway * Drift;

    IEnumerator<Wait> Go()
    {
        bool isKnown = NPCController.Instance!.IsNPCUnlocked(guest.id), hasMet = false;
        // A guest whom the player has not met comes to the front of the map. All stops are on
        // the same side: the way to the other side is long, around everything in the middle.
        var side = ground.stops.OrderBy(stop => isKnown ? 0 : stop.Y).ThenBy(_ => App.Random.Value).GroupBy(stop => stop.X < 0).First();
        Vector2[] stops = [.. side.Take(Stops)];
        place = Edge(stops[0], side.Key);
        foreach (var stop in stops)
        {
            if (FindWay(stop) is not { } way) continue;
            yield return Wait.For(Run(Walk(way)));
            Face(0);
            if (!hasMet && NPCController.Instance!.Meet(guest)) character.Greet();
            else character.SetPose(CharacterSkeletalPose.curious);
            hasMet = true;
            yield return Wait.For(Run(Stay(LookSeconds)));
        }
        yield return Wait.For(Run(Walk(FindWay(Edge(place, side.Key)) ?? [])));
        Destroy();
    }

    static Vector2 Edge(Vector2 beside, bool left) => beside with { X = (App.Screen.VisibleSize.X / 2 + Outside) * (left ? -1 : 1) };

    Vector2[]? FindWay(Vector2 goal) => ground.FindWay(place, goal, standing.ConvertAll(thing => thing.Plot));

    IEnumerator<Wait> Walk(Vector2[] way)
    {
        foreach (var corner in way)
        {
            while (place != corner)
            {
                bool walks = UIGameWindow.IsQuiet && !character.IsPosing;
                if (walks) StepTo(corner);
                if (!character.IsPosing) character.Walk(walks);
                yield return Wait.Frame;
            }
        }
        character.Walk(false);
    }

    static IEnumerator<Wait> Stay(float seconds)
    {
        for (; seconds > 0; seconds -= UIGameWindow.IsQuiet ? App.Clock.Delta : 0) yield return Wait.Frame;
    }

    void StepTo(Vector2 corner)
    {
        float step = Character.Pace * ground.SizeAt(place.Y) * App.Clock.Delta;
        Face(corner.X);
        place = Vector2.Distance(place, corner) <= step ? corner : place + Vector2.Normalize(corner - place) * step;
        StandInOrder();
    }

    void Face(float x)
    {
        ScaleY = ground.SizeAt(place.Y);
        ScaleX = x < place.X ? -ScaleY : ScaleY;
    }

    // Draws the guest just behind the first obstacle that is further in front. If
    // there is none, after the last obstacle, but still behind the grass and bushes.
    void StandInOrder()
    {
        int next = standing.FindIndex(other => other.Plot.back < place.Y);
        int index = next >= 0 ? standing[next].Thing.SiblingIndex : standing[^1].Thing.SiblingIndex + 1;
        if (SiblingIndex < index) index--;
        if (SiblingIndex != index) SiblingIndex = index;
    }
}
