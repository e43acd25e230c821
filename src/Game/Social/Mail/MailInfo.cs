using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Mail;

/// <summary>A letter from somebody at the fair (the map): a row of content/settings/Mails.json, or a letter from the game server.</summary>
public sealed class MailInfo
{
    /// <summary>Who has written the letter: the key of a row in content/settings/MailWriters.json.</summary>
    public string writer = "bear";

    /// <summary>The kind of event that brings the letter: "day", "level", "fair" or "build".</summary>
    public string moment = "";

    /// <summary>The number of the event that brings the letter, such as the level that the player reaches. 0 if every event of that kind brings it.</summary>
    public int at;

    /// <summary>Gifts that come with the letter.</summary>
    public List<Gift> gifts = [];

    /// <summary>Identifies the letter, and is part of the key of its text.</summary>
    public string Key { get; internal set; } = "";

    public string TextKey => $"Mails.{Key}.LetterText";

    public MailWriter Writer => ResourceManager.GetNewestSettings<MailWriters>().GetValueOrDefault(writer) ?? new();
}
