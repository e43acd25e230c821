namespace Hopreel.Game.Social.Mail;

/// <summary>The part of the save with the letters from the fair's people.</summary>
public sealed class MailData : BaseData
{
    /// <summary>Keys of the letters that wait for the player, oldest first.</summary>
    public List<string> mails = [];

    /// <summary>The last day on which the player has come to the fair, and the number of such days.</summary>
    public int day,
        visits;
}
