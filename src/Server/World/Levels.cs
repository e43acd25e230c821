namespace Hopreel.Server.World;

/// <summary>Computes a player's level from their points, as the game does. Each level needs more points than the one before.</summary>
static class Levels
{
    const double FirstNeed = 14, Growth = 1.155;

    public static int Of(long points) => 1 + (int)Math.Log(points * (Growth - 1) / FirstNeed + 1, Growth);
}
