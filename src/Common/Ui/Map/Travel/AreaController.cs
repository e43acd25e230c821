namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>
/// The player's journey from fair to fair. Each fair is a map. The stars that the player gets for levels open one fair after another, and the player can
/// return to every open fair.
/// </summary>
public static class AreaController
{
    static readonly PerRun<Action<int>?> fairOpened = new(() => null);

    /// <summary>Raised when another fair has opened, with its number. The second fair is 2.</summary>
    public static event Action<int> FairOpened
    {
        add => fairOpened.Value += value;
        remove => fairOpened.Value -= value;
    }

    /// <summary>The fairs that are open to the player.</summary>
    public static IEnumerable<AreaData> OpenFairs => Fairs.Take(Math.Max(1, Travels.opened));

    static AreaData[] Fairs => AreaSettings.Current.Fairs;

    static TravelData Travels => StorageController.Part<TravelData>();

    /// <summary>Returns the fair where the player is. If that fair belongs to a content bundle that is missing, returns the first fair.</summary>
    public static AreaData GetCurrentAreaData() => Array.Find(Fairs, area => area.Name == Travels.current) ?? Fairs[0];

    /// <summary>Returns the next fair to open, or null after the last.</summary>
    public static AreaData? GetNextAreaData() => Fairs.ElementAtOrDefault(Math.Max(1, Travels.opened));

    /// <summary>Whether the player has enough stars for the next fair.</summary>
    public static bool IsStarChestFull() => GetNextAreaData() is { } next && GameController.Instance.GetStars() >= next.starNeeded;

    /// <summary>Opens the next fair. Does not check whether the player has enough stars, because the caller does that.</summary>
    public static void OpenNext()
    {
        Travels.opened = Math.Max(1, Travels.opened) + 1;
        fairOpened.Value.Raise(Travels.opened);
    }

    /// <summary>
    /// Takes the player to a fair. The map changes as soon as that fair's pictures are ready. Does nothing if the fair is not open, because the game may have
    /// switched to another save since the player opened it.
    /// </summary>
    public static void Travel(AreaData to, Action? whenThere = null)
    {
        if (!OpenFairs.Any(fair => fair.Name == to.Name))
            return;
        var from = GetCurrentAreaData();
        Travels.current = to.Name;
        StorageController.Progress.Deeds++;
        StorageController.Instance.SaveAll();
        InvokeHelper.Invoke(ShowJourney(from, to, whenThere));
    }

    static IEnumerator<Wait> ShowJourney(AreaData from, AreaData to, Action? whenThere)
    {
        yield return Wait.For(App.Art.Preload(to.Pictures));
        var curtain = UIMainController.Window<UIBlackScreen>();
        curtain.OpenWindow(() => App.Scenes.Load(SceneNames.Map));
        AudioManager.PlayUISound("appear_roads");
        yield return Wait.Until(curtain.IsWindowCompletelyClosed);
        App.Art.Unload(from.Pictures.Except(GetCurrentAreaData().Pictures));
        whenThere.Raise();
    }
}
