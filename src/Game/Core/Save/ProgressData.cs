using System.Text.Json.Serialization;

namespace Hopreel.Game.Core.Save;

/// <summary>
/// The player's lives, balances, boosters, timers and level. Balances live in a table of their own while the game runs:
/// <see cref="Currencys"/> holds them as of the last save. Fields that nothing reads any more keep the save's shape.
/// </summary>
public sealed class ProgressData : BaseData, IJsonOnDeserialized
{
    const string DebtKey = "isCardShown";

    internal const int TimedBoosters = 5, DoubleCollects = 2;

    const int BoosterSlots = 20;

    public int Hearts = ResourceManager.GetGameSettings().MaxHearts;
    public int SafeBoxCoinCount;
    public int CurrentP = 20;
    public int LastFortuneWheelRunTime = 1533772800;
    public int LastQuitGameTime;
    public int Spin;
    public int AdRewardToday;
    public int AdIntertitialToday;
    public int AdILInterval;
    public int Match3Level = 1;

    /// <summary>The level that opens features.</summary>
    public int MaxMatch3Level = 1;

    public int DegreeOfDifficulties;
    public bool Match3LevelStarted;
    public List<AdditionalMatch3Data> additionalMatch3Levels = [];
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

    public int SaveTime;
    public int LastShowWinningPopTime;
    public int LastShowGuyFawkesNightPopTime;
    public int RankAwardIndex;
    public int WinningStreak;
    public int LosingStreak;
    public int ChainWin;
    public int ChainLost;
    public int LastReviveLevel;
    public int LastFailLevel;
    public int LastChainWinStoppedLevel;
    public int LevelPassedToday;
    public int LevelStartToday;
    public int TodayLevelStartTime = DateTimeUtils.GetCurrentTime();
    public bool UsedMessegesEver;
    public int InviteFriendsAttemtsCount;
    public int LastLevelWithInviteFriends;
    public int LastLevelWithFacebookReminder;
    public int FacebookReminderAttemtsCount;
    public int LevelsInRowWithOutFail;
    public int LastLevelCompleted;
    public bool EverLoginToFacebook;
    public bool GiveFBGift;
    public int EverRatedUs;
    public int LastRateUsReminderTime;
    public bool EverFollowUs;
    public bool EverShowInputDialog;
    public bool EverInputInviteCode;
    public SocialEventState StarEventTour;
    public SocialEventState ClanEventTour;
    public int BuildNumber = ResourceManager.GetGeneralSettings().GetBuildNumber();
    public int LastSaveBuildNumber;
    public List<string> ScheduledFUEs = [];

    // By BoosterType.
    public int[] Boosters = new int[BoosterSlots];
    public int[] BoostsUsedCounter = new int[BoosterSlots];

    public int clickid;
    public List<AchievementData> CompletedAchievements = [];

    /// <summary>Changes whenever a conflict between two copies of the save is decided.</summary>
    public string syncValue = "";

    public List<CurrencyData> Currencys = [];
    public string deviceid = "";
    public DevToDev devToDev;

    /// <summary>The server's save date that this device saw last; −1 before the first.</summary>
    [JsonIgnore] public long LastSaveDate = -1;

    readonly Dictionary<SoftCurrencyType, int> balances = [];

    public IReadOnlyDictionary<SoftCurrencyType, int> Currency
    {
        get
        {
            TryInitCurrency();
            return balances;
        }
    }

    public int Coins => GetCurrency(SoftCurrencyType.Coins);
    public int Carrots => GetCurrency(SoftCurrencyType.Carrot);
    public int Stars => GetCurrency(SoftCurrencyType.Stars);

    public bool HasCurrency(SoftCurrencyType type) => Currency.ContainsKey(type);

    /// <summary>0 for a debt and for a currency that the player does not have.</summary>
    public int GetCurrency(SoftCurrencyType type)
    {
        int balance = Currency.GetValueOrDefault(type);
        if (balance < 0) MarkDebt();
        return Math.Max(balance, 0);
    }

    /// <summary>Adds, or takes when negative. A full purse stays full.</summary>
    public void AddCurrency(int value, SoftCurrencyType type) =>
        SetHiddenCurrency(Add(Currency.GetValueOrDefault(type), value), type);

    /// <summary>Sets a balance, and gives the player the currency when it is a new one.</summary>
    public void SetHiddenCurrency(int value, SoftCurrencyType type)
    {
        TryInitCurrency();
        balances[type] = value;
        if (!Currencys.Exists(stored => stored.type == type)) Currencys.Add(new() { type = type, value = value });
    }

    public void TryInitCurrency()
    {
        if (balances.Count == 0) InitCurrency();
    }

    /// <summary>Fills the table: stored balances first, and what the settings give a new player for the rest.</summary>
    public void InitCurrency()
    {
        foreach (var stored in Currencys) balances[stored.type] = stored.value;
        foreach (var item in ResourceManager.GetCurrencySettings().availableCurrency) balances.TryAdd(item.type, item.startValue);
        foreach (var (type, value) in balances)
            if (!Currencys.Exists(stored => stored.type == type)) Currencys.Add(new() { type = type, value = value });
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

    public bool HasAnyBooster() => Boosters.Any(count => count > 0);

    public AdditionalMatch3Data? GetMatch3Data(string key) => additionalMatch3Levels.Find(set => set.key == key);

    /// <summary>The player's level in a set, which begins at 1.</summary>
    public AdditionalMatch3Data GetMatch3Data(string key, Match3Type type)
    {
        if (additionalMatch3Levels.Find(set => set.key == key && set.type == type) is { } known) return known;
        var created = new AdditionalMatch3Data { key = key, type = type };
        additionalMatch3Levels.Add(created);
        return created;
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

    public void UpdateSyncValue() => syncValue = App.Random.Range(int.MinValue, int.MaxValue).ToString();

    public override void Update()
    {
        BuildNumber = ResourceManager.GetGeneralSettings().GetBuildNumber();
        SaveTime = DateTimeUtils.GetCurrentTime();
        deviceid = AppUtils.GetDeviceId();
        foreach (var stored in Currencys)
            if (balances.TryGetValue(stored.type, out int balance)) stored.value = balance;
    }

    public override void Apply() => EndEffectsOfAnotherClock();

    /// <summary>A clock set back since the last save must not lengthen what was bought for a time.</summary>
    public void EndEffectsOfAnotherClock()
    {
        if (DateTimeUtils.GetCurrentTime() >= SaveTime) return;
        InfinityLivesStartTime = InfinityLivesFinishTime = 0;
        Array.Clear(InfinityTimedBoosterStartTime);
        Array.Clear(InfinityTimedBoosterFinishTime);
        Array.Clear(InfinityDoubleCollectStartTime);
        Array.Clear(InfinityDoubleCollectFinishTime);
    }

    // A save may come from elsewhere: what would lock a feature or stop a timer for ever is put right.
    void IJsonOnDeserialized.OnDeserialized()
    {
        Hearts = Math.Max(Hearts, 0);
        Match3Level = Math.Max(Match3Level, 1);
        MaxMatch3Level = Math.Max(MaxMatch3Level, 1);
        Array.Resize(ref InfinityTimedBoosterStartTime, TimedBoosters);
        Array.Resize(ref InfinityTimedBoosterFinishTime, TimedBoosters);
        Array.Resize(ref InfinityDoubleCollectStartTime, DoubleCollects);
        Array.Resize(ref InfinityDoubleCollectFinishTime, DoubleCollects);
        InitCurrency();
    }

    static int Add(int count, int value) => (int)Math.Clamp((long)count + value, int.MinValue, int.MaxValue);

    static void MarkDebt()
    {
        if (Preferences.GetInt(DebtKey) != 1) Preferences.SetInt(DebtKey, 1);
    }
}

public sealed class CurrencyData
{
    public SoftCurrencyType type;
    public int value;
}

public sealed class AchievementData
{
    public int id;
    public bool value;
}

/// <summary>The daily report of the coin balance.</summary>
public struct DevToDev
{
    public int lastSaveTime;
    public int coinsSpent;
}
