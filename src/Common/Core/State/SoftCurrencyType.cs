namespace Hopreel.Common.Core.State;

/// <summary>What the player's save counts. It has their numbers, so a new one comes last in its row.</summary>
public enum SoftCurrencyType
{
    Stars, Coins, Carrot,
    // Currencies of timed events.
    EventCup, Shield, Keys, Rudders, Troys, Lightnnings,
    // Seasonal ones begin at 1000.
    Hallowen = 1000, NewYear2017,
}
