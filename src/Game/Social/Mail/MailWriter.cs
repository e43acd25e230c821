using System.Text.Json.Serialization;

namespace Hopreel.Game.Social.Mail;

/// <summary>Somebody at the fair who writes letters, with the look of their handwriting.</summary>
public sealed class MailWriter
{
    /// <summary>Colour of the ink, as #rrggbb.</summary>
    public string ink = "#4a1d12";

    /// <summary>How far the letters lean, from −1 to 1.</summary>
    public float slant;

    [JsonConverter(typeof(JsonStringEnumConverter))]
    public FontWeight weight = FontWeight.Bold;
}

/// <summary>All writers, by the names of their pictures in content/art/mail. Read from content/settings/MailWriters.json.</summary>
public sealed class MailWriters : Dictionary<string, MailWriter>;
