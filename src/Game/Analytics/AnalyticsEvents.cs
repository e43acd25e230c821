using Hopreel.Phone;

namespace Hopreel.Game.Analytics;

// All events that are ever reported. Each also has the fields of AnalyticsEvent. This file uses no types of the features: they pass names instead.

// Starting, leaving and using the game.

/// <summary>A step on the way into the game: "Logo", "OnAcceptClick", "OnLogin" or "ClickPlayButton". Reported only in the first three days.</summary>
public sealed record FunnelEvent(string Milestone) : AnalyticsEvent;

/// <summary>The player's situation at the start of the game: where they came from, their language, purchases and goods, among others.</summary>
public sealed record Balance : AnalyticsEvent
{
    public string Version { get; } = AppUtils.GetGameVersion();
    public string Language { get; } = $"{Common.Core.Localisation.Language.CurrentLanguage()}";
    public int Source { get; } = InstallReferrer.GetSourceNumber();
    public string Referrer { get; } = InstallReferrer.Text;
    public string Channel { get; } = AppUtils.GetCHN();
    public int Days { get; } = History.GetDaysFromFirstLaunch();
    public int DaysWithoutPurchase { get; } = History.GetDaysWithoutPurchase();
    public int MoneySpent { get; } = History.GetTotalMoneySpentCeil();
    public int Spins { get; } = StorageController.Progress.Spin;
    public Dictionary<SoftCurrencyType, int> Currencies { get; } =
        StorageController.Progress.Currencys.ToDictionary(balance => balance.type, balance => balance.value);
    public Dictionary<BoosterType, int> Boosters { get; } = GameController.Instance.GetBoosters().Where(booster => booster.Value > 0).ToDictionary();

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;
}

/// <summary>The player minimises the game or ends it.</summary>
/// <param name="Seconds">Seconds since the player started the game or came back to it.</param>
public sealed record AppPause(int Seconds) : AnalyticsEvent;

/// <summary>A click on a button, by its name.</summary>
/// <param name="Number">Counts all clicks since the player's first start.</param>
public sealed record ClickEvent(int Number, string Button) : AnalyticsEvent;

/// <summary>A window has closed that was open for at least a second.</summary>
public sealed record WindowClosed(string Name, int Seconds) : AnalyticsEvent;

/// <summary>The player has reached a <see cref="Analytics.Milestone"/>. Counts once for each player.</summary>
public sealed record MilestoneReached(string Name) : AnalyticsEvent;

/// <summary>The download of a content bundle begins, or is tried again.</summary>
public sealed record BundleLoadingStarted(string Name) : AnalyticsEvent;

/// <summary>A content bundle was downloaded, or the download has failed. Not reported if the game ends meanwhile.</summary>
public sealed record BundleLoading(string Name, bool HasArrived, int Seconds) : AnalyticsEvent;

/// <summary>The player had two different saves and has chosen one. "Here" is the save on this computer, "there" the other one.</summary>
public sealed record Unsync(bool KeepsThisOne, int LevelHere, int CoinsHere, int LevelThere, int CoinsThere) : AnalyticsEvent;

/// <summary>The player has answered whether the game may show notifications.</summary>
public sealed record PushPopup(bool Accepted) : AnalyticsEvent;

// Playing.

/// <summary>The player opens the slot machine, or comes back to the game after a minute or more.</summary>
/// <param name="Machine">The chosen machine, by its name in content/settings/SlotMachines.json.</param>
/// <param name="Ever">What the player has played and won at all slot machines since their first start.</param>
public sealed record MachineSetup(string Machine, SSlotMachine Ever) : AnalyticsEvent;

/// <summary>The player leaves the slot machine, or the game.</summary>
/// <param name="Machine">The chosen machine, by its name in content/settings/SlotMachines.json.</param>
/// <param name="Session">What the player has played and won at all slot machines since the latest start of the game.</param>
public sealed record MachineAttempts(string Machine, bool Completed, int ExitCode, SSlotMachine Session) : AnalyticsEvent;

/// <summary>The player has reached a level.</summary>
public sealed record SetLevel : AnalyticsEvent;

/// <summary>The player has completed a step of a quest; the first step is 1.</summary>
public sealed record QuestComplete(string Name, int Step) : AnalyticsEvent;

/// <summary>The player has taken a treasure of the weekly treasure hunt.</summary>
/// <param name="Step">The treasure's row in the settings, from 1 on. The last rows are repeated, so their numbers come again.</param>
public sealed record TreasureFound(int Step) : AnalyticsEvent;

/// <summary>The player has taken the gifts of a step of the season pass; the first step is 1.</summary>
/// <param name="Track">"Free" or "Pay".</param>
public sealed record PassClaimed(string Track, int Step) : AnalyticsEvent;

/// <summary>The player has opened a box of the daily bonus; the first day is 1.</summary>
public sealed record DailyBonus(int Day) : AnalyticsEvent;

/// <summary>The player gets a pack of gifts.</summary>
/// <param name="Name">
/// The pack's name in the settings, the key of the letter that it came with, "Wheel", or "SeasonEnd" for what the player had left in the season pass. Empty
/// for other packs, which were bought or earned: usually, the event before this one tells how.
/// </param>
public sealed record GiftsGiven(string Name, Dictionary<string, int> Gifts) : AnalyticsEvent
{
    public GiftsGiven(string name, IEnumerable<PendingReward> gifts)
        : this(name, gifts.GroupBy(gift => gift.Goods!.Name).ToDictionary(kind => kind.Key, kind => kind.Sum(gift => gift.AmountLeft))) { }

    public override string Event => "reward";
}

/// <summary>The status of an act (a short show in place of an ad) has changed.</summary>
public sealed record AdStatusChanged(AdKind Kind, string Placement, AdStatus Status) : AnalyticsEvent
{
    public override string Event => "ad";
}

// Coins and purchases.

/// <summary>The player has spent coins.</summary>
/// <param name="Category">Where in the game the player has spent the coins, such as "shop", "wheel" or "social".</param>
/// <param name="Item">What the player has bought there. Empty for the wheel.</param>
public sealed record CoinsSpent(int Amount, string Category, string Item = "") : AnalyticsEvent;

/// <summary>
/// Reported after each day on which the player was in the game. The coins that the player had left are missing here, because every event contains them.
/// </summary>
/// <param name="Spent">All coins spent on that day.</param>
public sealed record CoinsOfDay(DateOnly Day, int Spent) : AnalyticsEvent;

/// <summary>The player got coins that were neither won nor part of a gift pack.</summary>
/// <param name="Category">Where the coins came from, such as "facebook".</param>
public sealed record CoinsReceived(int Amount, string Category) : AnalyticsEvent;

/// <summary>
/// The player has bought something for money. The event's ID is the store's transaction ID, so that a purchase counts once even if the store reports
/// it repeatedly.
/// </summary>
/// <param name="Price">In dollars.</param>
public sealed record BuyIAP(string Product, float Price) : AnalyticsEvent;

/// <summary>A purchase for money has failed, or the player has cancelled it.</summary>
/// <inheritdoc cref="BuyIAP"/>
public sealed record BuyIAPFail(string Product, float Price, string Reason) : AnalyticsEvent;

// Other players.

/// <summary>A step of signing in to the social network: 0 at the beginning, 9 at the end.</summary>
/// <param name="Success">Whether the player is signed in by now. Some give up.</param>
/// <param name="Refer">The windows that were open when the player began to sign in, topmost first.</param>
public sealed record ConnectToFacebook(int Phase, bool Success, string Refer) : AnalyticsEvent;

public sealed record DisconnectFacebook : AnalyticsEvent;

/// <summary>The player has said whether they like the game, and goes on to rate it or to write what could be better.</summary>
/// <param name="Refer">The windows that were open when the question appeared, topmost first: with the settings if the player opened it there.</param>
public sealed record RateApp(bool IsGood, string Refer) : AnalyticsEvent;

/// <summary>An invitation: "copied" is reported for the player who invites, "claimed" for the invited one.</summary>
public sealed record Invite(string Step) : AnalyticsEvent;

/// <summary>The player has saved a photograph to show it to others.</summary>
public sealed record PhotographSaved(string Kind) : AnalyticsEvent
{
    public override string Event => "share";
}

/// <summary>The player asks friends, or their whole clan, for a life.</summary>
/// <param name="Selected">How many players were chosen.</param>
/// <param name="Friends">How many friends the player has. In the clan: how many other members.</param>
/// <param name="LivesBalance">How many lives the player has.</param>
public sealed record AskLives(int Selected, int Friends, int LivesBalance) : AnalyticsEvent;

/// <summary>The player sends a life to friends, or to a member of their clan.</summary>
/// <inheritdoc cref="AskLives"/>
public sealed record SendLives(int Selected, int Friends) : AnalyticsEvent;
