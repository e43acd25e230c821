namespace Hopreel.Game.Social.Mail;

/// <summary>A gift that came with a letter.</summary>
public sealed class MailAttachments
{
    public string type = "",
        amount = "";
}
