namespace Hopreel.Common.Core.State;

/// <summary>The last level of a set of levels, or the level that the player has reached in it.</summary>
public sealed class LevelSet
{
    public LevelSetKind type;
    public string key = "";
    public int level = 1;
}
