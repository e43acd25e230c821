namespace Hopreel.Game.Ui.Kit.Lists;

/// <summary>
/// A list on screen: one view for each piece of data, found again by its key. Views that are removed wait to show the
/// next data, so a list that is filled anew builds nothing.
/// </summary>
public sealed class UIContainer<TView, TData>(SceneObject root, Func<TData, string> getKey) where TView : SceneObject, IView<TData>, new()
{
    readonly Dictionary<string, TView> views = [];
    readonly Stack<TView> spare = [];

    public int Count => views.Count;

    public TView? ViewOf(TData data) => views.GetValueOrDefault(getKey(data));

    /// <summary>Shows the data at the end of the list; data with a key that is there already is shown by the view it has.</summary>
    public TView Add(TData data)
    {
        if (ViewOf(data) is not { } view)
        {
            if (!spare.TryPop(out view)) view = new TView();
            views.Add(getKey(data), view);
            root.Add(view);
            view.Active = true;
        }
        view.Show(data);
        return view;
    }

    /// <summary>Shows exactly these, in this order.</summary>
    public void Fill(IEnumerable<TData> all)
    {
        Clear();
        foreach (var data in all) Add(data);
    }

    public void Remove(TData data)
    {
        if (views.Remove(getKey(data), out var view)) PutAside(view);
    }

    public void Clear()
    {
        // The last goes first, so that the next filling gives each place the view it had.
        foreach (var view in views.Values.Reverse()) PutAside(view);
        views.Clear();
    }

    void PutAside(TView view)
    {
        view.Active = false;
        spare.Push(view);
    }
}
