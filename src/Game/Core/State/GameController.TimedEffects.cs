using Hopreel.Game.Core.Save;

namespace Hopreel.Game.Core.State;

/// <summary>Boosters without end and double collecting, for a time; and the frame loop that lets all timers run.</summary>
public sealed partial class GameController
{
    readonly TimedEffect[] timedBoosters =
    [
        .. Enumerable.Range(0, 5).Select(slot => new TimedEffect(
            () => Progress is { } saved ? (saved.InfinityTimedBoosterStartTime, saved.InfinityTimedBoosterFinishTime) : null, slot)),
    ];

    readonly TimedEffect[] doubleCollects =
    [
        .. Enumerable.Range(0, 2).Select(slot => new TimedEffect(
            () => Progress is { } saved ? (saved.InfinityDoubleCollectStartTime, saved.InfinityDoubleCollectFinishTime) : null, slot)),
    ];

    public TimedEffect TimedFishFly => timedBoosters[0];
    public TimedEffect TimedRainbow => timedBoosters[1];
    public TimedEffect TimedStrippedBomb => timedBoosters[2];
    public TimedEffect TimedSquareBomb => timedBoosters[3];
    public TimedEffect TimedSplash => timedBoosters[4];
    public TimedEffect DoubleChip => doubleCollects[0];
    public TimedEffect DoubleBonus => doubleCollects[1];

    public int GetInfinityDoubleCollectLeft() => DoubleChip.SecondsLeft;

    public bool GetIsBoosterInfinite(BoosterType boosterType) => EffectOf(boosterType)?.IsRunning == true;

    public long GetBoosterInfiniteTimer(BoosterType boosterType) => EffectOf(boosterType)?.SecondsLeft ?? 0;

    TimedEffect? EffectOf(BoosterType boosterType) => boosterType switch
    {
        BoosterType.Bomb_FishFly => TimedFishFly,
        BoosterType.Bomb_Rainbow => TimedRainbow,
        BoosterType.Bomb_H => TimedStrippedBomb,
        BoosterType.Bomb_Square => TimedSquareBomb,
        BoosterType.Bomb_Splash => TimedSplash,
        _ => null,
    };

    /// <summary>Boosters taken under a clock that ran ahead are dropped.</summary>
    void CheckInfinityTimedBoosterTime()
    {
        if (DateTimeUtils.GetCurrentTime() >= StorageController.Instance!.GetLastSessionTime()) return;
        foreach (var effect in timedBoosters) effect.Clear();
    }

    /// <summary>One frame of every timer.</summary>
    void UpdateGame()
    {
        if (Progress is not { } progress) return;
        UpdateInfinityLives(progress);
        foreach (var effect in timedBoosters) effect.Follow();
        UpdateHearts(progress);
        UpdatePrevTime(progress);
        foreach (var effect in doubleCollects) effect.Follow();
    }

    // Once a UTC day, also after a night with the game closed, the coins spent are counted from zero again.
    static void UpdatePrevTime(ProgressData progress)
    {
        int now = DateTimeUtils.GetCurrentTime();
        if (now / DateTimeUtils.SECONDS_IN_DAY > progress.devToDev.lastSaveTime / DateTimeUtils.SECONDS_IN_DAY) progress.ResetDevToDevStats();
        progress.devToDev.lastSaveTime = now;
    }
}
