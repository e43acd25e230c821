namespace Hopreel.Game.Seasonal.Pass;

/// <summary>A place on the season pass, to animate from one to another.</summary>
/// <param name="Step">How many steps are full.</param>
/// <param name="Collected">Tokens towards the next.</param>
/// <param name="Bank">Coins in the bank.</param>
public readonly record struct PassPlace(int Step, int Collected, int Bank);
