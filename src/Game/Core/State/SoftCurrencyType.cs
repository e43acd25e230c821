namespace Hopreel.Game.Core.State;

public enum SoftCurrencyType
{
    Stars, Coins, Carrot,
    // Currencies of timed events.
    EventCup, Shield, Keys, Rudders, Troys, Lightnnings,
    // Seasonal ones begin at 1000.
    Hallowen = 1000, NewYear2017,
}
