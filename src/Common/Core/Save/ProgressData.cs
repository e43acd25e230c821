using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// The player's lives, balances, boosters, timers and level. The running game works on this object itself, not on a copy. So all values in a save are
/// from the same moment.
/// </summary>
public sealed partial class ProgressData : BaseData, IJsonOnDeserialized
{
    const string DebtKey = "isCardShown";

    internal const int TimedBoosterCount = 5,
        DoubleCollectCount = 2;

    const int BoosterSlotCount = 20;

    /// <summary>In seconds. The running game checks the clock more often. After a longer step, the clock was changed or the computer slept.</summary>
    const int MaxClockStepSeconds = 60;

    /// <summary>In seconds. If more time has passed since the last run, the clock must be wrong.</summary>
    const int MaxAbsenceSeconds = 20 * 365 * DateTimeUtils.SECONDS_IN_DAY;

    /// <summary>Whether this run has checked the clock before.</summary>
    bool hasCheckedClock;

    public int Hearts = ResourceManager.GetGameSettings().MaxHearts;
    public int CurrentP = 20;
    public int Spin;

    [JsonPropertyName("Match3Level")]
    public int Level = 1;

    /// <summary>The highest level that the player has reached. It decides which features are open.</summary>
    [JsonPropertyName("MaxMatch3Level")]
    public int HighestLevel = 1;

    /// <summary>
    /// The values of <see cref="GameSettings.OpeningLevels"/> that the player's game has had so far. A level that is missing here belongs to a new feature.
    /// The features of levels 1 and 2 are as old as the game.
    /// </summary>
    public List<int> Openings = [1, 2];

    /// <summary>Levels whose features stay closed until a later visit, although the player's level is high enough.</summary>
    public List<int> HeldBack = [];

    public bool Match3LevelStarted;
    public bool WaitingForNextHeart;
    public long NextHeartRecoveryTime;
    public long InfinityLivesStartTime;
    public long InfinityLivesFinishTime;

    // In this order: fish-fly, rainbow, striped bomb, square bomb, splash.
    public long[] InfinityTimedBoosterStartTime = new long[TimedBoosterCount];
    public long[] InfinityTimedBoosterFinishTime = new long[TimedBoosterCount];

    // In this order: double chips, double bonus.
    public long[] InfinityDoubleCollectStartTime = new long[DoubleCollectCount];
    public long[] InfinityDoubleCollectFinishTime = new long[DoubleCollectCount];

    /// <summary>When the game last ran, by this computer's clock, in seconds since 1970.</summary>
    public int SaveTime;

    /// <summary>
    /// For <see cref="GameServerTimer"/>: the latest time that was counted, in seconds since 1970. If the clock is now behind that, DayBehind is the day that
    /// the clock shows, in days since 1970. Otherwise it is 0.
    /// </summary>
    public int LatestTime,
        DayBehind;

    public int LastLevelWithFacebookReminder;
    public int FacebookReminderAttemtsCount;
    public int LevelsInRowWithOutFail;
    public bool EverLoginToFacebook;
    public int EverRatedUs;
    public int LastRateUsReminderTime;
    public bool EverFollowUs;
    public bool EverInputInviteCode;
    public SocialEventState StarEventTour;
    public SocialEventState ClanEventTour;
    public int LastSaveBuildNumber;

    // The index is the BoosterType.
    public int[] Boosters = new int[BoosterSlotCount];

    public int clickid;
    public List<AchievementData> CompletedAchievements = [];

    public List<CurrencyData> Currencys = [];

    /// <summary>Rewards and purchases that the player has not received yet.</summary>
    public List<PendingReward> PendingRewards = [];

    public string deviceid = "";
    public DevToDev devToDev;

    public ProgressData() => InitCurrency();

    public int Coins => GetCurrency(SoftCurrencyType.Coins);
    public int Carrots => GetCurrency(SoftCurrencyType.Carrot);
    public int Stars => GetCurrency(SoftCurrencyType.Stars);

    public bool HasCurrency(SoftCurrencyType type) => Find(type) != null;

    /// <summary>Returns the balance. 0 if it is negative, or if the player does not have the currency.</summary>
    public int GetCurrency(SoftCurrencyType type)
    {
        int balance = Find(type)?.value ?? 0;
        if (balance < 0)
            MarkDebt();
        return Math.Max(balance, 0);
    }

    /// <summary>Returns the balance, including pending rewards.</summary>
    public int GetCurrencyWithPending(SoftCurrencyType type) =>
        PendingRewards.FindAll(reward => reward.Goods == Goods.Of(type)).Aggregate(GetCurrency(type), static (sum, reward) => Add(sum, reward.AmountLeft));

    /// <summary>Adds an amount, which may be negative. The balance stops at the limits of an int instead of overflowing.</summary>
    public void AddCurrency(int value, SoftCurrencyType type) => SetHiddenCurrency(Add(Find(type)?.value ?? 0, value), type);

    /// <summary>Sets a balance, also for a currency that the player did not have before.</summary>
    public void SetHiddenCurrency(int value, SoftCurrencyType type)
    {
        if (Find(type) is { } balance)
            balance.value = value;
        else
            Currencys.Add(new() { type = type, value = value });
    }

    public int GetBooster(BoosterType type)
    {
        // Some boosters have a second number, which is higher by 29 and begins at 50.
        int slot = (int)type >= 50 ? (int)type - 29 : (int)type;
        return slot >= 0 && slot < Boosters.Length ? Boosters[slot] : 0;
    }

    /// <summary>Adds boosters and returns the new count.</summary>
    public int AddBooster(BoosterType type, int value)
    {
        if (!Enum.IsDefined(type))
        {
            App.Log.Error($"no booster {(int)type}");
            return 0;
        }
        if ((int)type >= Boosters.Length)
            Array.Resize(ref Boosters, (int)type + 1);
        return Boosters[(int)type] = Add(Boosters[(int)type], value);
    }

    public void UpdateCurrentP(int p) => CurrentP = Math.Max(0, CurrentP + p);

    /// <summary>Raises <see cref="CurrentP"/> after two days of absence, and more after four. No rule of the game uses that value today.</summary>
    public void CountAbsence(int seconds)
    {
        const int twoDays = 2 * DateTimeUtils.SECONDS_IN_DAY;
        if (seconds >= 2 * twoDays)
            UpdateCurrentP(30);
        else if (seconds >= twoDays)
            UpdateCurrentP(20);
    }

    public void SpendDevToDevCoins(int coins) => devToDev.coinsSpent += coins;

    public void ResetDevToDevStats() => devToDev = default;

    public void SavePauseUITime() => LastQuitGameTime = DateTimeUtils.GetCurrentTime();

    public override void Update()
    {
        BuildNumber = ResourceManager.GetGeneralSettings().GetBuildNumber();
        CorrectForClockChange();
        GameServerTimer.RecordLatestTime(this);
        deviceid = AppUtils.GetDeviceId();
    }

    /// <summary>
    /// Checks this computer's clock, all the time while the game runs. If the clock was changed, this moves the times of all running effects along, so that
    /// each has as much time left as before. That applies to a clock that was set back at any time, or set ahead while the game ran. A clock that is ahead
    /// after the game was closed only shows that time has passed, unless it is decades.
    /// </summary>
    public void CorrectForClockChange()
    {
        // Earlier builds stored negative times if the clock was past 2038, and effects never ended. Such a save loses all its effects.
        int now = DateTimeUtils.GetCurrentTime(),
            passed = SaveTime < 0 ? int.MinValue : now - SaveTime;
        bool isAhead = (hasCheckedClock && passed > MaxClockStepSeconds) || (SaveTime > 0 && passed > MaxAbsenceSeconds);
        SaveTime = now;
        hasCheckedClock = true;
        if (passed >= 0 && !isAhead)
            return;
        // If the clock is ahead, the computer may have slept. Effects are paused during that time, but hearts recover.
        if (!isAhead)
            Shift(ref NextHeartRecoveryTime);
        Shift(ref InfinityLivesStartTime);
        Shift(ref InfinityLivesFinishTime);
        foreach (
            long[] times in (long[][])
                [InfinityTimedBoosterStartTime, InfinityTimedBoosterFinishTime, InfinityDoubleCollectStartTime, InfinityDoubleCollectFinishTime]
        )
        foreach (ref long time in times.AsSpan())
            Shift(ref time);

        void Shift(ref long time) => time = Math.Max(0, time + passed);
    }

    // The save may not have been written by this game. Corrects values that would lock a feature or stop a timer for ever.
    void IJsonOnDeserialized.OnDeserialized()
    {
        Hearts = Math.Max(Hearts, 0);
        Level = Math.Max(Level, 1);
        HighestLevel = Math.Max(HighestLevel, 1);
        Array.Resize(ref InfinityTimedBoosterStartTime, TimedBoosterCount);
        Array.Resize(ref InfinityTimedBoosterFinishTime, TimedBoosterCount);
        Array.Resize(ref InfinityDoubleCollectStartTime, DoubleCollectCount);
        Array.Resize(ref InfinityDoubleCollectFinishTime, DoubleCollectCount);
        Currencys = [.. Currencys.DistinctBy(static balance => balance.type)];
        InitCurrency();
    }

    // Called every frame, so it must not allocate, as a search with a delegate would.
    CurrencyData? Find(SoftCurrencyType type)
    {
        foreach (var balance in Currencys)
            if (balance.type == type)
                return balance;
        return null;
    }

    // Adds missing balances, with the amount that a new player has.
    void InitCurrency()
    {
        foreach (var item in ResourceManager.GetCurrencySettings().availableCurrency)
            if (!HasCurrency(item.type))
                SetHiddenCurrency(item.startValue, item.type);
    }

    static int Add(int count, int value) => (int)Math.Clamp((long)count + value, int.MinValue, int.MaxValue);

    static void MarkDebt()
    {
        if (Preferences.GetInt(DebtKey) != 1)
            Preferences.SetInt(DebtKey, 1);
    }
}

public sealed class CurrencyData : SavedRecord
{
    public SoftCurrencyType type;
    public int value;
}

public sealed class AchievementData : SavedRecord
{
    public int id;
    public bool value;
}

/// <summary>Statistics that are reported when a day is over: when the player last played, and how many coins they have spent on that day.</summary>
public struct DevToDev
{
    public int lastSaveTime;
    public int coinsSpent;
}
