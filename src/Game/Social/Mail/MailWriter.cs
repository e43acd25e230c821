using System.Text.Json.Serialization;

namespace Hopreel.Game.Social.Mail;

/// <summary>Somebody at the fair who writes letters, and in which hand.</summary>
public sealed class MailWriter
{
    /// <summary>His ink: #rrggbb.</summary>
    public string ink = "#4a1d12";

    /// <summary>How far his letters lean, from −1 to 1.</summary>
    public float slant;

    [JsonConverter(typeof(JsonStringEnumConverter))] public FontWeight weight = FontWeight.Bold;
}

/// <summary>All of them, by the names of their pictures in content/art/mail: content/settings/MailWriters.json.</summary>
public sealed class MailWriters : Dictionary<string, MailWriter>;
