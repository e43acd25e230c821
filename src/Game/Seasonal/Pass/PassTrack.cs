namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The two sides of the season pass: gifts for everybody, and gifts for players with the golden ticket.</summary>
public enum PassTrack
{
    Free,
    Pay,
}
