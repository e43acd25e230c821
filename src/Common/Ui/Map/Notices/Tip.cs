namespace Hopreel.Common.Ui.Map.Notices;

/// <summary>A tip about the game, with an icon.</summary>
public sealed record Tip(string Icon, string TextKey)
{
    static readonly Tip[] all =
    [
        new("icons/slot-machine", "LoadingScreen.Hint.1"),
        new("icons/rabbit-hat", "LoadingScreen.Hint.2"),
        new("symbols/energy", "LoadingScreen.Hint.3"),
        new("icons/candy-machine", "LoadingScreen.Hint.4"),
        new("icons/heart", "LoadingScreen.Hint.5"),
        new("icons/carrot", "LoadingScreen.Hint.6"),
        new("icons/tent", "LoadingScreen.Hint.7"),
        new("icons/clock", "LoadingScreen.Hint.8"),
        new("icons/daily-bonus", "LoadingScreen.Hint.9"),
        new("icons/stars", "LoadingScreen.Hint.10"),
        new("icons/bonus-wheel", "LoadingScreen.Hint.11"),
        new(Goods.Rainbow.Icon, "LoadingScreen.Hint.12"),
    ];

    static readonly PerRun<Queue<Tip>> untold = new(() => []);

    // Converts the time to uint, because the seconds no longer fit into an int after 2038. A negative time would give a negative index, and the map could not
    // open.
    public static Tip OfTheDay => all[(uint)DateTimeUtils.GetCurrentLocalTime() / DateTimeUtils.SECONDS_IN_DAY % all.Length];

    /// <summary>Returns another tip at each call, in random order. When all have been returned, starts again in a new order.</summary>
    public static Tip Next()
    {
        if (untold.Value.Count == 0)
            untold.Value = new(all.OrderBy(_ => App.Random.Value));
        return untold.Value.Dequeue();
    }
}
