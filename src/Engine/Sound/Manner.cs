using System.Text.Json.Serialization;

namespace Hopreel.Engine.Sound;

/// <summary>How a sound wants to be played, as its file says.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Manner>))]
public enum Manner
{
    /// <summary>As it is written: it has a tune that must stay in tune.</summary>
    Steady,

    /// <summary>A shade higher or lower each time, as no two knocks are alike.</summary>
    Varied,

    /// <summary>Higher each time that it follows itself closely, by the steps of a scale.</summary>
    Climbing,

    /// <summary>One at a time, with the music behind it: a fanfare.</summary>
    Solo,
}
