namespace Hopreel.Game.Social.Mail;

/// <summary>The part of the save with the letters from people at the fair (the map).</summary>
public sealed class MailData : BaseData
{
    /// <summary>Keys of the letters that wait for the player, oldest first.</summary>
    public List<string> mails = [];

    /// <summary>The player's local date of their last visit to the fair, as the Unix time of 00:00 UTC on that date.</summary>
    public int day;

    /// <summary>Number of days on which the player has visited the fair.</summary>
    public int visits;
}
