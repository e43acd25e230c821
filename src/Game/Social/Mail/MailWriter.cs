using System.Text.Json.Serialization;
using SkiaSharp;

namespace Hopreel.Game.Social.Mail;

/// <summary>Somebody at the fair (the map) who writes letters, with the look of their handwriting.</summary>
public sealed class MailWriter
{
    public SKColor ink = new(0xff4a1d12);

    /// <summary>How far the characters lean to the right, as a share of their height: from −1 to 1, and negative if they lean to the left.</summary>
    public float slant;

    [JsonConverter(typeof(JsonStringEnumConverter))]
    public FontWeight weight = FontWeight.Bold;
}

/// <summary>
/// All people at the fair who write letters. Each key is the name of the writer's picture in content/art/mail. Read from content/settings/MailWriters.json.
/// </summary>
public sealed class MailWriters : Dictionary<string, MailWriter>;
