namespace Hopreel.Server.Requests;

/// <summary>
/// Lists that are the same for many players, such as rankings. The more players there are, the longer it takes to compute such a list, and all requests have to
/// wait meanwhile. So with thousands of players, the server computes a list only now and then, for all who ask. With fewer, it computes the list for each
/// request, so that players see every change at once.
/// </summary>
sealed class SharedLists
{
    /// <summary>A list is kept for one second per this many players in the database.</summary>
    const int PlayersPerSecond = 1000;

    readonly Dictionary<string, (object List, DateTimeOffset Computed, DateTimeOffset Expires)> lists = [];

    /// <summary>Returns the list with this name, or computes it if there is none or if it is too old. Must be called within a transaction.</summary>
    public List<T> Get<T>(Call call, string name, Func<List<T>> compute)
    {
        if (lists.TryGetValue(name, out var found) && IsValid(found.Computed, found.Expires))
            return (List<T>)found.List;
        foreach (var (old, entry) in lists)
            if (!IsValid(entry.Computed, entry.Expires))
                lists.Remove(old);
        var list = compute();
        long secondsKept = call.Store.Value<long>($"SELECT count(*) FROM player") / PlayersPerSecond;
        if (secondsKept > 0)
            lists[name] = (list, call.Now, call.Now.AddSeconds(secondsKept));
        return list;

        // A list from the future was computed before the clock was set back.
        bool IsValid(DateTimeOffset computed, DateTimeOffset expires) => computed <= call.Now && call.Now < expires;
    }

    /// <summary>Replaces entries of a list with current ones. Does nothing if the list is not kept, because it is computed for the next request then.</summary>
    public void Replace<T>(string name, Predicate<T> isOutdated, IEnumerable<T> current)
    {
        if (!lists.TryGetValue(name, out var found))
            return;
        var list = (List<T>)found.List;
        list.RemoveAll(isOutdated);
        list.AddRange(current);
    }

    /// <summary>Computes all lists anew when somebody next asks for them.</summary>
    public void Clear() => lists.Clear();
}
