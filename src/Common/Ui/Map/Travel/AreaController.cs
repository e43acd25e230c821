namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>The player's way from fair to fair. The stars of his levels open one after another, and whoever has been at one may go back.</summary>
public static class AreaController
{
    static readonly PerRun<Action<int>?> fairOpened = new(() => null);

    /// <summary>Another fair is open to him, and which it is; the second is 2.</summary>
    public static event Action<int> FairOpened
    {
        add => fairOpened.Value += value;
        remove => fairOpened.Value -= value;
    }

    /// <summary>The fairs that he may travel to.</summary>
    public static IEnumerable<AreaData> Opened => Road.Take(Math.Max(1, Travels.opened));

    static AreaData[] Road => AreaSettings.Current.Road;

    static TravelData Travels => StorageController.Part<TravelData>();

    /// <summary>Where he is. That of a bundle that has not come is as if he had never left the first one.</summary>
    public static AreaData GetCurrentAreaData() => Array.Find(Road, area => area.Name == Travels.current) ?? Road[0];

    /// <summary>The next one to open, or null behind the last.</summary>
    public static AreaData? GetNextAreaData() => Road.ElementAtOrDefault(Math.Max(1, Travels.opened));

    /// <summary>He has the stars for the next one.</summary>
    public static bool IsStarChestFull() => GetNextAreaData() is { } next && GameController.Instance!.GetStars() >= next.starNeeded;

    /// <summary>Opens the next one to him.</summary>
    public static void OpenNext()
    {
        Travels.opened = Math.Max(1, Travels.opened) + 1;
        fairOpened.Value.Raise(Travels.opened);
    }

    /// <summary>The map becomes that fair, as soon as its pictures are drawn.</summary>
    public static void Travel(AreaData to, Action? whenThere = null)
    {
        var from = GetCurrentAreaData();
        Travels.current = to.Name;
        StorageController.Progress.Deeds++;
        StorageController.Instance!.SaveAll();
        InvokeHelper.Invoke(Go(from, to, whenThere));
    }

    static IEnumerator<Wait> Go(AreaData from, AreaData to, Action? whenThere)
    {
        yield return Wait.For(App.Art.Preload(to.Pictures));
        var curtain = UIMainController.Window<UIBlackScreen>();
        curtain.OpenWindow(() => App.Scenes.Load(SceneNames.Map));
        AudioManager.PlayUISound("appear_roads");
        yield return Wait.Until(curtain.IsWindowCompletelyClosed);
        App.Art.Forget(from.Pictures.Except(GetCurrentAreaData().Pictures));
        whenThere.Raise();
    }
}
