namespace Hopreel.Game.Social.Mail;

/// <summary>All letters that somebody at the fair may write, by their keys: content/settings/Mails.json.</summary>
public sealed class Mails : Dictionary<string, MailInfo>
{
    public static Mails All => ResourceManager.GetNewestSettings<Mails>();

    /// <summary>Null for one that is not known, or has no words.</summary>
    public static MailInfo? GetMail(string key)
    {
        if (!All.TryGetValue(key, out var letter)) return null;
        letter.Key = key;
        return Language.Has(letter.TextKey) ? letter : null;
    }
}
