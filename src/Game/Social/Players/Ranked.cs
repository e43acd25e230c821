using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Players;

/// <summary>Somebody in a ranking.</summary>
/// <param name="Place">The first has 0.</param>
/// <param name="Prize">What whoever ends there gets, if anything.</param>
/// <param name="Counts">The icon of what is counted; "" for points.</param>
public readonly record struct Ranked<T>(int Place, T Who, GiftPack? Prize = null, string Counts = "");
