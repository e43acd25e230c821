namespace Hopreel.Game.Core.State;

/// <summary>How far a set of levels goes, or how far the player came in it.</summary>
public sealed class AdditionalMatch3Data
{
    public Match3Type type;
    public string key = "";
    public int level = 1;
}
