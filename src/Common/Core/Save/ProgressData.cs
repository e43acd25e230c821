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

    /// <summary>
    /// In seconds. If more time than this passes between two checks in a running game, the clock was changed or the computer slept, because the game checks
    /// the clock more often.
    /// </summary>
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
    /// The <see cref="GameSettings.OpeningLevels"/> of all builds that have used this save so far. An opening level that is not in this list belongs to a new
    /// feature. Levels 1 and 2 are there from the start, because their features are as old as the game.
    /// </summary>
    public List<int> Openings = [1, 2];

    /// <summary>The opening levels of features that stay closed until a later visit, although the player's level is high enough.</summary>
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

    /// <summary>The Unix time at which the game last ran, by this computer's clock.</summary>
    public int SaveTime;

    /// <summary>The latest Unix time that <see cref="GameServerTimer"/> has recorded.</summary>
    public int LatestTime;

    /// <summary>The day that the clock shows while it is behind <see cref="LatestTime"/>, in days since 1970. 0 while the clock is not behind.</summary>
    public int DayBehind;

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
        // Some boosters also have a second number, which is 50 or more. It is higher by 29 than the booster's index in the save.
        int slot = (int)type >= 50 ? (int)type - 29 : (int)type;
        return slot >= 0 && slot < Boosters.Length ? Boosters[slot] : 0;
    }

    /// <summary>Adds boosters and returns the new count. For an unknown type, logs an error and returns 0.</summary>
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

    /// <summary>
    /// Increases <see cref="CurrentP"/> if the player was away for two days, and increases it more after four days. No rule of the game uses that value
    /// today.
    /// </summary>
    public void ApplyAbsence(int seconds)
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
    /// Checks whether this computer's clock was changed. If so, moves the times of all running effects by the same amount, so that each effect has as much
    /// time left as before. Called all the time while the game runs.
    /// <para>A clock that was set back is always noticed. A clock that was set ahead is noticed only while the game runs: after the game was closed, a later
    /// time normally means that time has passed, unless it is decades later.</para>
    /// </summary>
    public void CorrectForClockChange()
    {
        int now = DateTimeUtils.GetCurrentTime(),
            passed = now - SaveTime;
        bool isAhead = (hasCheckedClock && passed > MaxClockStepSeconds) || (SaveTime > 0 && passed > MaxAbsenceSeconds);
        SaveTime = now;
        hasCheckedClock = true;
        if (passed >= 0 && !isAhead)
            return;
        // Does not move the recovery of hearts if the clock is ahead, because the computer may have slept. Hearts recover during that time, but effects are
        // paused.
        if (!isAhead)
            Shift(ref NextHeartRecoveryTime);
        Shift(ref InfinityLivesStartTime);
        Shift(ref InfinityLivesFinishTime);
        long[][] effectTimes = [InfinityTimedBoosterStartTime, InfinityTimedBoosterFinishTime, InfinityDoubleCollectStartTime, InfinityDoubleCollectFinishTime];
        foreach (long[] times in effectTimes)
        foreach (ref long time in times.AsSpan())
            Shift(ref time);

        void Shift(ref long time) => time = Math.Max(0, time + passed);
    }

    // Corrects values that would lock a feature or stop a timer for ever, because the save may not have been written by this game.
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

    // Uses a loop because this is called every frame and must not allocate. A search with a delegate would.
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
