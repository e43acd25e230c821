namespace Hopreel.Common.Core.Save;

/// <summary>A game on the game server that no name in the guest book leads to.</summary>
/// <param name="Token">The secret by which the game server recognises its player.</param>
public sealed record NamelessGame(string Tag, string Token)
{
    /// <summary>A game that has yet to begin.</summary>
    public static readonly NamelessGame New = new("", "");
}
