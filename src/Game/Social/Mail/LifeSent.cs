namespace Hopreel.Game.Social.Mail;

/// <summary>To whom the player has sent a life, or whom he has asked for one, and when, in seconds.</summary>
public sealed class LifeSent
{
    public string to = "", unixtime = "";

    /// <summary>0 for a request.</summary>
    public int msgtype;
}
