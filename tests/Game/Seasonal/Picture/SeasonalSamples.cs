/*
 * Prepares the game so that seasonal windows have something to show, and opens them by name.
 * Entries that need the server run as coroutines, which join a clan and wait for the answer before
 * opening. The others change the saved data or start an event first. In each case the state has to
 * be ready before the window opens.
 */
using Hopreel.Common.Core.Foundation;
using Hopreel.Common.Core.Save;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game.Net;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Seasonal.TimedEvents;
using Hopreel.Game.Seasonal.Tournaments;
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Social.Clans;

namespace Hopreel.Picture;

sealed class SeasonalSamples : Samples
{
    protected override Dictionary<string, Action<UIBaseWindow>> Openings =>
        new()
        {
            ["EventPreWarmPopup"] = window => InvokeHelper.Invoke(OpenOnceServerTold(window)),
            ["EventClanPreWarmPopup"] = window => InvokeHelper.Invoke(OpenOnceServerTold(window)),
            ["EventStarTournamentPopup"] = window => InvokeHelper.Invoke(OpenForParticipant(TournamentsController.Instance.Star, window)),
            ["EventClanTournamentPopup"] = window => InvokeHelper.Invoke(OpenForParticipant(TournamentsController.Instance.Clan, window)),
            ["BattlePassOfferPopup"] = _ => ShowOffer("50"),
            ["BattlePassEventPopup"] = window => ((UIBattlePassEventPopup)window).Open(ended: null),
            ["VintoPassPopup"] = window =>
            {
                // Advance comes after the points, so that it can work with the 330. The claims
                // below skip step 3, which leaves a gap between claimed steps.
                StorageController.Part<VintoPassData>().collected = 330;
                VintoPassController.Instance.Advance();
                foreach (int step in new[] { 0, 1, 2, 4 })
                    VintoPassController.Instance.Claim(PassTrack.Free, step);
                window.OpenWindow();
            },
            ["EndlessTreasurePopup"] = window =>
            {
                AddShippedOffers();
                // Three treasures have been taken, and the next one has to be bought.
                StorageController.Part<EndlessTreasureData>().TreasureToday.currentRewardIndex = 3;
                window.OpenWindow();
            },
            ["SpecialEventPopup"] = _ =>
            {
                // The popup is opened for the returned item, half a second after its dates have
                // changed, so the window passed in is not used.
                var item = StartEvent();
                App.After(.5f, () => UISpecialEventPopup.Open(item));
            },
        };

    protected override void OnBusyDay() => StartEvent();

    // Makes the chosen event run now, also for new players.
    static SpecialEventItem StartEvent()
    {
        // Find returns the object in the current settings, so the changes below reach the game. An
        // unknown id gives null and fails on the assignment.
        var item = SpecialEventSettings.Current.items.Find(item => item.id == Event)!;
        // Counting from midnight of the server's day means the event has begun at whatever hour
        // this runs.
        var today = DateTimeUtils.UnixTimeToDateTime(GameServerTimer.GetServerTime()).Date;
        (item.start, item.end, item.yearly, item.aboveLevel) = (today, today.AddDays(7), false, 0);
        return item;
    }

    // Gives the game server time to tell which tournament runs. Only players with a clan see the introduction of the clans' tournament.
    static IEnumerator<Wait> OpenOnceServerTold(UIBaseWindow window)
    {
        Reach(24);
        yield return Wait.For(GameServer.Instance.PostJoinOrLeftClan("CLOVER", join: true));
        yield return Wait.Seconds(1);
        window.OpenWindow();
    }

    // Opens the window for a player who has taken part for a while.
    static IEnumerator<Wait> OpenForParticipant(Tournament tournament, UIBaseWindow window)
    {
        Reach(24);
        yield return Wait.For(GameServer.Instance.PostJoinOrLeftClan(Clan != "" ? Clan : "CLOVER", join: true));
        yield return Wait.For(tournament.Enrol());
        // Enrolment has to be finished before the stars are added, and Collect then takes the
        // added ones.
        tournament.Counter.Add(50);
        tournament.Collect();
        yield return Wait.Seconds(4);
        window.OpenWindow();
    }
}
