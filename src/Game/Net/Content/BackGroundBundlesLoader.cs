using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Net.Content;

/// <summary>
/// Fetches what the game server offers beyond the build, one bundle after the other, while the game goes on. Whatever goes wrong,
/// it tries again, each time a good deal later. What has come is laid out before the player comes in, or once he looks at the map:
/// nothing changes in the middle of a game. Only a language that he has chosen is there at once.
/// </summary>
public sealed class BackGroundBundlesLoader : SceneSingleton<BackGroundBundlesLoader>
{
    const float SecondsBetweenLists = 6 * 3600, LongestPause = 3600;

    /// <summary>Most has come before anybody would wonder.</summary>
    const float SecondsToIcon = 3;

    readonly Dictionary<string, AssetBundle> arrived = [];
    BundleParams[] wanted = [];
    BundleDownload? download;
    DownloadIcon? icon;
    bool isAskedFor, hasToldNeed;

    public enum LoadingState { Loading, Done, Failed }

    public LoadingState State { get; private set; }

    static AssetBundlesLoader Bundles => AssetBundlesLoader.Instance;

    static bool IsPlayerIn => GameServer.Instance!.IsPlayerOnMap;

    public int GetBundlesTotalSize() => wanted.Sum(bundle => bundle.filesize);

    /// <summary>From 0 to 1.</summary>
    public float GetProgressValue()
    {
        long received = wanted.Where(HasCome).Sum(bundle => bundle.filesize) + (download?.Received ?? 0);
        return received / Math.Max(1f, GetBundlesTotalSize());
    }

    /// <summary>The player does not want to wait for the next attempt.</summary>
    public void TryAgain() => isAskedFor = true;

    protected override void Init()
    {
        StorageController.Instance!.ReadBundlesJson();
        Bundles.Awaited += () =>
        {
            isAskedFor = true;
            UIBackGroundDownloadPopup.Open();
        };
        // The game that the player goes on with may be in another language.
        GameController.Instance!.OnSoftReset += TryAgain;
    }

    protected override void OnStart() => Run(StayUpToDate());

    protected override void OnDestroy()
    {
        download?.Dispose();
        base.OnDestroy();
    }

    // From some levels on there is more to see than ships with the game.
    static bool IsNeeded(BundleParams bundle)
    {
        var settings = ResourceManager.GetGeneralSettings();
        return settings.AbLevels.Zip(settings.AbBundleResourceNames)
            .Any(needed => needed.Second == bundle.name && StorageController.Progress.HighestLevel >= needed.First);
    }

    IEnumerator<Wait> StayUpToDate()
    {
        // A newcomer should be able to read what he agrees to, and has time for that.
        yield return Wait.Until(() => (IsPlayerIn || !Terms.AreAccepted) && ResourceManager.GetGeneralSettings().GetBaseURL() != "");
        for (int failures = 0; ;)
        {
            (State, isAskedFor) = (LoadingState.Loading, false);
            yield return Wait.For(Run(AskForList()));
            if (State == LoadingState.Loading) yield return Wait.For(Run(Fetch()));
            if (arrived.Count > 0) yield return Wait.Until(() => isAskedFor || !IsPlayerIn || UIMainController.Instance.IsHomeInFront);
            LayOut();
            failures = State == LoadingState.Failed ? failures + 1 : 0;
            double next = App.Clock.RealNow + (failures == 0 ? SecondsBetweenLists : Math.Min(LongestPause, Math.Pow(2, failures)));
            yield return Wait.Until(() => isAskedFor || App.Clock.RealNow >= next);
        }
    }

    IEnumerator<Wait> AskForList()
    {
        var list = GameServerAPI.Get<JsonObject>($"bundles/android/{ResourceManager.GetGeneralSettings().MajorBundleVersionInt}");
        yield return Wait.For(list);
        if (list.Answer!.data is not { } data || !StorageController.Instance!.ProcessBundleList(Encoding.UTF8.GetBytes($$"""{"data":{{data}}}""")))
            State = LoadingState.Failed;
        wanted = [.. Bundles.Offered.Values.Where(bundle => bundle.hash != "" && !HasCome(bundle) && !Language.IsForOthers(bundle.name)).OrderByDescending(IsNeeded)];
        if (hasToldNeed || !wanted.Any(IsNeeded)) yield break;
        hasToldNeed = true;
        UIBackGroundDownloadPopup.Open(forceDownload: true);
    }

    IEnumerator<Wait> Fetch()
    {
        App.After(SecondsToIcon, ShowIcon);
        foreach (var bundle in wanted)
        {
            double start = App.Clock.RealNow;
            download = new BundleDownload(bundle);
            yield return Wait.For(download);
            AnalyticsController.Track(new BundleLoading(bundle.name, download.Bundle != null, (int)(App.Clock.RealNow - start)));
            if (download.Bundle is { } whole)
            {
                if (Language.IsBundle(bundle.name)) Bundles.AddLoadedBundle(bundle.name, whole);
                else arrived[bundle.name] = whole;
            }
            download = null;
        }
        State = wanted.All(HasCome) ? LoadingState.Done : LoadingState.Failed;
    }

    bool HasCome(BundleParams bundle) => arrived.ContainsKey(bundle.name) || Bundles.IsLoaded(bundle);

    void LayOut()
    {
        foreach (var (name, bundle) in arrived) Bundles.AddLoadedBundle(name, bundle);
        arrived.Clear();
        if (State == LoadingState.Done) Bundles.DeleteOld();
    }

    void ShowIcon()
    {
        if (download != null && !icon.Exists()) UIGameWindow.Instance?.Icons.Show(icon = new DownloadIcon());
    }
}
