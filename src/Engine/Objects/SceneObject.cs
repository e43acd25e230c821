using System.Buffers;

namespace Hopreel.Engine.Objects;

/// <summary>
/// A thing on the canvas: a rectangle in a tree, with components on it. It is the first of its own components,
/// so a widget or a view derives from it and has the same steps as any component.
/// Sibling order is drawing and layout order. y points up; 100 units are one world unit.
/// </summary>
public partial class SceneObject : Component
{
    public const float UnitsPerWorldUnit = 100;

    readonly List<Component> components = [];
    readonly List<SceneObject> children = [];
    bool activeSelf = true;

    public SceneObject() : this(null) { }

    public SceneObject(string? name)
    {
        Name = name ?? GetType().Name;
        Object = this;
        components.Add(this);
    }

    public string Name { get; set; }

    public SceneObject? Parent { get; private set; }

    /// <summary>How many objects are above it.</summary>
    public int Depth => Parent == null ? 0 : Parent.Depth + 1;

    /// <summary>For object initialisers and for walking through; change it with <see cref="Add{T}(T)"/> and <see cref="Destroy"/>.</summary>
    public IReadOnlyList<SceneObject> Children
    {
        get => children;
        init { foreach (var child in value) Add(child); }
    }

    /// <summary>Everything on this object, itself first.</summary>
    public IReadOnlyList<Component> Components
    {
        get => components;
        init { foreach (var component in value) Add(component); }
    }

    /// <summary>Its own switch; see <see cref="IsActive"/> for what follows from it.</summary>
    public bool Active
    {
        get => activeSelf;
        set
        {
            if (activeSelf == value) return;
            activeSelf = value;
            Parent?.AskForLayout();
            RefreshActivity();
        }
    }

    /// <summary>Active itself and below active objects only, in the running scene.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Part of the running scene, active or not.</summary>
    public bool IsLive { get; private set; }

    /// <summary>Stays when another scene is loaded; for objects without a parent.</summary>
    public bool KeepAcrossScenes { get; set; }

    public int SiblingIndex
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent == null) return;
            Parent.children.Remove(this);
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
            Parent.AskForLayout();
        }
    }

    public void MoveToFront() => SiblingIndex = int.MaxValue;

    public void MoveToBack() => SiblingIndex = 0;

    /// <summary>Puts a child at the end, in front of its siblings, at its own local place.</summary>
    public T Add<T>(T child) where T : SceneObject
    {
        Insert(children.Count, child);
        return child;
    }

    public void Add(SceneObject first, SceneObject second, params ReadOnlySpan<SceneObject> more)
    {
        Add(first);
        Add(second);
        foreach (var child in more) Add(child);
    }

    public void Insert(int index, SceneObject child)
    {
        if (child.IsDestroyed) throw new InvalidOperationException($"{child} is destroyed");
        for (var above = this; above != null; above = above.Parent)
            if (above == child) throw new InvalidOperationException($"{child} cannot hold itself");

        child.LeaveParent();
        child.Parent = this;
        children.Insert(Math.Clamp(index, 0, children.Count), child);
        AskForLayout();
        child.AskForLayout();
        child.TellStretched();
        if (IsLive) child.GoLive();
        child.RefreshActivity();
    }

    /// <summary>Moves to another parent, keeping either its place on the screen or its local place. Without one it draws above everything.</summary>
    public void MoveTo(SceneObject? parent, bool keepWorldPlace = false)
    {
        parent ??= App.Root;
        if (!keepWorldPlace)
        {
            parent.Add(this);
            return;
        }
        var position = WorldPosition;
        var (scale, rotation) = WorldScaleAndRotation;
        parent.Add(this);
        var (parentScale, parentRotation) = parent.WorldScaleAndRotation;
        Rotation = rotation - parentRotation;
        ScaleX = parentScale.X == 0 ? 0 : scale.X / parentScale.X;
        ScaleY = parentScale.Y == 0 ? 0 : scale.Y / parentScale.Y;
        WorldPosition = position;
    }

    public T AddComponent<T>(T component) where T : Component
    {
        Add(component);
        return component;
    }

    void Add(Component component)
    {
        component.Object = this;
        components.Add(component);
        if (!IsLive) return;
        component.Create();
        component.RefreshRunning();
    }

    /// <summary>Takes the object and all below it out of the tree at once, and ends them.</summary>
    public void Destroy()
    {
        if (IsDestroyed) return;
        LeaveParent();
        Parent = null;
        EndTree();
    }

    public void DestroyAfter(float seconds) => App.After(seconds, Destroy);

    public void DestroyChildren()
    {
        while (children.Count > 0) children[^1].Destroy();
    }

    /// <summary>Joins the running scene as the root of everything.</summary>
    internal void BecomeRoot()
    {
        GoLive();
        RefreshActivity();
    }

    void LeaveParent()
    {
        if (Parent == null) return;
        Parent.children.Remove(this);
        Parent.AskForLayout();
    }

    void GoLive()
    {
        // One that was created a moment ago may have destroyed it.
        if (IsLive || IsDestroyed) return;
        IsLive = true;
        for (int i = 0; i < components.Count; i++) components[i].Create();
        ForEach(children, child => child.GoLive());
    }

    void RefreshActivity()
    {
        bool active = activeSelf && IsLive && (Parent?.IsActive ?? this == App.Root);
        if (active == IsActive) return;
        IsActive = active;
        ForEach(components, component => component.RefreshRunning());
        ForEach(children, child => child.RefreshActivity());
    }

    void EndTree()
    {
        IsLive = false;
        RefreshActivity();
        ForEach(children, child => child.EndTree());
        ForEach(components, component => component.End());
    }

    // Steps may add and remove neighbours while they run, so walk over a copy.
    static void ForEach<T>(List<T> items, Action<T> step)
    {
        int count = items.Count;
        if (count == 0) return;
        var copy = ArrayPool<T>.Shared.Rent(count);
        items.CopyTo(copy);
        for (int i = 0; i < count; i++) step(copy[i]);
        ArrayPool<T>.Shared.Return(copy, clearArray: true);
    }
}
