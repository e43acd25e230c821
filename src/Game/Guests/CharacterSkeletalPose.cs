using System.Text.Json.Serialization;

namespace Hopreel.Game.Guests;

/// <summary>The moods that a guest can show.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<CharacterSkeletalPose>))]
public enum CharacterSkeletalPose
{
    idle,
    greeting,
    crying,
    curious,
    dancing,
    fear = 6,
}
