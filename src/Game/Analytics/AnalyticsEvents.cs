namespace Hopreel.Game.Analytics;

// All that is ever reported of the player, beside what every event carries.

/// <summary>A step of the way into the game: "Logo", "OnLogin", "ClickPlayButton".</summary>
/// <param name="Seconds">Since the program's start.</param>
public sealed record FunnelEvent(string Milestone, int Seconds) : AnalyticsEvent;

/// <summary>Coins went.</summary>
/// <param name="Category">For what: "shop", "wheel", "clan".</param>
/// <param name="Item">What exactly.</param>
public sealed record CoinsSpent(int Amount, string Category, string Item = "") : AnalyticsEvent;

/// <summary>Coins came.</summary>
/// <param name="Category">From where: "shop", "quest", "facebook".</param>
/// <param name="Item">What exactly.</param>
public sealed record CoinsReceived(int Amount, string Category, string Item = "") : AnalyticsEvent;

/// <summary>Something was bought for money.</summary>
/// <param name="Product">Its key.</param>
/// <param name="Price">Dollars.</param>
/// <param name="Source">The window or offer that sold it.</param>
/// <param name="SecondsInShop">How long the player looked before.</param>
public sealed record BuyIAP(string Product, float Price, string Source, string Transaction, bool IsFirst, int SecondsInShop = 0) : AnalyticsEvent;

/// <summary>Something was nearly bought for money.</summary>
/// <inheritdoc cref="BuyIAP"/>
public sealed record BuyIAPFail(string Product, float Price, string Source, string Reason, int SecondsInShop = 0) : AnalyticsEvent;

/// <summary>A step of logging in to the social network: 0 as it begins, 9 as it ends.</summary>
/// <param name="Refer">Where the player began it.</param>
public sealed record ConnectToFacebook(int Phase, bool Success, string Refer) : AnalyticsEvent;

public sealed record DisconnectFacebook : AnalyticsEvent;

/// <summary>The game was shared.</summary>
/// <param name="Type">How, such as "fb".</param>
public sealed record Share(string Type, string Source, string Url = "") : AnalyticsEvent;

/// <summary>Friends were invited.</summary>
public sealed record Invite(int Friends, string Source) : AnalyticsEvent;

/// <summary>Friends were asked for lives.</summary>
/// <param name="Of">How many friends the player has.</param>
public sealed record AskLives(int Friends, int Of) : AnalyticsEvent;

/// <summary>Friends were given lives.</summary>
/// <inheritdoc cref="AskLives"/>
public sealed record SendLives(int Friends, int Of) : AnalyticsEvent;

/// <summary>The player went to rate the game.</summary>
public sealed record RateApp(string Source) : AnalyticsEvent;

/// <summary>The player answered whether reminders may come.</summary>
public sealed record PushPopup(bool Accepted) : AnalyticsEvent;
