using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// Manages the two tournaments, which take turns. The map shows one of them, and first the one whose result the player has not taken yet.
/// </summary>
public sealed class TournamentsController : SceneSingleton<TournamentsController>
{
    /// <summary>Seconds without any other news on the map before a victory is shown.</summary>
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

    /// <summary>The tournament that the map shows. Null if there is none.</summary>
    public Tournament? Shown => all.FirstOrDefault(static one => one.HasResult) ?? all.FirstOrDefault(static one => one.IsRunning);

    /// <summary>Whether the player's clan has enough members to take part.</summary>
    public static bool IsClanMeetEnrollRequirement => OwnProfile.Instance!.Clan is { } clan && clan.member >= MembersNeeded;

    public static int MembersNeeded => ResourceManager.GetGameSettings().ClanTourAttendMemberLeast;

    /// <summary>The gift for the first stars that a player collects in a round.</summary>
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
        // A server that has lost its latest records may no longer know that the player takes part.
        GameServer.Instance!.LoggedIn += () => Array.ForEach(all, static one => one.AskAgain());
        OwnProfile.Instance!.Changed += () =>
        {
            if (clan != (clan = OwnProfile.Instance.Profile.clantag)) Clan.AskAgain();
        };
    }

    // Opens the standings by itself after a victory. Other results wait at the tournament's icon, because only one window may open by itself in each
    // visit to the map. Without the server, the standings would be empty.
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
