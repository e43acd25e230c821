using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Mail;

/// <summary>A letter from somebody at the fair: a row of content/settings/Mails.json, or one that the game server brings.</summary>
public sealed class MailInfo
{
    /// <summary>A row of content/settings/MailWriters.json.</summary>
    public string writer = "bear";

    /// <summary>What brings it, "day", "level", "fair" or "build", and the number that this must reach; 0 for any.</summary>
    public string moment = "";

    /// <inheritdoc cref="moment"/>
    public int at;

    /// <summary>What comes with it.</summary>
    public List<Gift> gifts = [];

    /// <summary>By which it is known, and its words are found.</summary>
    public string Key { get; internal set; } = "";

    public string TextKey => $"Mails.{Key}.LetterText";

    public MailWriter Writer => ResourceManager.GetNewestSettings<MailWriters>().GetValueOrDefault(writer) ?? new();
}
