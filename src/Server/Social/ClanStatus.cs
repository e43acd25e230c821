namespace Hopreel.Server.Social;

/// <summary>Who can join a clan, with the numbers of the protocol. An open clan that has all its members is full.</summary>
enum ClanStatus
{
    Open,
    InviteOnly,
    Closed,
    Full,
}
