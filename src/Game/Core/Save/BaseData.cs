namespace Hopreel.Game.Core.Save;

/// <summary>One area's part of the save. It and the area's manager may share lists: neither copies them.</summary>
public abstract class BaseData
{
    /// <summary>Takes the live state in, before every save.</summary>
    public virtual void Update() { }

    /// <summary>Hands the stored state out, after every load.</summary>
    public virtual void Apply() { }
}
