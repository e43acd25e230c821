namespace Hopreel.Game.Analytics;

// All events that are ever reported, with their names and parameters. Operators' reports contain these names, so they must not change. AnalyticsEvent has
// what several events report, and adds a few parameters to all events. This file uses no types of other features, because they are built on top of
// this one. They pass names instead.

// Starting, leaving and using the game.

/// <summary>
/// A step on the way into the game: "Logo", "OnAcceptClick", "OnLogin" or "ClickPlayButton". Reported only in the first three days. "day" is the day of the
/// daily box that is ready or was opened last, or 0 before the first one.
/// </summary>
public sealed class FunnelEvent(string milestone)
    : AnalyticsEvent(
        "funnel",
        [
            ("deviceid", AppUtils.GetDeviceId()),
            ("usertag", UserTag),
            ("milestone", milestone),
            ("timelocal", LocalTime),
            Figure("day"),
            ("onlinetime", (int)App.Clock.RealNow),
            ("scene_name", Scene),
            ("ui_id", Windows),
            ("gameversion", GameVersion),
        ]
    );

/// <summary>The player has started the game for the first time. The text begins with a space, because operators' reports know it that way.</summary>
public sealed class FirstStart() : AnalyticsEvent("tutor_seq", [("tutorial_step_id", " first_loaded_passed")]);

/// <summary>What the player has at the start of the game, and how they found it.</summary>
public sealed class Balance()
    : AnalyticsEvent(
        "balance",
        [
            .. Levels,
            .. Named("currency", Currencies),
            .. Named("booster_", Boosters),
            ("is_depositor", IsDepositor),
            ("source", InstallReferrer.GetSourceNumber()),
            // A comma would end the parameter.
            ("referrer", InstallReferrer.Text.Replace(",", "%2C")),
        ]
    );

/// <summary>The player minimises the game or ends it.</summary>
/// <param name="seconds">Seconds since the player started the game or came back to it.</param>
public sealed class AppPause(int seconds)
    : AnalyticsEvent(
        "PauseUI",
        [
            ("scene_name", Scene),
            ("ui_id", Windows),
            ("currentLevel", Level),
            ("currentCoins", Progress.Coins),
            ("isInfiniteLives", GameController.Instance.IsInfiniteLives),
            ("currentLives", Lives),
            ("gameVersion", GameVersion),
            ("duration", seconds),
        ]
    );

/// <summary>A click on a button, by its name, or something else that operators' reports count as a click, such as "PauseUI" or "Spin-10".</summary>
/// <param name="number">Counts all clicks since the player's first start.</param>
public sealed class ClickEvent(int number, string button)
    : AnalyticsEvent("click_event", [("clickid", number), ("scene", Scene), ("ui_id", Windows), ("button", button), .. Situation]);

/// <summary>A window has closed that was open for at least a second.</summary>
public sealed class WindowClosed(string name, int seconds) : AnalyticsEvent("window_closed", [("name", name), ("seconds", seconds)]);

/// <summary>The player has reached a <see cref="Milestone"/>. Counts once for each player. The event has the milestone's name.</summary>
public sealed class MilestoneReached(Milestone milestone)
    : AnalyticsEvent(milestone.name, [("eventName", milestone.name), (milestone.figure, milestone.atLeast)]);

/// <summary>The download of new content begins.</summary>
public sealed class StartBundlesLoading(int start)
    : AnalyticsEvent("StartBundlesLoading", [.. Build, ("start_time", start), ("system_language", GameLanguage)]);

/// <summary>All new content has been downloaded.</summary>
public sealed class EndBundlesLoading(int start, int end)
    : AnalyticsEvent("EndBundlesLoading", [.. Build, ("duration", end - start), ("end_time", end), ("start_time", start), ("system_language", GameLanguage)]);

/// <summary>The download of new content begins again after a failure.</summary>
public sealed class TryAgainBundlesLoading() : AnalyticsEvent("TryAgainBundlesLoading", Build);

/// <summary>The player had two different saves and has chosen one.</summary>
/// <param name="last">The save on this computer.</param>
/// <param name="chosen">The save with which the player continues.</param>
public sealed class Unsync(ProgressData last, ProgressData chosen, bool isDepositor)
    : AnalyticsEvent(
        "unsync",
        [
            ("level_id_last", last.HighestLevel),
            ("level_id_new", chosen.HighestLevel),
            .. Named("currency", Each(last.GetCurrency), "_last"),
            .. Named("currency", Each(chosen.GetCurrency), "_new"),
            ("unsync_coins", Compare(last.Coins, chosen.Coins)),
            ("unsync_level_main", Compare(last.HighestLevel, chosen.HighestLevel)),
            ("is_depositor", isDepositor),
        ]
    )
{
    static string Compare(int last, int chosen) => ((string[])["less", "equal", "higher"])[1 + Math.Sign(chosen.CompareTo(last))];
}

/// <summary>The player has answered whether the game may show notifications.</summary>
public sealed class PushPopup(bool accepted) : AnalyticsEvent("push_popup", [("accept", accepted), ("level_id", Level), ("is_depositor", IsDepositor)]);

// Playing.

/// <summary>The player opens the slot machine, or comes back to the game after a minute or more.</summary>
public sealed class MachineSetup()
    : AnalyticsEvent(
        "machine_setup",
        [
            ("timelocal", LocalTime),
            ("bundle_ver", BundleVersion),
            ("usertag", UserTag),
            ("level", Level),
            ("machine_id", Session.machineId),
            ("machine_ver", Session.machineVer),
            ("player_balance", Progress.Carrots),
            ("lt_wakeupCount", Ever.machWakeupCount),
            ("lt_playCount", Ever.playCount),
            ("lt_RTP", Ever.rtp),
            ("lt_Spin", Ever.spin),
            ("lt_MSpin", Ever.manualSpin),
            ("lt_CarrotsBet", Ever.carrotsBet),
            ("lt_CoinsSpin", Ever.coinsSpin),
            ("lt_LackCarrots", Ever.lackCarrotsCount),
        ]
    );

/// <summary>The player leaves the slot machine, or the game.</summary>
/// <param name="machine">The chosen machine, by its name in content/settings/SlotMachines.json.</param>
/// <param name="exit">2 if the player has closed the machine's window, 3 if they have left the game.</param>
public sealed class MachineAttempts(string machine, int exit)
    : AnalyticsEvent(
        "machine_attempts",
        [
            ("usertag", UserTag),
            ("level", Level),
            ("timelocal", LocalTime),
            ("bundle_ver", BundleVersion),
            ("gamespeed", App.Clock.Scale),
            ("exitCode", exit),
            ("carrotsEarn", Session.carrotsTotal > Session.carrotsBet),
            ("isDepositor", IsDepositor),
            ("player_carrots", Progress.Carrots),
            ("player_coins", Progress.Coins),
            ("mach_id", Session.machineId),
            ("mach_ver", Session.machineVer),
            ("mach_wakeup", Session.machWakeupCount),
            ("mach_session", Session.session),
            ("playCount", Session.playCount),
            ("carrotsBet", Session.carrotsBet),
            ("carrotsLack", Session.lackCarrotsCount),
            ("spin", Session.spin),
            ("spinManual", Session.manualSpin),
            ("win", Session.win),
            ("betSize", TwoDecimals(Session.betSize)),
            .. LinesOfThree(Session),
            ("coinsSpin", Session.coinsSpin),
            .. CarrotsGiven(Session),
            ("rtp", Session.rtp > 0 ? TwoDecimals(Session.rtp) : null),
            ("avgBetSize", Session is { spin: > 0, carrotsBet: > 0 } ? TwoDecimals(Session.carrotsBet / Session.spin) : null),
            .. Visits,
            ("lt_session", Ever.session),
            ("lt_wakeup", Ever.machWakeupCount),
            ("lt_playCount", Ever.playCount),
            ("lt_RTP", TwoDecimals(Ever.rtp)),
            ("lt_Spin", Ever.spin),
            ("lt_SpinManual", Ever.manualSpin),
            ("lt_CarrotsBet", Ever.carrotsBet),
            ("lt_LackCarrots", Ever.lackCarrotsCount),
            .. Named("lt_", CarrotsGiven(Ever)),
            ("lt_CoinsSpin", Ever.coinsSpin),
            .. Named("lt_", LinesOfThree(Ever)),
            ("machine", machine),
        ]
    );

/// <summary>The player has completed a step of a quest; the first step is 1.</summary>
public sealed class QuestComplete(string name, int step)
    : AnalyticsEvent("event_quest", [("task_id", name), ("task_action_id", $"{step}"), .. Levels, .. Named("curr_bal", Currencies)]);

/// <summary>The player has opened a box of the daily bonus; the first day is 1.</summary>
public sealed class DailyBonus(int day) : AnalyticsEvent("daily_bonus", [("day", day), .. Levels]);

/// <summary>The player gets a gift other than coins.</summary>
/// <inheritdoc cref="CoinsReceived"/>
public sealed class Reward(int amount, string category, string source, string goods)
    : AnalyticsEvent("reward", [("reward_id", goods), ("category_id", category), ("source_type_id", source), ("amount", amount), .. Levels]);

/// <summary>
/// The status of an act (a short show in place of an ad) has changed. Operators' reports know these values:
/// <code>
/// target         end   what has happened
/// RewardVideo    3     an act that the player has asked for begins
/// buttonClick    7     an act begins by itself
/// RewardVideo    4     the player taps an act that they have asked for
/// Intertitial    4     the player taps an act that has begun by itself
/// buttonFailed   6     the player has asked for an act, but it cannot start
/// Banner         4     the player taps the banner for today's acts
/// </code>
/// </summary>
/// <param name="placement">Where in the game the act was offered.</param>
/// <param name="today">How many acts the player has watched there today.</param>
public sealed class Ad(string target, int end, string placement, int today)
    : AnalyticsEvent(
        "ad",
        [
            ("usertag", UserTag),
            ("target", target),
            ("end", end),
            ("source_type_id", placement),
            ("coinbalance", Progress.Coins),
            ("watchlimits", today),
            .. Situation,
        ]
    );

// Coins and purchases.

/// <summary>The player has spent coins.</summary>
/// <param name="category">Where in the game the player has spent the coins: "shop", "iap" (an offer), "match3" (the wheel) or "social".</param>
public sealed class CoinsSpent(int amount, string category, string item)
    : AnalyticsEvent(
        "coins_spent",
        [("item_id", item), ("category_id", category), ("coins_spent", amount), ("coins_balance", Progress.Coins), ("gameversion", GameVersion)]
    );

/// <summary>Reported after each day on which the player was in the game.</summary>
/// <param name="spent">All coins spent on that day.</param>
public sealed class CoinsOfDay(DateOnly day, int spent) : AnalyticsEvent("coins_of_day", [("day", $"{day:O}"), ("spent", spent), ("left", Progress.Coins)]);

/// <summary>
/// The player gets coins that they have not won at the slot machine. Reported after the save has recorded them, so that the balance includes them.
/// </summary>
/// <param name="category">
/// "iap" for purchases, "iaa" for acts (short shows in place of ads), "facebook" for the present for signing in, "location" for all other gifts.
/// </param>
/// <param name="source">
/// For acts, where in the game the act was offered. Otherwise the <see cref="Common.Gifts.GiftPack.Name"/>. If it is empty, usually the event before this one
/// tells how the player got it.
/// </param>
public sealed class CoinsReceived(int amount, string category, string source)
    : AnalyticsEvent(
        "coins_received",
        [
            ("item_id", source),
            ("category_id", category),
            ("coins_received", amount),
            .. Levels,
            ("coins_balance", Progress.GetCurrencyWithPending(SoftCurrencyType.Coins)),
            ("gameversion", GameVersion),
        ]
    );

/// <summary>The player has bought something for money. The event's ID is the store's transaction ID, so that each purchase counts once.</summary>
/// <param name="price">In dollars.</param>
/// <param name="wasDepositor">Whether the player had made a larger purchase before. See <see cref="IAPHistory.IsDepositor"/>.</param>
/// <param name="visit">The player's visit to the shop. Has the default values if the shop is closed.</param>
public sealed class BuyIAP(string product, float price, bool wasDepositor, ShopVisit visit)
    : AnalyticsEvent(
        "BuyIAP",
        [
            ("purchase_name", product),
            ("timelocal", LocalTime),
            ("price", TwoDecimals(price)),
            .. Levels,
            ("source_type_id", visit.Scene),
            ("source_id", $"{visit.Button}_{Windows}"),
            .. Named("pre_curr", Currencies),
            .. Named("post_curr", Each(Progress.GetCurrencyWithPending)),
            ("new_depositor", !wasDepositor),
            .. InShop(visit),
            ("gameversion", GameVersion),
        ]
    );

/// <summary>A purchase for money has failed, or the player has cancelled it.</summary>
/// <inheritdoc cref="BuyIAP"/>
public sealed class BuyIAPFail(string product, float price, string reason, ShopVisit visit)
    : AnalyticsEvent(
        "BuyIAP_Fail",
        [
            ("purchase_name", product),
            ("price", price),
            ("level_id", Level),
            ("source_type_id", visit.Scene),
            ("source_id", visit.Button),
            .. Named("pre_curr", Currencies),
            ("reason", reason),
            .. InShop(visit),
            ("gameversion", GameVersion),
        ]
    );

// Other players.

/// <summary>A step of signing in to the social network: 0 at the beginning, 9 at the end.</summary>
/// <param name="success">Whether the player is signed in by now. Some give up.</param>
/// <param name="refer">The windows that were open when the player began to sign in, topmost first.</param>
public sealed class ConnectToFacebook(int phase, bool success, string refer)
    : AnalyticsEvent("Connect_to_Facebook", [.. Levels, ("usertag", UserTag), ("phase", phase), ("success", success), ("refer", refer)]);

public sealed class DisconnectFacebook() : AnalyticsEvent("fb_disconnect", [("usertag", UserTag)]);

/// <summary>The player likes the game and goes on to rate it.</summary>
/// <param name="source">"settings", or "episode_rewards" with the player's level if the game has asked by itself.</param>
public sealed class RateApp(string source) : AnalyticsEvent("rate_app", [("screen_source", source), ("trig_by", "user"), ("level_id", Level)]);

/// <summary>The player has copied an invitation for their friends.</summary>
public sealed class Invite()
    : AnalyticsEvent("invite", [.. Named("currency", Currencies), ("level_id", Level), ("lives_balance", Lives), ("is_depositor", IsDepositor)]);

/// <summary>The player has saved a photograph ("sysShare") or copied an invitation ("fb"), to show it to others.</summary>
/// <param name="source">The kind of photograph, or the player's code in the invitation.</param>
/// <param name="trigger">The player's level, or "userTag" for an invitation.</param>
public sealed class Share(string type, string source, string trigger)
    : AnalyticsEvent("share", [("share_type", type), ("screen_source", source), ("trig_by", trigger)]);

/// <summary>The player asks friends, or their whole clan, for a life.</summary>
/// <inheritdoc cref="SendLives"/>
public sealed class AskLives(int selected, int friends) : AnalyticsEvent("ask_lives", [.. LivesForFriends(selected, friends), ("lives_balance", Lives)]);

/// <summary>The player sends a life to friends, or to a member of their clan.</summary>
/// <param name="selected">How many players were chosen.</param>
/// <param name="friends">How many friends the player has. In the clan: how many other members.</param>
public sealed class SendLives(int selected, int friends) : AnalyticsEvent("send_lives", LivesForFriends(selected, friends));
