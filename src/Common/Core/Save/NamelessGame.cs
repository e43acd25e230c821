namespace Hopreel.Common.Core.Save;

/// <summary>A game on the game server that no name in the guest book leads to.</summary>
/// <param name="Token">The secret by which the game server recognises its player.</param>
public sealed record NamelessGame(string Tag, string Token);
