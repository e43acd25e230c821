using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>The player's lives, balances, boosters, timers and level. All of it is live: whenever it is written, it is of one moment.</summary>
public sealed partial class ProgressData : BaseData, IJsonOnDeserialized
{
    const string DebtKey = "isCardShown";

    internal const int TimedBoosters = 5, DoubleCollects = 2;

    const int BoosterSlots = 20;

    /// <summary>Seconds between two looks at the clock, at most, while the game runs.</summary>
    const int LongestPause = 60;

    /// <summary>Seconds. Nobody stays away for decades.</summary>
    const int LongestAbsence = 20 * 365 * DateTimeUtils.SECONDS_IN_DAY;

    /// <summary>This run has looked at the clock before.</summary>
    bool isFollowed;

    public int Hearts = ResourceManager.GetGameSettings().MaxHearts;
    public int CurrentP = 20;
    public int Spin;
    [JsonPropertyName("Match3Level")] public int Level = 1;

    /// <summary>The level that opens features.</summary>
    [JsonPropertyName("MaxMatch3Level")] public int HighestLevel = 1;

    /// <summary>The levels above which something opens, as the player knows them; the first were there from the beginning.</summary>
    public List<int> Openings = [1, 2];

    /// <summary>Those of them that wait for another visit, though he is further.</summary>
    public List<int> HeldBack = [];

    public bool Match3LevelStarted;
    public bool WaitingForNextHeart;
    public long NextHeartRecoveryTime;
    public long InfinityLivesStartTime;
    public long InfinityLivesFinishTime;

    // Slots: fish-fly, rainbow, striped bomb, square bomb, splash.
    public long[] InfinityTimedBoosterStartTime = new long[TimedBoosters];
    public long[] InfinityTimedBoosterFinishTime = new long[TimedBoosters];

    // Slots: double chips, double bonus.
    public long[] InfinityDoubleCollectStartTime = new long[DoubleCollects];
    public long[] InfinityDoubleCollectFinishTime = new long[DoubleCollects];

    /// <summary>Up to which moment the player has played.</summary>
    public int SaveTime;

    /// <summary>How far time has come by which days are counted, and the day that a clock shows that was set back behind it, or 0.</summary>
    public int LatestTime, DayBehind;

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

    // By BoosterType.
    public int[] Boosters = new int[BoosterSlots];

    public int clickid;
    public List<AchievementData> CompletedAchievements = [];

    public List<CurrencyData> Currencys = [];

    /// <summary>What the player has won or bought and does not have yet.</summary>
    public List<PendingReward> PendingRewards = [];

    public string deviceid = "";
    public DevToDev devToDev;

    public ProgressData() => InitCurrency();

    public int Coins => GetCurrency(SoftCurrencyType.Coins);
    public int Carrots => GetCurrency(SoftCurrencyType.Carrot);
    public int Stars => GetCurrency(SoftCurrencyType.Stars);

    public bool HasCurrency(SoftCurrencyType type) => Find(type) != null;

    /// <summary>0 for a debt and for a currency that the player does not have.</summary>
    public int GetCurrency(SoftCurrencyType type)
    {
        int balance = Find(type)?.value ?? 0;
        if (balance < 0) MarkDebt();
        return Math.Max(balance, 0);
    }

    /// <summary>With what is on its way to the player.</summary>
    public int GetOwned(SoftCurrencyType type) =>
        PendingRewards.FindAll(reward => reward.Goods == Goods.Of(type)).Aggregate(GetCurrency(type), static (sum, reward) => Add(sum, reward.Left));

    /// <summary>Adds, or takes when negative. A full purse stays full.</summary>
    public void AddCurrency(int value, SoftCurrencyType type) => SetHiddenCurrency(Add(Find(type)?.value ?? 0, value), type);

    /// <summary>Sets a balance, and gives the player the currency when it is a new one.</summary>
    public void SetHiddenCurrency(int value, SoftCurrencyType type)
    {
        if (Find(type) is { } balance) balance.value = value;
        else Currencys.Add(new() { type = type, value = value });
    }

    public int GetBooster(BoosterType type)
    {
        // Another numbering of the same boosters begins at 50.
        int slot = (int)type >= 50 ? (int)type - 29 : (int)type;
        return slot >= 0 && slot < Boosters.Length ? Boosters[slot] : 0;
    }

    /// <summary>The new count.</summary>
    public int AddBooster(BoosterType type, int value)
    {
        if (!Enum.IsDefined(type))
        {
            App.Log.Error($"no booster {(int)type}");
            return 0;
        }
        if ((int)type >= Boosters.Length) Array.Resize(ref Boosters, (int)type + 1);
        return Boosters[(int)type] = Add(Boosters[(int)type], value);
    }

    public void UpdateCurrentP(int p) => CurrentP = Math.Max(0, CurrentP + p);

    /// <summary>A longer absence makes the game easier to come back to.</summary>
    public void CountAbsence(int seconds)
    {
        const int twoDays = 2 * DateTimeUtils.SECONDS_IN_DAY;
        if (seconds >= 2 * twoDays) UpdateCurrentP(30);
        else if (seconds >= twoDays) UpdateCurrentP(20);
    }

    public void SpendDevToDevCoins(int coins) => devToDev.coinsSpent += coins;

    public void ResetDevToDevStats() => devToDev = default;

    public void SavePauseUITime() => LastQuitGameTime = DateTimeUtils.GetCurrentTime();

    public override void Update()
    {
        BuildNumber = ResourceManager.GetGeneralSettings().GetBuildNumber();
        FollowClock();
        GameServerTimer.Keep(this);
        deviceid = AppUtils.GetDeviceId();
    }

    /// <summary>
    /// Notes what time it is, all the time while the game runs. What counts by the player's clock goes on with what was left of it if that was
    /// turned: back at any time, or ahead under the running game. While the game is closed, ahead is time that has passed, unless it is decades.
    /// </summary>
    public void FollowClock()
    {
        // From 2038 on, earlier builds counted below nothing, and effects never ended: none is left.
        int now = DateTimeUtils.GetCurrentTime(), passed = SaveTime < 0 ? int.MinValue : now - SaveTime;
        bool isAhead = (isFollowed && passed > LongestPause) || (SaveTime > 0 && passed > LongestAbsence);
        SaveTime = now;
        isFollowed = true;
        if (passed >= 0 && !isAhead) return;
        // The computer may have slept. Time bought can wait for the player, but hearts recover meanwhile.
        if (!isAhead) Turn(ref NextHeartRecoveryTime);
        Turn(ref InfinityLivesStartTime);
        Turn(ref InfinityLivesFinishTime);
        foreach (long[] times in (long[][])[InfinityTimedBoosterStartTime, InfinityTimedBoosterFinishTime, InfinityDoubleCollectStartTime, InfinityDoubleCollectFinishTime])
            foreach (ref long time in times.AsSpan()) Turn(ref time);

        void Turn(ref long time) => time = Math.Max(0, time + passed);
    }

    // A save may come from elsewhere: what would lock a feature or stop a timer for ever is put right.
    void IJsonOnDeserialized.OnDeserialized()
    {
        Hearts = Math.Max(Hearts, 0);
        Level = Math.Max(Level, 1);
        HighestLevel = Math.Max(HighestLevel, 1);
        Array.Resize(ref InfinityTimedBoosterStartTime, TimedBoosters);
        Array.Resize(ref InfinityTimedBoosterFinishTime, TimedBoosters);
        Array.Resize(ref InfinityDoubleCollectStartTime, DoubleCollects);
        Array.Resize(ref InfinityDoubleCollectFinishTime, DoubleCollects);
        Currencys = [.. Currencys.DistinctBy(static balance => balance.type)];
        InitCurrency();
    }

    // Asked in each frame, so without a delegate.
    CurrencyData? Find(SoftCurrencyType type)
    {
        foreach (var balance in Currencys)
            if (balance.type == type) return balance;
        return null;
    }

    // What the settings give a new player, where there is no balance yet.
    void InitCurrency()
    {
        foreach (var item in ResourceManager.GetCurrencySettings().availableCurrency)
            if (!HasCurrency(item.type)) SetHiddenCurrency(item.startValue, item.type);
    }

    static int Add(int count, int value) => (int)Math.Clamp((long)count + value, int.MinValue, int.MaxValue);

    static void MarkDebt()
    {
        if (Preferences.GetInt(DebtKey) != 1) Preferences.SetInt(DebtKey, 1);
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

/// <summary>What is reported of a day once it is over: when the player was last there, and what he has spent on that day.</summary>
public struct DevToDev
{
    public int lastSaveTime;
    public int coinsSpent;
}
