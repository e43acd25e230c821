using System.Text.Json.Serialization;

namespace Hopreel.Game.Slot.Rules;

/// <summary>What can stand on a reel. In settings they are written by name.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Symbols>))]
public enum Symbols
{
    /// <summary>In a pay row: whatever stands there.</summary>
    Any = -1,
    Gold, Bag, Star, Energy, Raid, Attack, Defense,

    /// <summary>How many there are; as a symbol, none.</summary>
    End,
}
