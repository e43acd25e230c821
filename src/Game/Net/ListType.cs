namespace Hopreel.Game.Net;

/// <summary>The game server's lists, by their numbers.</summary>
public enum ListType
{
    PersonalRankMonthGlobal, PersonalRankMonthCountry, ClanRankMonthGlobal, ClanRankMonthCountry, Friends, Following, Fans, PersonalRankWeekGlobal,
    ClanRankWeekGlobal, ClanMember, ClanTournament, ClanTournamentMember, StarTournamentPlayer, ClanRecommended, ClanSearching, PlayerSearching,
    PersonalRankMonthAround,
}
