namespace Hopreel.Game.Social.Players;

/// <summary>Another player's tag and name, with their picture or the face that they have chosen, if any.</summary>
public sealed class KnownPlayer
{
    public string usertag = "",
        fbname = "",
        fbpic = "",
        avatar = "";

    /// <summary>Whether the local player has this player as a friend.</summary>
    public bool friend;

    public FriendInfoS Info =>
        new()
        {
            usertag = usertag,
            nick = fbname,
            fbavatarurl = fbpic,
            avatar = avatar,
        };
}
