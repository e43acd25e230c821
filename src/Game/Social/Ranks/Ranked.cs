namespace Hopreel.Game.Social.Ranks;

/// <summary>Somebody in a ranking.</summary>
/// <param name="Place">The first has 0.</param>
public readonly record struct Ranked<T>(int Place, T Who);
