namespace Hopreel.Game.Social.Mail;

/// <summary>To whom the player has sent a life, and when, in seconds.</summary>
public sealed class LifeSent
{
    public string to = "", unixtime = "";
}
