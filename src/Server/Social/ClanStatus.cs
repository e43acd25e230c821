namespace Hopreel.Server.Social;

/// <summary>
/// Who can join a clan, with the numbers of the protocol. An open clan without free places is reported as full, and so is any clan that the caller cannot join
/// because of their address.
/// </summary>
enum ClanStatus
{
    Open,
    InviteOnly,
    Closed,
    Full,
}
