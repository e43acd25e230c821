namespace Hopreel.Server.World;

/// <summary>The level that points bring, as the games' machine reckons it: each needs more than the one before it.</summary>
static class Levels
{
    const double FirstNeed = 14, Growth = 1.155;

    public static int Of(long points) => 1 + (int)Math.Log(points * (Growth - 1) / FirstNeed + 1, Growth);
}
