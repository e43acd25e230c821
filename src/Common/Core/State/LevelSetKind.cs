namespace Hopreel.Common.Core.State;

/// <summary>The sets of levels that a player can advance in.</summary>
public enum LevelSetKind
{
    Default,
    TPL,
    Additional,
    Event,
    Training,
    Business,
    Set6,
    Set7,
    Set8,
}
