namespace Hopreel.Common.Core.State;

/// <summary>Lives: up to a cap, one back after each interval, and none taken while infinite lives run.</summary>
public sealed partial class GameController
{
    /// <summary>A number from outside must not hold up the game.</summary>
    const int MostHeartsAtOnce = 100;

    /// <summary>Whether the player has paid for more hearts. The season pass brings it.</summary>
    public static readonly Brought<Func<bool>> HasMoreHearts = new(without: () => false);

    /// <summary>The player gets this season's pass, which brings what happens then. Without it, nothing does.</summary>
    public static readonly Brought<Action> TakeSeasonPass = new(without: () => { });

    /// <summary>Infinite lives began, were extended (true) or ended (false).</summary>
    public event Action<bool>? OnIsInfiniteLivesChange
    {
        add => InfiniteLives.Changed += value;
        remove => InfiniteLives.Changed -= value;
    }

    /// <summary>A heart does not fit any more. Several within one moment are told apart by their number.</summary>
    public event Action<int>? HeartLeftOver;

    public bool IsInfiniteLives => InfiniteLives.IsRunning;

    int HeartsCap => HasMoreHearts.Value() ? GameSettings.MaxHeartPayed : GameSettings.MaxHearts;

    public int GetHearts() => Math.Min(HeartsCap, Progress?.Hearts ?? 0);

    public bool IsHeartsLimitReached() => Progress?.Hearts >= HeartsCap;

    /// <summary>So many more would fit.</summary>
    public int GetMissingHearts() => Math.Max(0, HeartsCap - (Progress?.Hearts ?? 0));

    /// <summary>Adds up to the cap; at the cap nothing happens.</summary>
    public void AddHearts(int addValue, bool ignoreSave = false)
    {
        if (Progress is not { } progress) return;
        int old = progress.Hearts;
        int now = Math.Min(old + addValue, HeartsCap);
        if (now <= old) return;
        progress.Hearts = now;
        if (!ignoreSave) Save();
        HeartsChanged.Raise(new(old, now));
    }

    /// <summary>Adds hearts one by one; those that no longer fit are for whoever keeps them.</summary>
    public void RefillHearts(int count, bool ignoreSave = false)
    {
        for (int i = 0; i < Math.Min(count, MostHeartsAtOnce); i++)
        {
            if (IsHeartsLimitReached()) HeartLeftOver.Raise(i);
            else AddHearts(1, ignoreSave);
        }
    }

    public void RemoveOneHeart()
    {
        // A season's pass may have left more than he can have now.
        if (Progress is not { Hearts: > 0 } progress) return;
        int old = GetHearts();
        progress.Hearts = old - 1;
        HeartsChanged.Raise(new(old, progress.Hearts));
        OnLoseLife.Raise();
    }

    /// <summary>Counts a failed level, and takes a heart unless lives are infinite.</summary>
    public bool TrySubstractHeart()
    {
        if (Progress is not { } progress) return false;
        progress.WinningStreak = 0;
        progress.LosingStreak++;
        progress.LastFailLevel = Level;
        bool taken = progress.Hearts > 0 && !IsInfiniteLives;
        if (taken) RemoveOneHeart();
        Save(evenInPuzzle: true);
        return taken;
    }

    /// <summary>Seconds to the next heart. Means something only while one recovers.</summary>
    public int GetHeartRecoveryTimeLeft() => (int)((Progress?.NextHeartRecoveryTime ?? 0) - DateTimeUtils.GetCurrentTime());

    /// <summary>While a heart recovers: the seconds until all are back.</summary>
    public bool IsWaitingForNextHeart(out int scheduledFillingTime)
    {
        scheduledFillingTime = 0;
        if (Progress is not { WaitingForNextHeart: true } progress) return false;
        scheduledFillingTime = GetHeartRecoveryTimeLeft() + GameSettings.heartRecoveryTime * (HeartsCap - progress.Hearts - 1);
        return true;
    }

    public void UseInfinityLives(int seconds) => InfiniteLives.Use(seconds);

    public int GetInfinityLivesTimeLeft() => InfiniteLives.SecondsLeft;

    // After a long absence every overdue heart comes back within this frame.
    void UpdateHearts(ProgressData progress)
    {
        int now = DateTimeUtils.GetCurrentTime();
        if (!progress.WaitingForNextHeart)
        {
            if (IsHeartsLimitReached()) return;
            progress.WaitingForNextHeart = true;
            progress.NextHeartRecoveryTime = now + GameSettings.heartRecoveryTime;
            return;
        }

        progress.NextHeartRecoveryTime = Math.Min(progress.NextHeartRecoveryTime, now + GameSettings.heartRecoveryTime);
        while (progress.NextHeartRecoveryTime < now && !IsHeartsLimitReached())
        {
            AddHearts(1);
            progress.NextHeartRecoveryTime += GameSettings.heartRecoveryTime;
        }
        if (IsHeartsLimitReached()) progress.WaitingForNextHeart = false;
    }
}
