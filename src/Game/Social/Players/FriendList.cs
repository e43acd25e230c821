namespace Hopreel.Game.Social.Players;

/// <summary>In the order of their ranks.</summary>
public sealed class FriendList
{
    public List<FriendInfoS> arrfriendinfo = [];
}
