using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Clans from the game server, in the order in which to show them.</summary>
public sealed class ClanList
{
    public List<ClanInfoS> arrclaninfo = [];
}
