namespace Hopreel.Server.Social;

/// <summary>Who can join a clan, with the numbers of the protocol. An open clan is reported as full if it cannot have more members.</summary>
enum ClanStatus
{
    Open,
    InviteOnly,
    Closed,
    Full,
}
