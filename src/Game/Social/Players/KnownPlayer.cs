namespace Hopreel.Game.Social.Players;

/// <summary>Somebody's tag and name, and his picture or face, if he has chosen one.</summary>
public sealed class KnownPlayer
{
    public string usertag = "", fbname = "", fbpic = "", avatar = "";

    /// <summary>He is among the player's friends.</summary>
    public bool friend;

    public FriendInfoS Info => new() { usertag = usertag, nick = fbname, fbavatarurl = fbpic, avatar = avatar };
}
