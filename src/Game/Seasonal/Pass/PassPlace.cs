namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The player's progress on the season pass.</summary>
/// <param name="Step">How many steps are completed.</param>
/// <param name="Collected">Tokens collected for the next step.</param>
/// <param name="Bank">Coins in the bank.</param>
/// <param name="IsGolden">Whether the golden side is unlocked.</param>
public readonly record struct PassPlace(int Step, int Collected, int Bank, bool IsGolden = false);
