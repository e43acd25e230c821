namespace Hopreel.Game.Social.Players;

/// <summary>Players from the game server, in the order in which to show them.</summary>
public sealed class FriendList
{
    public List<FriendInfoS> arrfriendinfo = [];

    /// <summary>Rank of the first player in the list, counted from 0.</summary>
    public int first;

    /// <summary>
    /// If above 0, the last player in the list is the local player, who has this rank, counted from 0. The players in between are not in the list.
    /// </summary>
    public int own;

    /// <summary>All players in the list, without their ranks. For lists that are not rankings, such as search results.</summary>
    public List<Ranked<FriendInfoS>> Unranked => arrfriendinfo.ConvertAll(static player => new Ranked<FriendInfoS>(-1, player));

    public List<Ranked<FriendInfoS>> Ranking =>
        [.. arrfriendinfo.Select((player, i) => new Ranked<FriendInfoS>(own > 0 && i == arrfriendinfo.Count - 1 ? own : first + i, player))];
}
