namespace Hopreel.Engine.Objects;

public partial class SceneObject
{
    /// <summary>Whether the object receives touches. If not, they go through to what is behind it.</summary>
    public bool Touchable { get; set; }

    /// <summary>Whether the object and everything below it respond to touches. If not, they still keep touches from what is behind them.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Whether this object and all objects above it are interactable.</summary>
    public bool IsInteractableInTree
    {
        get
        {
            for (var at = this; at != null; at = at.Parent)
                if (!at.Interactable)
                    return false;
            return true;
        }
    }
}
