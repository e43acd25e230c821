using Hopreel.Phone;

namespace Hopreel.Game.Analytics;

// All that is ever reported of a player, beside what every event says. It knows no feature: what is theirs comes by its name.
// First his way in and out.

/// <summary>A step of the way into the game: "Logo", "OnAcceptClick", "OnLogin", "ClickPlayButton". It counts in the first three days only.</summary>
public sealed record FunnelEvent(string Milestone) : AnalyticsEvent;

/// <summary>What the player is and has as he comes.</summary>
public sealed record Balance : AnalyticsEvent
{
    public string Version { get; } = AppUtils.GetGameVersion();
    public string Language { get; } = $"{Common.Core.Localisation.Language.CurrentLanguage()}";
    public int Days { get; } = History.GetDaysFromFirstLaunch();
    public int DaysWithoutPurchase { get; } = History.GetDaysWithoutPurchase();
    public int MoneySpent { get; } = History.GetTotalMoneySpentCeil();
    public int Spins { get; } = StorageController.Progress.Spin;
    public Dictionary<SoftCurrencyType, int> Currencies { get; } = StorageController.Progress.Currencys.ToDictionary(balance => balance.type, balance => balance.value);
    public Dictionary<BoosterType, int> Boosters { get; } = GameController.Instance!.GetBoosters().Where(booster => booster.Value > 0).ToDictionary();

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;
}

/// <summary>The player minimises the game or ends it.</summary>
/// <param name="Seconds">Since he came, or came back.</param>
public sealed record AppPause(int Seconds) : AnalyticsEvent;

/// <summary>A click on a button, by its name.</summary>
/// <param name="Number">Of all clicks since the player began.</param>
public sealed record ClickEvent(int Number, string Button) : AnalyticsEvent;

/// <summary>The player has had a window open for so long.</summary>
public sealed record WindowClosed(string Name, int Seconds) : AnalyticsEvent;

/// <summary>A <see cref="Analytics.Milestone"/> is reached, once in the player's life.</summary>
public sealed record MilestoneReached(string Name) : AnalyticsEvent;

/// <summary>Content that comes later was fetched, or could not be.</summary>
public sealed record BundleLoading(string Name, bool HasArrived, int Seconds) : AnalyticsEvent;

/// <summary>The player had two different games, and goes on with one.</summary>
public sealed record Unsync(bool KeepsThisOne, int LevelHere, int CoinsHere, int LevelThere, int CoinsThere) : AnalyticsEvent;

/// <summary>The player answered whether reminders may come.</summary>
public sealed record PushPopup(bool Accepted) : AnalyticsEvent;

// What he plays.

/// <summary>The player sits down at the machine.</summary>
/// <param name="Ever">What he has played and won there since he began.</param>
public sealed record MachineSetup(SSlotMachine Ever) : AnalyticsEvent;

/// <summary>The player leaves the machine, or the game.</summary>
/// <param name="Session">What he has played and won there since the game was started.</param>
public sealed record MachineAttempts(bool Completed, int ExitCode, SSlotMachine Session) : AnalyticsEvent;

/// <summary>The player has reached a level.</summary>
public sealed record SetLevel : AnalyticsEvent;

/// <summary>A step of a quest is done; the first is 1.</summary>
public sealed record QuestComplete(string Name, int Step) : AnalyticsEvent;

/// <summary>A treasure of the week's hunt is the player's; the first is 1.</summary>
public sealed record TreasureFound(int Step) : AnalyticsEvent;

/// <summary>The gifts of a step of the season pass are taken; the first is 1.</summary>
/// <param name="Track">"Free" or "Pay".</param>
public sealed record PassClaimed(string Track, int Step) : AnalyticsEvent;

/// <summary>A box of the daily bonus is opened; the first day is 1.</summary>
public sealed record DailyBonus(int Day) : AnalyticsEvent;

/// <summary>A pack of gifts is given.</summary>
/// <param name="Name">As the settings call it; "" for one that was bought or earned as told just before.</param>
public sealed record GiftsGiven(string Name, Dictionary<string, int> Gifts) : AnalyticsEvent
{
    public GiftsGiven(string name, IEnumerable<PendingReward> gifts)
        : this(name, gifts.GroupBy(gift => gift.Goods!.Name).ToDictionary(kind => kind.Key, kind => kind.Sum(gift => gift.Left))) { }

    public override string Event => "reward";
}

/// <summary>What becomes of an act of the fair.</summary>
public sealed record AdStatusChanged(AdKind Kind, string Placement, AdStatus Status) : AnalyticsEvent
{
    public override string Event => "ad";
}

// What he buys.

/// <summary>Coins went.</summary>
/// <param name="Category">For what: "shop", "wheel", "clan".</param>
/// <param name="Item">What exactly.</param>
public sealed record CoinsSpent(int Amount, string Category, string Item = "") : AnalyticsEvent;

/// <summary>A day is over on which the player was here. What he had left stands in every event.</summary>
/// <param name="Spent">All coins that went on it.</param>
public sealed record CoinsOfDay(DateOnly Day, int Spent) : AnalyticsEvent;

/// <summary>Coins came that were neither won nor in a pack of gifts.</summary>
/// <param name="Category">From where, such as "facebook".</param>
public sealed record CoinsReceived(int Amount, string Category) : AnalyticsEvent;

/// <summary>Something was bought for money. Its id is the store's, so that a purchase counts once however often it is handed in.</summary>
/// <param name="Price">Dollars.</param>
public sealed record BuyIAP(string Product, float Price) : AnalyticsEvent;

/// <summary>Something was nearly bought for money.</summary>
/// <inheritdoc cref="BuyIAP"/>
public sealed record BuyIAPFail(string Product, float Price, string Reason) : AnalyticsEvent;

// Whom he meets.

/// <summary>A step of logging in to the social network: 0 as it begins, 9 as it ends.</summary>
/// <param name="Success">He is in by now; some turn back.</param>
/// <param name="Refer">Where the player began it.</param>
public sealed record ConnectToFacebook(int Phase, bool Success, string Refer) : AnalyticsEvent;

public sealed record DisconnectFacebook : AnalyticsEvent;

/// <summary>The player has said how he likes the game, and goes to rate it or to write what could be better.</summary>
public sealed record RateApp(bool IsGood) : AnalyticsEvent;

/// <summary>An invitation is "copied" by who invites, or "claimed" by who was invited.</summary>
public sealed record Invite(string Step) : AnalyticsEvent;

/// <summary>The player has saved a photograph for others.</summary>
public sealed record PhotographSaved(string Kind) : AnalyticsEvent
{
    public override string Event => "share";
}

/// <summary>The player asks friends for a life, or his whole clan.</summary>
/// <param name="Selected">So many of them.</param>
/// <param name="Friends">So many he has.</param>
/// <param name="LivesBalance">What he has himself.</param>
public sealed record AskLives(int Selected, int Friends, int LivesBalance) : AnalyticsEvent;

/// <summary>The player sends friends a life.</summary>
/// <inheritdoc cref="AskLives"/>
public sealed record SendLives(int Selected, int Friends) : AnalyticsEvent;
