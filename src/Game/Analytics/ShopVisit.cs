namespace Hopreel.Game.Analytics;

/// <summary>The player's visit to the shop, as purchases report it. Operators' reports know the texts, so they must not change.</summary>
/// <param name="Scene">How the player has come: <see cref="Wheel"/>, "MapScene" to found a clan, or "BottomTab" in any other way.</param>
/// <param name="Button">What the player wanted to pay for. Empty if that is not known.</param>
public sealed record ShopVisit(string Scene = "BottomTab", string Button = "")
{
    public const string Wheel = "match3";

    /// <summary>When the shop was opened, as in <see cref="Clock.RealNow"/>. Null if it is closed.</summary>
    public double? OpenedAt { get; init; }

    /// <summary>Whether the player has asked for more products than the shop shows at first.</summary>
    public bool HasAskedForMore { get; set; }
}
