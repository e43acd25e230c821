namespace Hopreel.Game.Ui.Kit;

/// <summary>
/// A list on screen: one view for each piece of data, found again by its key. Views that are removed wait to show the
/// next data, so a list that is filled anew builds nothing.
/// </summary>
public sealed class UIContainer<T, TOrigin>(SceneObject root, Func<T> template, Func<TOrigin, string> getKey)
    where T : UIObject<TOrigin>
{
    readonly Dictionary<string, T> elements = [];
    readonly Stack<T> spare = [];

    public int Count => elements.Count;

    public IReadOnlyCollection<T> Views => elements.Values;

    public bool Contains(TOrigin origin) => elements.ContainsKey(getKey(origin));

    public T? GetByOrigin(TOrigin origin) => elements.GetValueOrDefault(getKey(origin));

    /// <summary>Shows the data at the end of the list; data with a key that is there already is shown by the view it has.</summary>
    public T Add(TOrigin origin)
    {
        if (GetByOrigin(origin) is not { } view)
        {
            if (!spare.TryPop(out view)) view = template();
            elements.Add(getKey(origin), view);
            root.Add(view);
            view.Active = true;
        }
        view.Origin = origin;
        return view;
    }

    /// <summary>Shows exactly these, in this order.</summary>
    public void Fill(IEnumerable<TOrigin> origins)
    {
        Clear();
        foreach (var origin in origins) Add(origin);
    }

    public void Remove(TOrigin origin)
    {
        if (elements.Remove(getKey(origin), out var view)) PutAside(view);
    }

    public void Clear()
    {
        // The last goes first, so that the next filling gives each place the view it had.
        foreach (var view in elements.Values.Reverse()) PutAside(view);
        elements.Clear();
    }

    void PutAside(T view)
    {
        view.Active = false;
        spare.Push(view);
    }
}
