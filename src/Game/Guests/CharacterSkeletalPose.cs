using System.Text.Json.Serialization;

namespace Hopreel.Game.Guests;

/// <summary>What a guest shows that he feels.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<CharacterSkeletalPose>))]
public enum CharacterSkeletalPose { idle, greeting, crying, curious, dancing, fear = 6 }
