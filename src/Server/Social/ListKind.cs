namespace Hopreel.Server.Social;

/// <summary>The lists that differ from "the best of all", by the numbers that the game sends.</summary>
enum ListKind
{
    PlayersOfMonth = 0,
    PlayersOfMonthInCountry = 1,
    ClansOfMonth = 2,
    ClansOfMonthInCountry = 3,
    Friends = 4,
    Following = 5,
    Fans = 6,
    ClanMembers = 9,
    ClanTournament = 10,
    ClanTournamentMembers = 11,
    StarTournament = 12,
    RecommendedClans = 13,
    ClansFound = 14,
    PlayersFound = 15,
    PlayersAround = 16,
}
