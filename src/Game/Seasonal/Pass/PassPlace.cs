namespace Hopreel.Game.Seasonal.Pass;

/// <summary>How far somebody is on the season pass.</summary>
/// <param name="Step">How many steps are full.</param>
/// <param name="Collected">Tokens towards the next.</param>
/// <param name="Bank">Coins in the bank.</param>
/// <param name="IsGolden">The golden side is open.</param>
public readonly record struct PassPlace(int Step, int Collected, int Bank, bool IsGolden = false);
