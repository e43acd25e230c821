namespace Hopreel.Game.Social.Mail;

/// <summary>A letter, with what came with it.</summary>
public sealed class MailObjectS
{
    public int id;
    public string from = "", to = "", subject = "", body = "";
    public List<MailAttachments> attachments = [];
    public int msgtype, isaccepted;
    public string timecreate = "";

    /// <summary>Who wrote: "friendlist" a friend, "tavclan" a clan member, "admin" the fair.</summary>
    public string socialref = "";

    /// <summary>What its writer is called, and his picture, if he is a player. A letter of the fair names one of its people as who it is from.</summary>
    public string nick = "", fbavatarurl = "", avatar = "";
}
