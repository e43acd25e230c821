using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Seasonal.Pass;

// How a season ends and the next one begins:
//
//     Method              What happens
//     CheckSeasonEnd      notices that the month is over
//     EndSeason           adds the gifts that the player has reached but not taken to the save, as pending rewards, and begins the next season
//     Announce            waits until the player looks at the map
//     ShowNews            opens UIBattlePassEventPopup: the old season has ended
//     MarkEndAsShown      the player closes the window, which then opens a gift box with the gifts, and calls Announce again
//     ShowNews            opens the same window on a later visit to the map: a new season has begun
//     MarkSeasonAsShown   the player closes the window, and gets the season's welcome tokens
//
// If there are no gifts, the window announces only the new season. If the player opens the pass earlier, they get the welcome tokens there without an
// announcement, and ShowEndedSeason brings the gifts.

/// <summary>The change of seasons, and the golden ticket, which is valid for one season.</summary>
public sealed partial class VintoPassController
{
    /// <summary>Seconds without any other news on the map before news of the pass is shown.</summary>
    const float QuietSeconds = .8f;

    /// <summary>Name of the window that reports the end of a season and hands over its last gifts.</summary>
    const string SeasonEndWindow = "BattlePassEventPopup";

    /// <summary>Whether the season has ended while the player was in the game.</summary>
    bool hasEndedDuringPlay;

    public event Action? SeasonBegan;

    /// <summary>
    /// Whether the player has this season's golden ticket. The ticket is valid until the end of its month, even if the game has begun a later season too
    /// early because the computer's clock was ahead.
    /// </summary>
    public bool IsPayedThisMonth =>
        Data.PayedVintoPassEndingTime > 0
        && Data.PayedVintoPassEndingTime >= Math.Min(Data.CurrentVintoPassEndingTime, DateTimeUtils.GetNextMonthStartingTime());

    public int SecondsLeft => Data.CurrentVintoPassEndingTime - GameServerTimer.GetServerTime();

    /// <summary>Whether the player has not been told about the season yet.</summary>
    public bool IsNew => IsOpen && !Data.IsStartShown;

    /// <summary>Golden tickets that the player owns, but has not unpacked yet.</summary>
    static List<PendingReward> PendingTickets => StorageController.Progress.PendingRewards.FindAll(static reward => reward.Goods == Goods.SeasonPass);

    /// <summary>
    /// The ended season whose remaining gifts the player has not got yet. Read from the save, so it is still known after a restart. Null if there is none,
    /// or if the season left no gifts: then the player is not told about its end.
    /// </summary>
    static EndedSeason? UnshownEndedSeason =>
        StorageController.Progress.PendingRewards.FindAll(static reward => reward.KeptFor == SeasonEndWindow) is { Count: > 0 } gifts
            ? new(PassSeason.GetSeasonAt(Data.FarewellTo - 1), Data.FarewellSteps, gifts)
            : null;

    /// <summary>Records that the player has been told about the season, and gives them the season's welcome tokens.</summary>
    public void MarkSeasonAsShown()
    {
        if (!IsNew)
            return;
        Data.IsStartShown = true;
        Data.collected += Settings.welcome;
        StorageController.Instance.SaveAll();
        RaiseChanged();
    }

    /// <summary>
    /// Tells the player the news of the pass when they next look at the map: first how the old season has ended, then, on a later visit to the map,
    /// that a new one has begun.
    /// </summary>
    public void Announce() => InvokeHelper.Invoke(ShowNews, WaitToShowNews());

    /// <summary>
    /// Tells the player that the last season has ended and gives them its remaining gifts. Does nothing if there are none, or if the player has got them.
    /// Called when the player opens the pass, because they may be looking for these gifts.
    /// </summary>
    public static void ShowEndedSeason()
    {
        if (UnshownEndedSeason is { } ended)
            UIMainController.Window<UIBattlePassEventPopup>().Open(ended);
    }

    /// <summary>
    /// Records that the player has been told about the end of the season. Give them the season's gifts in the same frame, so that both are saved
    /// together.
    /// </summary>
    public static void MarkEndAsShown(EndedSeason ended)
    {
        foreach (var gift in ended.Gifts)
            gift.KeptFor = "";
        StorageController.Instance.SaveAll();
    }

    static IEnumerator<Wait> WaitToShowNews()
    {
        yield return Wait.Until(() => GameServerTimer.CanStartNewDay);
        // Reports the end of a season as soon as the map is quiet if the season ended while the player was in the game. All other news may have to wait
        // until the player has played, because another window may already have greeted them on the map.
        bool hasJustEnded = Instance.hasEndedDuringPlay && UnshownEndedSeason != null;
        yield return Wait.For(
            Instance.Run(hasJustEnded ? UIGameWindow.WaitUntilMayOpenWindow(QuietSeconds) : UIGameWindow.WaitUntilMayInterrupt(QuietSeconds))
        );
    }

    void ShowNews()
    {
        var ended = UnshownEndedSeason;
        if (ended == null && !IsNew)
            return;
        if (!UIGameWindow.IsMapVisible)
        {
            // Tries again later, because another window has opened first. That may even be the window of this news, with an older message that the
            // player is still reading.
            Announce();
            return;
        }
        UIMainController.Window<UIBattlePassEventPopup>().Open(ended);
    }

    void CheckSeasonEnd()
    {
        // If the computer's clock was ahead, a later season may have begun too early. When the clock is right again, this continues the season of the
        // golden ticket. That season then ends while the ticket is valid, so the player gets its golden gifts.
        if (IsPayedThisMonth)
            Data.CurrentVintoPassEndingTime = Math.Min(Data.CurrentVintoPassEndingTime, Data.PayedVintoPassEndingTime);
        int end = Data.CurrentVintoPassEndingTime;
        if (HasNoSteps || !DateTimeUtils.TryStartNewMonth(ref end))
            return;
        // The player got these tickets before the season ended, so they count for the old season.
        foreach (var ticket in PendingTickets)
            ticket.GiveAll();
        StorageController.Instance.SaveAutomaticChange(() => EndSeason(end));
        SeenProgress = default;
        hasEndedDuringPlay = UIGameWindow.Instance.Exists();
        UIGameWindow.Instance?.UpdateHeartsCount();
        // Raised first, because windows that show the old season must close without changing.
        SeasonBegan.Raise();
        RaiseChanged();
        Announce();
    }

    // Adds up gifts of the same kind.
    static IEnumerable<Gift> Sum(IEnumerable<Gift> gifts) =>
        gifts.GroupBy(static gift => gift.Goods).Select(static kind => new Gift(kind.Key, kind.Sum(static gift => gift.Count)));

    // Ends the season, and adds all gifts that the player has reached but not taken to the save. Tokens collected until now still count for the old
    // season.
    void EndSeason(int end)
    {
        Advance();
        List<Gift> gifts = [.. tracks.SelectMany(track => StepsToClaim(track).SelectMany(step => Settings.steps[step][track].Draw()))];
        if (IsPayedThisMonth && Progress.CoinsInBank > 0)
            gifts.Add(new(Goods.Coins, Progress.CoinsInBank));
        if (gifts.Count > 0)
            foreach (var reward in new GiftPack { gifts = [.. Sum(gifts)] }.RecordAsPending("SeasonEnd"))
                reward.KeptFor = SeasonEndWindow;
        (Data.FarewellTo, Data.FarewellSteps) = (Data.CurrentVintoPassEndingTime, Progress.CompletedSteps);
        (Data.StepsMissed, Data.CoinsMissed) = IsPayedThisMonth ? default : (Progress.CompletedSteps, Progress.CoinsInBank);
        Data.freeclaim.Clear();
        Data.payclaim.Clear();
        (Data.PassToday, Data.CoinsCollected, Data.IsStartShown) = (default, 0, false);
        (Data.CurrentVintoPassEndingTime, Data.PayedVintoPassEndingTime) = (end, Math.Min(Data.PayedVintoPassEndingTime, end));
    }

    // Handles a golden ticket that was paid for just before a season ended, but arrives after its end. The player gets the golden gifts of the old
    // season instead of the ticket. If there are no such gifts, the ticket is valid for the current season.
    void ExchangeLateTicket(IAPProduct product, GiftPack pack)
    {
        CheckSeasonEnd();
        bool isLate = product.SoldAt > 0 && product.SoldAt < DateTimeUtils.GetCurrentMonthStartingTime();
        if (!isLate || Data.StepsMissed <= 0 || pack.gifts.RemoveAll(static gift => gift.Goods == Goods.SeasonPass) == 0)
            return;
        pack.gifts.AddRange(Settings.steps.Take(Data.StepsMissed).SelectMany(static step => step.paid.Draw()));
        if (Data.CoinsMissed > 0)
            pack.gifts.Add(new(Goods.Coins, Data.CoinsMissed));
        pack.gifts = [.. Sum(pack.gifts)];
        (Data.StepsMissed, Data.CoinsMissed) = (0, 0);
    }

    // Assigns the ticket to the season in the save, even if that season is over, because the player may have got the ticket before its end. Before the first
    // season, assigns it to that one.
    void TakeTicket(int count)
    {
        int end = Data.CurrentVintoPassEndingTime > 0 ? Data.CurrentVintoPassEndingTime : DateTimeUtils.GetNextMonthStartingTime();
        Data.PayedVintoPassEndingTime = count < 0 ? 0 : end;
        UIGameWindow.Instance?.UpdateHeartsCount();
        RaiseChanged();
    }
}
