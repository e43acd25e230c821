using System.Buffers;

namespace Hopreel.Engine.Objects;

/// <summary>
/// An object on the canvas: a rectangle in a tree of objects, with components. It is itself a component, the first of its own list,
/// so widgets and views derive from it and use the same methods as any component.
/// The order of siblings is the order in which they are drawn and laid out. y points up; 100 units are one world unit.
/// </summary>
public partial class SceneObject : Component
{
    public const float UnitsPerWorldUnit = 100;

    readonly List<Component> components = [];
    readonly List<SceneObject> children = [];
    bool activeSelf = true;

    public SceneObject()
        : this(null) { }

    public SceneObject(string? name)
    {
        Name = name ?? GetType().Name;
        Object = this;
        components.Add(this);
    }

    public string Name { get; set; }

    public SceneObject? Parent { get; private set; }

    /// <summary>Number of objects above this one in the tree.</summary>
    public int Depth => Parent == null ? 0 : Parent.Depth + 1;

    /// <summary>Can be set in object initialisers only. Later changes go through methods such as <see cref="Add{T}(T)"/>.</summary>
    public IReadOnlyList<SceneObject> Children
    {
        get => children;
        init
        {
            foreach (var child in value)
                Add(child);
        }
    }

    /// <summary>All components of this object. The first is the object itself.</summary>
    public IReadOnlyList<Component> Components
    {
        get => components;
        init
        {
            foreach (var component in value)
                Add(component);
        }
    }

    /// <summary>Whether the object itself is switched on. <see cref="IsActiveInTree"/> also depends on the objects above it.</summary>
    public bool Active
    {
        get => activeSelf;
        set
        {
            if (activeSelf == value)
                return;
            activeSelf = value;
            Parent?.RequestLayout();
            RefreshActivity();
        }
    }

    /// <summary>Whether this object and all objects above it are switched on, in the running scene.</summary>
    public bool IsActiveInTree { get; private set; }

    /// <summary>Whether the object is part of the running scene, active or not.</summary>
    public bool IsInScene { get; private set; }

    /// <summary>Whether the object remains when another scene is loaded. Applies to objects directly below the root.</summary>
    public bool KeepAcrossScenes { get; set; }

    public int SiblingIndex
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent == null)
                return;
            Parent.children.Remove(this);
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
            Parent.RequestLayout();
        }
    }

    public void MoveToFront() => SiblingIndex = int.MaxValue;

    public void MoveToBack() => SiblingIndex = 0;

    /// <summary>Adds a child after its siblings, so it is drawn in front of them. Its position relative to the parent stays the same.</summary>
    public T Add<T>(T child)
        where T : SceneObject
    {
        Insert(children.Count, child);
        return child;
    }

    public void Add(SceneObject first, SceneObject second, params ReadOnlySpan<SceneObject> more)
    {
        Add(first);
        Add(second);
        foreach (var child in more)
            Add(child);
    }

    public void Insert(int index, SceneObject child)
    {
        if (child.IsDestroyed)
            throw new InvalidOperationException($"{child} is destroyed");
        for (var above = this; above != null; above = above.Parent)
            if (above == child)
                throw new InvalidOperationException($"{child} cannot be added to itself or to an object below it");

        child.LeaveParent();
        child.Parent = this;
        children.Insert(Math.Clamp(index, 0, children.Count), child);
        RequestLayout();
        child.RequestLayout();
        child.RequestStretchedLayouts();
        if (IsInScene)
            child.EnterScene();
        child.RefreshActivity();
    }

    /// <summary>Moves the object to another parent. Null moves it to the root, where it is drawn in front of everything else.</summary>
    /// <param name="keepWorldPosition">Whether the object keeps its place, rotation and size on the screen, instead of those relative to its parent.</param>
    public void SetParent(SceneObject? parent, bool keepWorldPosition = false)
    {
        parent ??= App.Root;
        if (!keepWorldPosition)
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

    public T AddComponent<T>(T component)
        where T : Component
    {
        Add(component);
        return component;
    }

    void Add(Component component)
    {
        component.Object = this;
        components.Add(component);
        if (!IsInScene)
            return;
        component.Create();
        component.RefreshRunning();
    }

    /// <summary>Removes the object from the tree at once, and destroys it with everything below it.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        LeaveParent();
        Parent = null;
        DestroyTree();
    }

    public void DestroyAfter(float seconds) => App.After(seconds, Destroy);

    public void DestroyChildren()
    {
        while (children.Count > 0)
            children[^1].Destroy();
    }

    /// <summary>Makes this object the root of the running scene.</summary>
    internal void BecomeRoot()
    {
        EnterScene();
        RefreshActivity();
    }

    void LeaveParent()
    {
        if (Parent == null)
            return;
        Parent.children.Remove(this);
        Parent.RequestLayout();
    }

    void EnterScene()
    {
        // The object may already be destroyed, because another component's OnCreate can destroy it.
        if (IsInScene || IsDestroyed)
            return;
        IsInScene = true;
        for (int i = 0; i < components.Count; i++)
            components[i].Create();
        ForEach(children, child => child.EnterScene());
    }

    void RefreshActivity()
    {
        bool active = activeSelf && IsInScene && (Parent?.IsActiveInTree ?? this == App.Root);
        if (active == IsActiveInTree)
            return;
        IsActiveInTree = active;
        ForEach(components, component => component.RefreshRunning());
        ForEach(children, child => child.RefreshActivity());
    }

    void DestroyTree()
    {
        IsInScene = false;
        RefreshActivity();
        ForEach(children, child => child.DestroyTree());
        ForEach(components, component => component.End());
    }

    // Iterates over a copy, because the callbacks may add and remove items.
    static void ForEach<T>(List<T> items, Action<T> step)
    {
        int count = items.Count;
        if (count == 0)
            return;
        var copy = ArrayPool<T>.Shared.Rent(count);
        items.CopyTo(copy);
        for (int i = 0; i < count; i++)
            step(copy[i]);
        ArrayPool<T>.Shared.Return(copy, clearArray: true);
    }
}
