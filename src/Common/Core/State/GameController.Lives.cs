namespace Hopreel.Common.Core.State;

/// <summary>
/// The player's lives, also called hearts. They recover one at a time up to a maximum. While infinite lives are active, the player loses none.
/// </summary>
public sealed partial class GameController
{
    /// <summary>The maximum number of hearts that are added at once. Without this limit, a huge number from the game server could block the game.</summary>
    const int MaxHeartsAtOnce = 100;

    /// <summary>Whether the player has paid for a higher maximum of hearts. Supplied by the season pass.</summary>
    public static readonly Supplied<Func<bool>> HasHigherHeartLimit = new(fallback: () => false);

    /// <summary>
    /// Gives the player this season's pass, or takes it away if the amount is negative. Supplied by the season pass; without that feature, it does nothing.
    /// </summary>
    public static readonly Supplied<Action<int>> GiveSeasonPass = new(fallback: _ => { });

    /// <summary>Raised when infinite lives start or are extended (true), and when they end (false).</summary>
    public event Action<bool>? OnIsInfiniteLivesChange
    {
        add => InfiniteLives.Changed += value;
        remove => InfiniteLives.Changed -= value;
    }

    /// <summary>Raised for each heart that the player gets beyond the maximum. The argument is its index among the hearts that were given together.</summary>
    public event Action<int>? HeartLeftOver;

    public bool IsInfiniteLives => InfiniteLives.IsRunning;

    int HeartsCap => HasHigherHeartLimit.Value() ? GameSettings.MaxHeartPayed : GameSettings.MaxHearts;

    public int GetHearts() => Math.Min(HeartsCap, Progress?.Hearts ?? 0);

    public bool IsHeartsLimitReached() => Progress?.Hearts >= HeartsCap;

    /// <summary>Returns how many hearts the player can still get before reaching the maximum.</summary>
    public int GetMissingHearts() => Math.Max(0, HeartsCap - (Progress?.Hearts ?? 0));

    /// <summary>Adds hearts up to the maximum.</summary>
    public void AddHearts(int addValue, bool ignoreSave = false)
    {
        if (Progress is not { } progress)
            return;
        int old = progress.Hearts;
        int now = Math.Min(old + addValue, HeartsCap);
        if (now <= old)
            return;
        progress.Hearts = now;
        if (!ignoreSave)
            Save();
        HeartsChanged.Raise(new(old, now));
    }

    /// <summary>Adds hearts one by one. Raises <see cref="HeartLeftOver"/> for each that exceeds the maximum.</summary>
    public void RefillHearts(int count, bool ignoreSave = false)
    {
        for (int i = 0; i < Math.Min(count, MaxHeartsAtOnce); i++)
        {
            if (IsHeartsLimitReached())
                HeartLeftOver.Raise(i);
            else
                AddHearts(1, ignoreSave);
        }
    }

    public void RemoveOneHeart()
    {
        // Starts from GetHearts, because the save may have more hearts than the maximum after a season pass has ended.
        if (Progress is not { Hearts: > 0 } progress)
            return;
        int old = GetHearts();
        progress.Hearts = old - 1;
        HeartsChanged.Raise(new(old, progress.Hearts));
        OnLoseLife.Raise();
    }

    /// <summary>Records a failed level, and takes a heart unless lives are infinite. Returns whether a heart was taken.</summary>
    public bool TrySubstractHeart()
    {
        if (Progress is not { } progress)
            return false;
        progress.WinningStreak = 0;
        progress.LosingStreak++;
        progress.LastFailLevel = Level;
        bool taken = progress.Hearts > 0 && !IsInfiniteLives;
        if (taken)
            RemoveOneHeart();
        Save();
        return taken;
    }

    /// <summary>Returns the seconds until the next heart recovers. Only valid while a heart is recovering.</summary>
    public int GetHeartRecoveryTimeLeft() => (int)((Progress?.NextHeartRecoveryTime ?? 0) - DateTimeUtils.GetCurrentTime());

    /// <summary>Whether a heart is recovering.</summary>
    /// <param name="scheduledFillingTime">Seconds until all hearts are back.</param>
    public bool IsWaitingForNextHeart(out int scheduledFillingTime)
    {
        scheduledFillingTime = 0;
        if (Progress is not { WaitingForNextHeart: true } progress)
            return false;
        scheduledFillingTime = GetHeartRecoveryTimeLeft() + GameSettings.heartRecoveryTime * (HeartsCap - progress.Hearts - 1);
        return true;
    }

    public void UseInfinityLives(int seconds) => InfiniteLives.AddTime(seconds);

    public int GetInfinityLivesTimeLeft() => InfiniteLives.SecondsLeft;

    // After a long absence, all hearts that are due recover in the same frame.
    void UpdateHearts(ProgressData progress)
    {
        int now = DateTimeUtils.GetCurrentTime();
        if (!progress.WaitingForNextHeart)
        {
            if (IsHeartsLimitReached())
                return;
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
        if (IsHeartsLimitReached())
            progress.WaitingForNextHeart = false;
    }
}
