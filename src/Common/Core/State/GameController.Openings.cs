namespace Hopreel.Common.Core.State;

/// <summary>
/// Features open one after another, as the player's level rises. When new ones come for who is further already, he meets one
/// on each visit.
/// </summary>
public sealed partial class GameController
{
    /// <summary>Who comes back after so many seconds is there for another visit.</summary>
    const int VisitsApart = 3600;

    /// <summary>Whether the player has come so far that it opens what opens above a level.</summary>
    public bool IsAbove(Func<GameSettings, int> level) => HighestLevel > level(GameSettings) && !IsHeldBack(level);

    /// <summary>Whether it is his, but waits for another visit.</summary>
    public bool IsHeldBack(Func<GameSettings, int> level) => Progress?.HeldBack.Contains(level(GameSettings)) == true;

    void MeetNext()
    {
        var progress = Progress!;
        var openings = GameSettings.Openings;
        var news = openings.Except(progress.Openings).Where(level => progress.HighestLevel > level);
        progress.HeldBack = [.. openings.Intersect(progress.HeldBack.Concat(news)).Order().Skip(1)];
        // What he knows he knows, though this game may lack it: it may be an older one, or not copied whole.
        progress.Openings = [.. progress.Openings.Union(openings)];
    }
}
