namespace Hopreel.Game.Net;

/// <summary>Build numbers: the newest, and the oldest that may still play. 0 when any will do.</summary>
public sealed record VersionData
{
    public int android, androidLeast;
}
