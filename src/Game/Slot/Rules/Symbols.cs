using System.Text.Json.Serialization;

namespace Hopreel.Game.Slot.Rules;

/// <summary>The symbols on the reels. Settings files use their names.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Symbols>))]
public enum Symbols
{
    /// <summary>Only in the pay table: matches every symbol.</summary>
    Any = -1,
    Gold,
    Bag,
    Star,
    Energy,
    Raid,
    Attack,
    Defense,

    /// <summary>The number of symbols. In place of a symbol, this value means "none". Where symbols are counted, this value stands for wins.</summary>
    End,
}
