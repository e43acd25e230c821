namespace Hopreel.Server.Social;

/// <summary>All kinds of lists, with the numbers of the protocol. For weekly rankings and unknown kinds, the server returns the ranking of all time.</summary>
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
