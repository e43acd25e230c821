using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Net.Content;

// The way of a content bundle, from the operator's folder src/Server/bundles/NAME into a running game:
//
//     Server.csproj                   packs the folder into the file NAME.bundle when the server is built
//     the server's Bundles            lists the newest files, which the server sends like any other in its folder "public"
//     StorageController.Bundles.cs    reads this list, and keeps it for later runs
//     BackGroundBundlesLoader         downloads new bundles (BundleDownload), and chooses the moment to apply them
//     AssetBundlesLoader              applies them: merges their settings into the game's own, and adds their other files to App.Content
//     Language                        reads all texts again when App.Content has new ones
//
// The bundles of the built-in server are on this computer already, so HopreelGame.Start applies them at once.

/// <summary>
/// Downloads the content bundles that the game server offers, one after another, in the background. After a failure it tries again, each time after a longer
/// pause. New content is applied before the player enters the map, when nothing covers the map, or when another check is requested, so that nothing changes
/// while they play. Only the player's language is applied at once.
/// </summary>
public sealed class BackGroundBundlesLoader : SceneSingleton<BackGroundBundlesLoader>
{
    const float SecondsBetweenLists = 6 * 3600,
        MaxPauseSeconds = 3600;

    /// <summary>Seconds until the icon for the download appears on the map. Most downloads have finished by then.</summary>
    const float SecondsToIcon = 3;

    readonly Dictionary<string, AssetBundle> downloaded = [];
    BundleParams[] wanted = [];
    BundleDownload? download;
    DownloadIcon? icon;
    bool isCheckWanted,
        hasOpenedWindow;
    double nextCheck;

    public enum LoadingState
    {
        Loading,
        Done,
        Failed,
    }

    public LoadingState State { get; private set; }

    static AssetBundlesLoader Bundles => AssetBundlesLoader.Instance;

    static bool IsPlayerOnMap => GameServer.Instance.IsPlayerOnMap;

    public int GetBundlesTotalSize() => wanted.Sum(bundle => bundle.filesize);

    /// <summary>How much of the new content has been downloaded, from 0 to 1.</summary>
    public float GetProgressValue()
    {
        long received = wanted.Where(IsDownloaded).Sum(bundle => bundle.filesize) + (download?.Received ?? 0);
        return received / Math.Max(1f, GetBundlesTotalSize());
    }

    /// <summary>Checks for new content now instead of after the pause.</summary>
    public void TryAgain() => isCheckWanted = true;

    protected override void Init()
    {
        StorageController.Instance.ReadBundlesJson();
        Bundles.DownloadRequested += () =>
        {
            isCheckWanted = true;
            UIBackGroundDownloadPopup.Open();
        };
        // After a soft reset, checks for content again, because the save that the player continues with may use another language.
        GameController.Instance.OnSoftReset += TryAgain;
    }

    protected override void OnStart()
    {
        // After a failure, does not wait for the next attempt, because the server can be reached again.
        GameServer.Instance.LoggedIn += () => nextCheck = State == LoadingState.Failed ? 0 : nextCheck;
        Run(StayUpToDate());
    }

    protected override void OnDestroy()
    {
        download?.Dispose();
        base.OnDestroy();
    }

    // Whether the player's level needs this bundle. From certain levels on, the game needs content that does not ship with it.
    static bool IsNeeded(BundleParams bundle)
    {
        var settings = ResourceManager.GetGeneralSettings();
        return settings
            .AbLevels.Zip(settings.AbBundleResourceNames)
            .Any(needed => needed.Second == bundle.name && StorageController.Progress.HighestLevel >= needed.First);
    }

    IEnumerator<Wait> StayUpToDate()
    {
        // For new players, the download starts before they are on the map, because they may need a language to read the terms. They have time to wait for it.
        yield return Wait.Until(() => (IsPlayerOnMap || !Terms.AreAccepted) && ResourceManager.GetGeneralSettings().GetBaseURL() != "");
        bool hasDownloadFailed = false;
        int start = 0;
        for (int failures = 0; ; )
        {
            (State, isCheckWanted) = (LoadingState.Loading, false);
            // Until the server has sent the new list, the progress must not include what was downloaded before.
            wanted = [.. wanted.Where(bundle => !IsDownloaded(bundle))];
            yield return Wait.For(Run(AskForList()));
            if (State == LoadingState.Loading)
            {
                if (!hasDownloadFailed)
                    start = DateTimeUtils.GetCurrentTime();
                yield return Wait.For(Run(Fetch(start, isRetry: hasDownloadFailed)));
                hasDownloadFailed = State == LoadingState.Failed;
            }
            failures = State == LoadingState.Failed ? failures + 1 : 0;
            nextCheck = App.Clock.RealNow + (failures == 0 ? SecondsBetweenLists : Math.Min(MaxPauseSeconds, Math.Pow(2, failures)));
            // After a failure, the next attempt does not wait for the content that has arrived to be applied: the window that shows the download may be open.
            yield return Wait.Until(() => CanApply() || IsCheckDue());
            if (CanApply())
                ApplyDownloaded();
            yield return Wait.Until(IsCheckDue);
        }

        bool CanApply() => downloaded.Count == 0 || isCheckWanted || !IsPlayerOnMap || UIMainController.Instance.IsHomeInFront;
        bool IsCheckDue() => isCheckWanted || App.Clock.RealNow >= nextCheck;
    }

    IEnumerator<Wait> AskForList()
    {
        var list = GameServerAPI.Get<JsonObject>($"bundles/android/{ResourceManager.GetGeneralSettings().MajorBundleVersionInt}");
        yield return Wait.For(list);
        if (list.Answer!.data is not { } data || !StorageController.Instance.ProcessBundleList(Encoding.UTF8.GetBytes($$"""{"data":{{data}}}""")))
            State = LoadingState.Failed;
        wanted =
        [
            .. Bundles
                .Offered.Values.Where(bundle => bundle.hash != "" && !IsDownloaded(bundle) && !Language.IsUnusedLanguageBundle(bundle.name))
                .OrderByDescending(IsNeeded),
        ];
        if (hasOpenedWindow || !wanted.Any(IsNeeded))
            yield break;
        hasOpenedWindow = true;
        UIBackGroundDownloadPopup.Open(forceDownload: true);
    }

    /// <param name="start">The Unix time at which the first attempt began.</param>
    IEnumerator<Wait> Fetch(int start, bool isRetry)
    {
        if (wanted.Length > 0)
            AnalyticsController.Track(isRetry ? new TryAgainBundlesLoading() : new StartBundlesLoading(start));
        App.After(SecondsToIcon, ShowIcon);
        foreach (var bundle in wanted)
        {
            download = new BundleDownload(bundle);
            yield return Wait.For(download);
            if (download.Bundle is { } whole)
            {
                if (Language.IsLanguageBundle(bundle.name))
                    Bundles.AddLoadedBundle(bundle.name, whole);
                else
                    downloaded[bundle.name] = whole;
            }
            download = null;
        }
        State = wanted.All(IsDownloaded) ? LoadingState.Done : LoadingState.Failed;
        if (wanted.Length > 0 && State == LoadingState.Done)
            AnalyticsController.Track(new EndBundlesLoading(start, DateTimeUtils.GetCurrentTime()));
    }

    bool IsDownloaded(BundleParams bundle) => downloaded.ContainsKey(bundle.name) || Bundles.IsLoaded(bundle);

    void ApplyDownloaded()
    {
        foreach (var (name, bundle) in downloaded)
            Bundles.AddLoadedBundle(name, bundle);
        downloaded.Clear();
        if (State == LoadingState.Done)
            Bundles.DeleteNoLongerOffered();
    }

    void ShowIcon()
    {
        if (download != null && !icon.Exists())
            UIGameWindow.Instance?.Icons.AddTemporary(icon = new DownloadIcon());
    }
}
