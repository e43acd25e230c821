namespace Hopreel.Engine.Input;

/// <summary>A finger on the screen, or the mouse with its button down.</summary>
public sealed class Touch
{
    public required int Id { get; init; }

    /// <summary>Current position, in canvas units.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>Position where the touch began.</summary>
    public Vector2 Start { get; internal set; }

    /// <summary>Movement since the last event of this touch. At the start of a drag, all movement since the touch began.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>The draggable objects at the point where the touch began, innermost first. This touch can drag no others.</summary>
    internal readonly List<IDraggable> Draggables = [];

    internal IPressable? Pressed;
    internal IDraggable? Dragged;
}

/// <summary>An object that responds to touches. After a press comes a release, and then a click if the touch ended on the object and was not a drag.</summary>
public interface IPressable
{
    void Press(Touch touch);
    void Release(Touch touch);
    void Click(Touch touch);
}

/// <summary>An object that can be dragged, such as a scroll view or a slider.</summary>
public interface IDraggable
{
    /// <summary>Returns whether the touch may drag this object. The direction may matter: a vertical list ignores horizontal drags.</summary>
    bool WantsDrag(Touch touch);
    void DragStart(Touch touch);
    void Drag(Touch touch);
    void DragEnd(Touch touch);
}

/// <summary>An object that responds to the mouse wheel.</summary>
public interface IScrollable
{
    /// <param name="notches">How far the wheel was turned; up is positive.</param>
    /// <returns>Whether anything was scrolled. If not, the next scrollable object above this one in the tree is scrolled instead.</returns>
    bool Scroll(float notches);
}
