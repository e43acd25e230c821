namespace Hopreel.Common.Core.Save;

/// <summary>One area's part of the save, which is also its live state: nobody keeps a copy.</summary>
public abstract class BaseData : SavedRecord
{
    /// <summary>Before every save: notes what belongs to that moment, such as the time.</summary>
    public virtual void Update() { }

    /// <summary>After every load: acts on what it says, such as the language.</summary>
    public virtual void Apply() { }
}
