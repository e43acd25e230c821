namespace Hopreel.Game.Seasonal.Pass;

/// <summary>A season that is over.</summary>
/// <param name="Steps">As many as the player has filled.</param>
/// <param name="Gifts">What he had not taken. They are owed to him by now.</param>
public sealed record EndedSeason(PassSeason Look, int Steps, List<PendingReward> Gifts);
