namespace Hopreel.Common.Core.State;

/// <summary>
/// A level in a set of levels. In the settings, it is the last level of the set. In the save, it is the level that the player has reached there.
/// </summary>
public sealed class LevelSet
{
    public LevelSetKind type;
    public string key = "";
    public int level = 1;
}
