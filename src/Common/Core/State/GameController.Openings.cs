namespace Hopreel.Common.Core.State;

/// <summary>
/// Opens features one after another as the player's level rises. If a new build adds features for levels that the player has passed already, these open one
/// at a time, one on each visit.
/// </summary>
public sealed partial class GameController
{
    /// <summary>In seconds. If the player comes back after at least this time, it counts as a new visit.</summary>
    const int MinSecondsBetweenVisits = 3600;

    /// <summary>Whether a feature is open.</summary>
    /// <param name="level">Selects the level above which the feature opens.</param>
    public bool IsFeatureOpen(Func<GameSettings, int> level) => HighestLevel > level(GameSettings) && !IsHeldBack(level);

    /// <summary>Whether a feature stays closed until a later visit, although the player's level is high enough.</summary>
    /// <inheritdoc cref="IsFeatureOpen"/>
    public bool IsHeldBack(Func<GameSettings, int> level) => Progress?.HeldBack.Contains(level(GameSettings)) == true;

    void OpenNextHeldBackFeature()
    {
        var progress = Progress!;
        var openings = GameSettings.OpeningLevels;
        var news = openings.Except(progress.Openings).Where(level => progress.HighestLevel > level);
        progress.HeldBack = [.. openings.Intersect(progress.HeldBack.Concat(news)).Order().Skip(1)];
        // Keeps levels that this build does not have, because a newer build may have recorded them, or some files of this build may be missing.
        progress.Openings = [.. progress.Openings.Union(openings)];
    }
}
