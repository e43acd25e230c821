namespace Hopreel.Server.Social;

/// <summary>All lists, as the game counts them. Whatever the server does not tell apart is "the best of all".</summary>
enum ListType
{
    PersonalRankMonthGlobal, PersonalRankMonthCountry, ClanRankMonthGlobal, ClanRankMonthCountry, Friends, Following, Fans, PersonalRankWeekGlobal,
    ClanRankWeekGlobal, ClanMember, ClanTournament, ClanTournamentMember, StarTournamentPlayer, ClanRecommended, ClanSearching, PlayerSearching,
    PersonalRankMonthAround,
}
