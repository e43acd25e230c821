namespace Hopreel.Server.Simulation;

/// <summary>Computes a player's level from their points, with the same formula as the game. Each level needs more points than the one before.</summary>
static class Levels
{
    const double PointsForSecondLevel = 14,
        Growth = 1.155;

    public static int Of(long points) => 1 + (int)Math.Log(points * (Growth - 1) / PointsForSecondLevel + 1, Growth);
}
