namespace Hopreel.Engine.Input;

/// <summary>A finger, or the mouse with its button down.</summary>
public sealed class Touch
{
    public required int Id { get; init; }

    /// <summary>Where it is on the canvas.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>Where it went down.</summary>
    public Vector2 Start { get; internal set; }

    /// <summary>How far it moved since it was last told of.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>What can be dragged where it went down, the innermost first. A drag is for one of these, whatever comes under it later.</summary>
    internal readonly List<IDraggable> Draggables = [];

    internal IPressable? Pressed;
    internal IDraggable? Dragged;
}

/// <summary>Answers to a touch. A release always follows a press; a click only when it ended on the object and was no drag.</summary>
public interface IPressable
{
    void Press(Touch touch);
    void Release(Touch touch);
    void Click(Touch touch);
}

/// <summary>Can be dragged, such as a scroll view or a slider.</summary>
public interface IDraggable
{
    /// <summary>Whether this drag, by its direction so far, is meant for it.</summary>
    bool WantsDrag(Touch touch);
    void DragStart(Touch touch);
    void Drag(Touch touch);
    void DragEnd(Touch touch);
}

/// <summary>Answers to the mouse wheel.</summary>
public interface IScrollable
{
    /// <param name="notches">Up is positive.</param>
    /// <returns>Whether it could move; otherwise the wheel is for what lies around it.</returns>
    bool Scroll(float notches);
}
