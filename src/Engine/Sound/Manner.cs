using System.Text.Json.Serialization;

namespace Hopreel.Engine.Sound;

/// <summary>How a sound is to be played. Set in the sound's file.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Manner>))]
public enum Manner
{
    /// <summary>Always at the same pitch, for sounds with a melody.</summary>
    Steady,

    /// <summary>Slightly higher or lower each time, for knocks, clicks and noises, which never sound exactly the same.</summary>
    Varied,

    /// <summary>One step of a scale higher each time that the sound is repeated quickly.</summary>
    Climbing,

    /// <summary>A fanfare: only one plays at a time, and the music is turned down meanwhile.</summary>
    Solo,
}
