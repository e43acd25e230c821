namespace Hopreel.Game.Social.Mail;

/// <summary>All letters that people at the fair (the map) may write, by their keys. Read from content/settings/Mails.json.</summary>
public sealed class Mails : Dictionary<string, MailInfo>
{
    public static Mails All => ResourceManager.GetNewestSettings<Mails>();

    /// <summary>Returns null if the letter is unknown or has no text.</summary>
    public static MailInfo? GetMail(string key)
    {
        if (!All.TryGetValue(key, out var letter))
            return null;
        letter.Key = key;
        return Language.Has(letter.TextKey) ? letter : null;
    }
}
