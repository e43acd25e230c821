namespace Hopreel.Game.Net;

/// <summary>Build numbers: the newest one, and the oldest one that may still be used. 0 if any build will do.</summary>
public sealed record VersionData
{
    public int android,
        androidLeast;
}
