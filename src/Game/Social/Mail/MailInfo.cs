using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Mail;

/// <summary>A letter from somebody at the fair: a row of content/settings/Mails.json, or one from the game server.</summary>
public sealed class MailInfo
{
    /// <summary>A row of content/settings/MailWriters.json.</summary>
    public string writer = "bear";

    /// <summary>What brings the letter, "day", "level", "fair" or "build", and the number at which it comes, such as the level; 0 for any number.</summary>
    public string moment = "";

    /// <inheritdoc cref="moment"/>
    public int at;

    /// <summary>Gifts that come with the letter.</summary>
    public List<Gift> gifts = [];

    /// <summary>Identifies the letter and its text.</summary>
    public string Key { get; internal set; } = "";

    public string TextKey => $"Mails.{Key}.LetterText";

    public MailWriter Writer => ResourceManager.GetNewestSettings<MailWriters>().GetValueOrDefault(writer) ?? new();
}
