namespace Hopreel.Game.Seasonal.Pass;

/// <summary>A season that has ended, but whose end the player has not been told about yet.</summary>
/// <param name="CompletedSteps">How many steps the player had completed.</param>
/// <param name="Gifts">The gifts that the player had not taken. They are already in the save, as pending rewards.</param>
public sealed record EndedSeason(PassSeason Season, int CompletedSteps, List<PendingReward> Gifts);
