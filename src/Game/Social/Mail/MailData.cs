namespace Hopreel.Game.Social.Mail;

/// <summary>Letters from the fair's people.</summary>
public sealed class MailData : BaseData
{
    /// <summary>Those that wait for the player, by key, the oldest first.</summary>
    public List<string> mails = [];

    /// <summary>The last day on which he came, and how many there have been.</summary>
    public int day, visits;
}
