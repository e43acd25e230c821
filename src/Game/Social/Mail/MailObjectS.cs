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

    /// <summary>
    /// Who has sent the message: "friendlist" for a friend or a player who wants to become one, "tavclan" for a clan member, "admin" for somebody at the fair
    /// (the map).
    /// </summary>
    public string socialref = "";

    /// <summary>Name of the player who has sent the message. Empty for letters from the fair, where 'from' names the writer.</summary>
    public string nick = "";

    /// <summary>Address of the sender's picture. Empty if the sender has none or is not a player.</summary>
    public string fbavatarurl = "";

    /// <summary>The face that the sender has chosen. Empty if they have chosen none or are not a player.</summary>
    public string avatar = "";
}
