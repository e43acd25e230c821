namespace Hopreel.Common.Core.Save;

/// <summary>
/// Base class of the parts of the save, such as the player's progress and the data of a feature. The running game works on these objects themselves, not on
/// copies.
/// </summary>
public abstract class BaseData : SavedRecord
{
    /// <summary>Called before each save. Updates values that belong to that moment, such as the time.</summary>
    public virtual void Update() { }

    /// <summary>Called after a save has been loaded. Applies its values to the game, such as the language.</summary>
    public virtual void Apply() { }
}
