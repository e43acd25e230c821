namespace Hopreel.Game.Social.Mail;

/// <summary>A life that the player has sent, or has asked for: the other player's tag, and the time in seconds since 1970.</summary>
public sealed class LifeSent
{
    public string to = "",
        unixtime = "";

    /// <summary>0 if the player has asked for a life, 1 if they have sent one to a friend, 3 for one given in the clan chat.</summary>
    public int msgtype;
}
