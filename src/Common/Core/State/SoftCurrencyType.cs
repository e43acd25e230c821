namespace Hopreel.Common.Core.State;

/// <summary>The currencies in the save. The save stores these numbers, so add a new currency at the end of its group.</summary>
public enum SoftCurrencyType
{
    Stars,
    Coins,
    Carrot,

    // Currencies of timed events.
    EventCup,
    Shield,
    Keys,
    Rudders,
    Troys,
    Lightnnings,

    // Seasonal currencies begin at 1000.
    Hallowen = 1000,
    NewYear2017,
}
