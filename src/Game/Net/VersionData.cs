namespace Hopreel.Game.Net;

/// <summary>The game server's answer on which builds of the game there are.</summary>
public sealed record VersionData
{
    /// <summary>Number of the newest build. 0 if the server does not name one.</summary>
    public int android;

    /// <summary>Number of the oldest build that may still be used. 0 if all may be used.</summary>
    public int androidLeast;
}
