using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Guests;

/// <summary>
/// A guest's visit to the map: in from one side, to one or two places, and out on the same side. The guest waits while the player does not
/// look at the map, or while something else is being shown there. So the guest is still there when the player returns from the slot machine.
/// </summary>
sealed class GuestVisit : SceneObject
{
    /// <summary>How much the guest moves with the swaying of the map, compared with the nearest layer.</summary>
    const float SwayShare = .65f;

    /// <summary>How far beyond the edge of the screen a guest is no longer visible.</summary>
    const float OffScreenMargin = 120;

    const float LookSeconds = 5;
    const int StopCount = 2;

    readonly NPCConfigure guest;
    readonly Character character;
    readonly FreeGround ground = FreeGround.Current;
    readonly List<(SceneObject Thing, Obstacle Area)> obstacles = [];
    Vector2 groundPosition;

    public GuestVisit(NPCConfigure guest)
    {
        this.guest = guest;
        character = Add(new Character(guest));
    }

    Fairground Fair => (Fairground)Parent!;

    public void Dance() => character.SetPose(CharacterSkeletalPose.dancing);

    protected override void OnStart()
    {
        foreach (var (thing, home, _) in Fair.Layers)
            if (ground.GetObstacle(thing.Name, home) is { } obstacle)
                obstacles.Add((thing, obstacle));
        Run(Visit());
    }

    protected override void OnLateUpdate() => Position = groundPosition + Fair.Sway * SwayShare;

    IEnumerator<Wait> Visit()
    {
        bool isKnown = NPCController.Instance.IsNPCUnlocked(guest.id),
            hasMet = false;
        // A guest whom the player has not met comes to the front of the map. All stops are on the same
        // side, because the way to the other side is long and leads around everything in the middle.
        var side = ground.stops.OrderBy(stop => isKnown ? 0 : stop.Y).ThenBy(_ => App.Random.Value).GroupBy(stop => stop.X < 0).First();
        Vector2[] stops = [.. side.Take(StopCount)];
        groundPosition = GetEdgePosition(stops[0], side.Key);
        foreach (var stop in stops)
        {
            if (FindPath(stop) is not { } path)
                continue;
            yield return Wait.For(Run(Walk(path)));
            TurnTowards(0);
            if (!hasMet && NPCController.Instance.NoteMeeting(guest))
                character.Greet();
            else
                character.SetPose(CharacterSkeletalPose.curious);
            hasMet = true;
            yield return Wait.For(Run(Stay(LookSeconds)));
        }
        yield return Wait.For(Run(Walk(FindPath(GetEdgePosition(groundPosition, side.Key)) ?? [])));
        Destroy();
    }

    static Vector2 GetEdgePosition(Vector2 beside, bool left) => beside with { X = (App.Screen.VisibleSize.X / 2 + OffScreenMargin) * (left ? -1 : 1) };

    Vector2[]? FindPath(Vector2 goal) => ground.FindPath(groundPosition, goal, obstacles.ConvertAll(thing => thing.Area));

    IEnumerator<Wait> Walk(Vector2[] path)
    {
        foreach (var corner in path)
        {
            while (groundPosition != corner)
            {
                bool walks = UIGameWindow.IsQuiet && !character.IsPosing;
                if (walks)
                    StepTo(corner);
                if (!character.IsPosing)
                    character.Walk(walks);
                yield return Wait.Frame;
            }
        }
        character.Walk(false);
    }

    static IEnumerator<Wait> Stay(float seconds)
    {
        for (; seconds > 0; seconds -= UIGameWindow.IsQuiet ? App.Clock.Delta : 0)
            yield return Wait.Frame;
    }

    void StepTo(Vector2 corner)
    {
        float step = Character.WalkSpeed * ground.SizeAt(groundPosition.Y) * App.Clock.Delta;
        TurnTowards(corner.X);
        groundPosition = Vector2.Distance(groundPosition, corner) <= step ? corner : groundPosition + Vector2.Normalize(corner - groundPosition) * step;
        UpdateDrawOrder();
    }

    void TurnTowards(float x)
    {
        ScaleY = ground.SizeAt(groundPosition.Y);
        ScaleX = x < groundPosition.X ? -ScaleY : ScaleY;
    }

    // Places the guest just behind the first obstacle that is further in front. If there is
    // none, places the guest in front of all obstacles, but still behind the grass and bushes.
    void UpdateDrawOrder()
    {
        int next = obstacles.FindIndex(other => other.Area.back < groundPosition.Y);
        int index = next >= 0 ? obstacles[next].Thing.SiblingIndex : obstacles[^1].Thing.SiblingIndex + 1;
        if (SiblingIndex < index)
            index--;
        if (SiblingIndex != index)
            SiblingIndex = index;
    }
}
