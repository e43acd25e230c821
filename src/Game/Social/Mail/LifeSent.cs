namespace Hopreel.Game.Social.Mail;

/// <summary>A life that the player has sent to another player, or has asked them for.</summary>
public sealed class LifeSent
{
    /// <summary>Tag of the other player.</summary>
    public string to = "";

    public string unixtime = "";

    /// <summary>0 if the player has asked for a life, 1 if they have sent one to a friend, 3 for one given in the clan chat.</summary>
    public int msgtype;
}
