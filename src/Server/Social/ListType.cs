namespace Hopreel.Server.Social;

/// <summary>All kinds of lists, with the numbers of the protocol. For a kind that the server does not know, it returns the ranking of all time.</summary>
enum ListType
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
