namespace Hopreel.Common.Core.State;

/// <summary>How far a set of levels goes, or how far the player came in it.</summary>
public sealed class LevelSet
{
    public LevelSetKind type;
    public string key = "";
    public int level = 1;
}
