namespace Hopreel.Game.Analytics;

/// <summary>How the player has come to the shop. Operators' reports know the texts, so they must not change.</summary>
/// <param name="Scene"><see cref="Wheel"/>, "MapScene" for the founding of a clan, or "BottomTab" for all other ways.</param>
/// <param name="Button">What the player wanted to pay for. Empty if that is not known.</param>
public sealed record ShopVisit(string Scene = "BottomTab", string Button = "")
{
    public const string Wheel = "match3";

    /// <summary>Whether the player has asked for more products than the shop shows at first.</summary>
    public bool HasAskedForMore { get; set; }
}
