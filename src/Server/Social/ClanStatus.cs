namespace Hopreel.Server.Social;

/// <summary>Whom a clan takes, by the numbers that the game sends. An open one with all its members is full.</summary>
enum ClanStatus { Open, InviteOnly, Closed, Full }
