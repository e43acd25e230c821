using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>Manages the two tournaments. The game server decides when each of them runs. On this project's server, they take turns.</summary>
public sealed class TournamentsController : SceneSingleton<TournamentsController>
{
    /// <summary>Seconds without any other news on the map before a victory is shown.</summary>
    const float QuietSeconds = .5f;

    readonly Tournament[] tournaments;
    string clanTag = "";

    public TournamentsController() => tournaments = [Star, Clan];

    public Tournament Star { get; } =
        new(
            RemoteTriggerType.EnrollStarTour,
            Symbols.Star,
            () => Data.star,
            () => ref StorageController.Progress.StarEventTour,
            settings => settings.StarTourAttendLevelLeast
        )
        {
            StandingsWindow = UIMainController.Window<UIEventStarTournament>,
            IntroductionWindow = UIMainController.Window<UIEventPreWarmPopup>,
            WelcomeGift = static () => WelcomeGift,
            PrizeOf = static place => TournamentPrizes.GetPrize(Prizes.players, place),
        };

    public Tournament Clan { get; } =
        new(
            RemoteTriggerType.EnrollClanTour,
            Symbols.Defense,
            () => Data.clan,
            () => ref StorageController.Progress.ClanEventTour,
            settings => settings.ClanTourAttendLevelLeast
        )
        {
            StandingsWindow = UIMainController.Window<UIEventClanTournament>,
            IntroductionWindow = UIMainController.Window<UIEventClanPreWarmPopup>,
            PrizeOf = static place => TournamentPrizes.GetPrize(Prizes.clans, place),
        };

    /// <summary>Whether the player's clan has enough members to take part.</summary>
    public static bool IsClanMeetEnrollRequirement => OwnProfile.Instance.Clan is { } clan && clan.member >= MinClanMembers;

    public static int MinClanMembers => ResourceManager.GetGameSettings().ClanTourAttendMemberLeast;

    /// <summary>The gift for the first stars that a player collects in a round.</summary>
    public static GiftPack WelcomeGift => GiftPack.Of("StarTourPreWarmReward");

    static TournamentPrizes Prizes => TournamentPrizes.Current;

    static TournamentData Data => StorageController.Part<TournamentData>();

    protected override void Init()
    {
        foreach (var tournament in tournaments)
            MachineStatistics.Instance.SymbolCounters.Add(tournament.Counter);
    }

    protected override void OnStart()
    {
        foreach (var tournament in tournaments)
            Run(tournament.KeepStateFresh());
        Run(ShowVictories());
        Run(FollowClan());
        // Asks for the states again after each login, because a server that has lost its latest data may no longer know that the player takes part, and after a
        // switch to another save, because that save may contain older states.
        GameServer.Instance.LoggedIn += RefreshStates;
        GameController.Instance.OnSoftReset += RefreshStates;
        OwnProfile.Instance.Changed += () =>
        {
            if (OwnProfile.Instance.Profile.clantag == clanTag)
                return;
            clanTag = OwnProfile.Instance.Profile.clantag;
            Clan.RefreshState();
        };

        void RefreshStates() => Array.ForEach(tournaments, static one => one.RefreshState());
    }

    // Another member may enter the clan at any time, and the player's shields count only once the game knows that.
    IEnumerator<Wait> FollowClan()
    {
        while (true)
        {
            int notificationCount = GameServer.Instance.NotificationCount;
            yield return Wait.Until(() => GameServer.Instance.NotificationCount != notificationCount);
            if ((Clan.IsRunning || Clan.HasResult) && !Clan.IsCollecting && clanTag != "")
                Clan.RefreshState();
        }
    }

    // Opens the standings by itself after a victory. Other results wait at the tournament's icon, because only one window may open by itself in each
    // visit to the map. Waits for the server, because the standings would be empty without it.
    IEnumerator<Wait> ShowVictories()
    {
        while (true)
        {
            yield return Wait.Until(() => GameServer.Instance.IsOnline && tournaments.Any(static one => one.HasUnseenVictory));
            yield return Wait.For(Run(UIGameWindow.WaitUntilMayInterrupt(QuietSeconds)));
            if (UIGameWindow.MayInterruptNow && GameServer.Instance.IsOnline)
                Array.Find(tournaments, static one => one.HasUnseenVictory)?.OpenWindow();
        }
    }
}
