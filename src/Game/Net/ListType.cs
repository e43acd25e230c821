namespace Hopreel.Game.Net;

/// <summary>
/// The lists that the game server offers. Requests contain their numbers, so the order must not change.
/// Despite their names, PersonalRankWeekGlobal and ClanRankWeekGlobal are the rankings of all time.
/// </summary>
public enum ListType
{
    PersonalRankMonthGlobal,
    PersonalRankMonthCountry,
    ClanRankMonthGlobal,
    ClanRankMonthCountry,
    Friends,
    Following,
    Fans,
    PersonalRankWeekGlobal,
    ClanRankWeekGlobal,
    ClanMember,
    ClanTournament,
    ClanTournamentMember,
    StarTournamentPlayer,
    ClanRecommended,
    ClanSearching,
    PlayerSearching,
    PersonalRankMonthAround,
}
