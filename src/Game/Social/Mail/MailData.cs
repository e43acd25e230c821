namespace Hopreel.Game.Social.Mail;

/// <summary>The letters that wait for the player, by name, oldest first.</summary>
public sealed class MailData : BaseData
{
    public List<string> mails = [];
}
