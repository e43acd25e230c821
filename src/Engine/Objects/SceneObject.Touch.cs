namespace Hopreel.Engine.Objects;

public partial class SceneObject
{
    /// <summary>Whether touches stop here. Objects without it let them through to what lies behind.</summary>
    public bool Touchable { get; set; }

    /// <summary>Off, this object and all below still stop touches but do not answer them.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Interactable itself and below interactable objects only.</summary>
    public bool IsInteractable
    {
        get
        {
            for (var at = this; at != null; at = at.Parent)
                if (!at.Interactable) return false;
            return true;
        }
    }
}
