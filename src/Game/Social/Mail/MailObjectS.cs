namespace Hopreel.Game.Social.Mail;

/// <summary>A message in the inbox, as the game server sends it, with its gifts.</summary>
public sealed class MailObjectS
{
    public int id;
    public string from = "",
        to = "",
        subject = "",
        body = "";
    public List<MailAttachments> attachments = [];
    public int msgtype,
        isaccepted;
    public string timecreate = "";

    /// <summary>Who has sent it: "friendlist" for a friend, "tavclan" for a clan member, "admin" for the fair.</summary>
    public string socialref = "";

    /// <summary>Name and picture of the sender, if it is a player. For a letter of the fair, 'from' names the person at the fair who writes.</summary>
    public string nick = "",
        fbavatarurl = "",
        avatar = "";
}
