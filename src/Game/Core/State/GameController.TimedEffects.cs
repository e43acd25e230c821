/*
 * Holds the timed effects in one array and answers which boosters are endless and for how long.
 * Their start and finish times live in the save, so they run on while the game is closed.
 * UpdateGame brings each effect's running state up to date, then the hearts and the daily count of
 * spent coins; without Progress it does nothing.
 */
namespace Hopreel.Game.Core.State;

/// <summary>Lives and boosters without end and double collecting, for a time; and the frame loop that lets all timers run.</summary>
public sealed partial class GameController
{
    /// <summary>
    /// Order matters: index 0 is lives, 1 to 5 are booster slots 0 to 4, and 6 and 7 are double
    /// collecting. The properties below pick by index, and the slots decide which saved times are
    /// used.
    /// </summary>
    readonly TimedEffect[] timedEffects =
    [
        new(save => ref save.InfinityLivesStartTime, save => ref save.InfinityLivesFinishTime),
        .. Enumerable.Range(0, 5).Select(slot =>
            new TimedEffect(save => ref save.InfinityTimedBoosterStartTime[slot], save => ref save.InfinityTimedBoosterFinishTime[slot])),
        .. Enumerable.Range(0, 2).Select(slot =>
            new TimedEffect(save => ref save.InfinityDoubleCollectStartTime[slot], save => ref save.InfinityDoubleCollectFinishTime[slot])),
    ];

    TimedEffect InfiniteLives => timedEffects[0];
    public TimedEffect TimedFishFly => timedEffects[1];
    public TimedEffect TimedRainbow => timedEffects[2];
    public TimedEffect TimedStrippedBomb => timedEffects[3];
    public TimedEffect TimedSquareBomb => timedEffects[4];
    public TimedEffect TimedSplash => timedEffects[5];
    public TimedEffect DoubleChip => timedEffects[6];
    public TimedEffect DoubleBonus => timedEffects[7];

    public int GetInfinityDoubleCollectLeft() => DoubleChip.SecondsLeft;

    /// <summary>
    /// The finish second still counts as running, so this can be true while the timer below already
    /// gives 0.
    /// </summary>
    public bool GetIsBoosterInfinite(BoosterType boosterType) => EffectOf(boosterType)?.IsRunning == true;

    public long GetBoosterInfiniteTimer(BoosterType boosterType) => EffectOf(boosterType)?.SecondsLeft ?? 0;

    /// <summary>
    /// Types without an effect, such as Bomb_V, give null, which callers read as not infinite with
    /// 0 seconds left.
    /// </summary>
    TimedEffect? EffectOf(BoosterType boosterType) => boosterType switch
    {
        BoosterType.Bomb_FishFly => TimedFishFly,
        BoosterType.Bomb_Rainbow => TimedRainbow,
        BoosterType.Bomb_H => TimedStrippedBomb,
        BoosterType.Bomb_Square => TimedSquareBomb,
        BoosterType.Bomb_Splash => TimedSplash,
        _ => null,
    };

    /// <summary>One frame of every timer.</summary>
    void UpdateGame()
    {
        if (Progress is not { } progress) return;
        foreach (var effect in timedEffects) effect.Follow(progress);
        UpdateHearts(progress);
        UpdatePrevTime(progress);
    }

    // Once a UTC day, also after a night with the game closed, the coins spent are counted from zero again.
    static void UpdatePrevTime(ProgressData progress)
    {
        int now = DateTimeUtils.GetCurrentTime();
        // Whole division gives day numbers: with 86400 seconds a day, 86399 is day 0 and 86400 is
        // day 1, which resets.
        if (now / DateTimeUtils.SECONDS_IN_DAY > progress.devToDev.lastSaveTime / DateTimeUtils.SECONDS_IN_DAY) progress.ResetDevToDevStats();
        // Must follow the comparison, or a new day would never be noticed.
        progress.devToDev.lastSaveTime = now;
    }
}
