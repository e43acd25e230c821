namespace Hopreel.Engine.Objects;

public partial class SceneObject
{
    /// <summary>Whether the object receives touches. If not, touches pass through to the objects behind it.</summary>
    public bool Touchable { get; set; }

    /// <summary>Whether the object and everything below it respond to touches. If not, they still block touches for the objects behind them.</summary>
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
