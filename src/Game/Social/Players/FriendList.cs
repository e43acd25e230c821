namespace Hopreel.Game.Social.Players;

/// <summary>In the order of their ranks.</summary>
public sealed class FriendList
{
    public List<FriendInfoS> arrfriendinfo = [];

    /// <summary>The place of the first of them, counted from 0.</summary>
    public int first;

    /// <summary>Above 0, the last of them is the player himself, who stands at this place, behind others that are not told.</summary>
    public int own;

    /// <summary>Without places, as it is no ranking.</summary>
    public List<Ranked<FriendInfoS>> Found => arrfriendinfo.ConvertAll(static player => new Ranked<FriendInfoS>(-1, player));

    public List<Ranked<FriendInfoS>> Ranking =>
        [.. arrfriendinfo.Select((player, i) => new Ranked<FriendInfoS>(own > 0 && i == arrfriendinfo.Count - 1 ? own : first + i, player))];
}
