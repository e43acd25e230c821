using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The two tournaments. They take turns, and the map shows one of them: first that whose result waits.</summary>
public sealed class TournamentsController : SceneSingleton<TournamentsController>
{
    /// <summary>Seconds without any other news.</summary>
    const float Calm = .5f;

    readonly Tournament[] all;
    string clan = "";

    public TournamentsController() => all = [Star, Clan];

    public Tournament Star { get; } = new(RemoteTriggerType.EnrollStarTour, Symbols.Star, () => Data.star,
        () => ref StorageController.Progress.StarEventTour, settings => settings.StarTourAttendLevelLeast)
    {
        Standings = UIMainController.Window<UIEventStarTournament>, Introduction = UIMainController.Window<UIEventPreWarmPopup>,
        Welcome = static () => Welcome,
        PrizeOf = static place => TournamentPrizes.Of(Prizes.players, place),
    };

    public Tournament Clan { get; } = new(RemoteTriggerType.EnrollClanTour, Symbols.Defense, () => Data.clan,
        () => ref StorageController.Progress.ClanEventTour, settings => settings.ClanTourAttendLevelLeast)
    {
        Standings = UIMainController.Window<UIEventClanTournament>, Introduction = UIMainController.Window<UIEventClanPreWarmPopup>,
        PrizeOf = static place => TournamentPrizes.Of(Prizes.clans, place),
    };

    /// <summary>The one on the map; null while there is none.</summary>
    public Tournament? Shown => all.FirstOrDefault(static one => one.HasResult) ?? all.FirstOrDefault(static one => one.IsRunning);

    /// <summary>The player's clan is large enough to take part.</summary>
    public static bool IsClanMeetEnrollRequirement => OwnProfile.Instance!.Clan is { } clan && clan.member >= MembersNeeded;

    public static int MembersNeeded => ResourceManager.GetGameSettings().ClanTourAttendMemberLeast;

    /// <summary>What a player's first star in a round brings.</summary>
    public static GiftPack Welcome => GiftPack.Of("StarTourPreWarmReward");

    static TournamentPrizes Prizes => TournamentPrizes.Current;

    static TournamentData Data => StorageController.Part<TournamentData>();

    protected override void Init()
    {
        foreach (var tournament in all) MachineStatistics.Instance!.Counts.Add(tournament.Count);
    }

    protected override void OnStart()
    {
        foreach (var tournament in all) Run(tournament.Follow());
        Run(Celebrate());
        // A server that has lost its last hours may not know any more that he takes part.
        GameServer.Instance!.LoggedIn += () => Array.ForEach(all, static one => one.AskAgain());
        OwnProfile.Instance!.Changed += () =>
        {
            if (clan != (clan = OwnProfile.Instance.Profile.clantag)) Clan.AskAgain();
        };
    }

    // Any other result waits at its icon. A victory is the one window of a visit, and has nothing to show while the server is away.
    IEnumerator<Wait> Celebrate()
    {
        while (true)
        {
            yield return Wait.Until(() => GameServer.Instance!.IsOnline && all.Any(static one => one.IsTriumph));
            yield return Wait.For(Run(UIGameWindow.WaitForTurn(Calm)));
            if (UIGameWindow.MayTellNow && GameServer.Instance!.IsOnline) Array.Find(all, static one => one.IsTriumph)?.Enter();
        }
    }
}
