namespace Hopreel.Game.Social.Players;

/// <summary>In the order of their ranks.</summary>
public sealed class FriendList
{
    public List<FriendInfoS> arrfriendinfo = [];

    /// <summary>The place of the first of them, counted from 0.</summary>
    public int first;
}
