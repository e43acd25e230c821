using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Net;

namespace Hopreel.Game.Startup;

/// <summary>
/// Brings the player to the map behind the loading window: when the game starts, and when they switch to another save, such as the one from another
/// computer. From the switch until the map is loaded with the new save, <see cref="GameController.IsSoftResetPending"/> is set. This can also happen during
/// the start. If another player of this computer signs in, no save is switched: the run ends, and the next one starts the game again
/// (<see cref="PlayerFolders"/>).
/// </summary>
public sealed class SceneLoader : SceneSingleton<SceneLoader>
{
    /// <summary>The pictures' share of the loading bar. The rest is for the map and the HUD.</summary>
    const float PicturesShare = .85f;

    /// <summary>How many seconds the start waits at most for the game server, and then again for features that are not ready.</summary>
    const float MaxWaitSeconds = 3;

    /// <summary>
    /// Each window is rendered in advance at these scales and opacities: small and translucent, as while it opens, then fully open. The two states need
    /// different pictures and shaders.
    /// </summary>
    static readonly float[] predrawnScales = [.45f, 1];

    static readonly string[] pictures = [.. HopreelGame.Features.SelectMany(feature => feature.PreloadedArtFolders)];

    // The windows that are rendered in advance. Returning players wait only for the first one, the slot machine. The others are rendered while the
    // player reaches for the play button.
    static readonly string[] preloadedWindows =
    [
        .. HopreelGame.Features.SelectMany(feature => feature.Windows).Where(window => window.IsPreloaded).Select(window => window.Name),
    ];

    bool isLoading;

    static UISceneLoadingScreen Window => UIMainController.Window<UISceneLoadingScreen>();

    /// <summary>Starts the game with the loading window.</summary>
    public void StartGame() => Run(StartSteps());

    /// <summary>Loads the map without the loading window, for tests and tools.</summary>
    public void StartOnMap() => InvokeHelper.Invoke(ArriveOnMap, EnterMap(_ => { }));

    IEnumerator<Wait> StartSteps()
    {
        isLoading = true;
        var window = Window;
        window.ShowWindowImmediately();
        // Waits for the first frame, because the size of the window is known only after it. The pictures are rendered to fit that size.
        yield return Wait.EndOfFrame;
        yield return Wait.Frame;
        yield return Wait.For(App.Art.Preload(UISceneLoadingScreen.Pictures));
        bool isNewcomer = !Terms.AreAccepted;
        window.ShowScene();
        yield return Wait.Frame;

        // Worker threads render the pictures while the save is read. The pictures of the first fair (the map) are left out here, because only the player's
        // current fair is rendered, and the save tells which one that is.
        var loading = App.Art.Preload(pictures.SelectMany(App.Art.NamesIn).Except(AreaSettings.Current.Fairs[0].Pictures));
        GameController.EnsureCreated();
        yield return Wait.Until(() => GameController.Instance.GameStarted);
        var fair = PreloadFair();
        while (!loading.IsDone || !fair.IsDone)
        {
            window.ShowProgress((loading.Progress + fair.Progress) / 2 * PicturesShare, "LoadingScreen.downloadingres");
            yield return Wait.Frame;
        }
        // Waits for the game server, which was asked for a newer save while the pictures were rendered. If its answer came after the map is loaded, the map
        // would have to be loaded again, or the player might have to choose between the two saves.
        double latest = App.Clock.RealNow + MaxWaitSeconds;
        yield return Wait.Until(() => !GameServer.Instance.IsNewerSavePossible || App.Clock.RealNow > latest);
        yield return Wait.For(Run(EnterMap(done => window.ShowProgress(PicturesShare + done * (1 - PicturesShare), "LoadingScreen.preparelocalres"))));
        // Creates the window with the story now, because that takes long and the loading window hides the delay.
        var story = isNewcomer ? UIMainController.Window<UIFirstLoadWindow>() : null;
        yield return Wait.For(Run(RenderInAdvance(window, isNewcomer ? preloadedWindows : preloadedWindows[..1])));
        // The HUD slides in after the loading window has closed.
        UIGameWindow.Instance!.HideHUDElements();
        yield return Wait.Until(() => window.IsBarFull && Terms.AreAccepted);
        // Collects the garbage that loading has left now, not in the middle of a spin, and returns the memory to the operating system.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);

        if (story != null)
            yield return Wait.For(Run(ShowStory(story)));
        else
        {
            window.ShowPlayButton();
            yield return Wait.Until(() => window.IsPlayPressed || window.IsPlayButtonShown);
            yield return Wait.For(Run(RenderInAdvance(window, preloadedWindows[1..])));
        }
        yield return Wait.For(Run(WaitForPlayer(() => story != null || window.IsPlayPressed)));
        yield return Wait.For(Run(CloseWindow()));
        isLoading = false;
    }

    /// <summary>Renders the pictures of the player's current fair on worker threads. Otherwise, the map would stop the game to render them.</summary>
    static PicturesLoading PreloadFair() => App.Art.Preload(AreaController.GetCurrentAreaData().Pictures);

    /// <summary>Creates the game's state, the map and the HUD, each in a frame of its own.</summary>
    static IEnumerator<Wait> EnterMap(Action<float> reportProgress)
    {
        // Reads the save and creates the features' managers, unless StartSteps has done so already. The managers must exist before the map reports that it is
        // loaded.
        GameController.EnsureCreated();
        yield return Wait.Until(() => GameController.Instance.GameStarted);
        double latest = App.Clock.RealNow + MaxWaitSeconds;
        yield return Wait.Until(() => HopreelGame.Features.All(feature => feature.IsReady) || App.Clock.RealNow > latest);
        reportProgress(.3f);
        yield return Wait.Frame;
        App.Scenes.Load(SceneNames.Map);
        GameServer.Instance.SaveSwitched += () => Instance.Run(Instance.ReloadMap());
        reportProgress(.7f);
        yield return Wait.Frame;
        UIMainController.Window<UIGameWindow>();
        reportProgress(1);
    }

    /// <summary>Renders windows behind the loading window, because rendering them for the first time takes long.</summary>
    static IEnumerator<Wait> RenderInAdvance(UISceneLoadingScreen window, string[] names)
    {
        window.DrawsBehind = true;
        foreach (var name in names)
        {
            if (UIMainController.Instance.LoadWindow(name) is not { } preloaded)
                continue;
            // Keeps this window off the window stack. Otherwise it would fade out behind the terms, which a newcomer may be reading.
            preloaded.PreventWindowQueue(true);
            preloaded.ShowWindowImmediately();
            foreach (float share in predrawnScales)
            {
                preloaded.Scale = preloaded.Opacity = share;
                int drawings = App.Screen.DrawnFrames;
                yield return Wait.Until(() => App.Screen.DrawnFrames != drawings || drawings == 0);
            }
            preloaded.HideWindowImmediately();
            preloaded.PreventWindowQueue(false);
        }
        window.DrawsBehind = false;
    }

    // Shows newcomers the story of the fair. Removes the window afterwards, because nobody sees it twice.
    static IEnumerator<Wait> ShowStory(UIFirstLoadWindow story)
    {
        yield return Wait.For(App.Art.Preload(App.Art.NamesIn("acts")));
        story.OpenWindow();
        yield return Wait.Until(() => !story.IsWindowVisible());
        // Lets the story fade out to the map, not to the loading window, unless the map of another save must be loaded first.
        if (!GameController.Instance.IsSoftResetPending)
            Window.HideWindowImmediately();
        // Reports a click on the play button, because newcomers have none: the last button of their story counts as one.
        AnalyticsController.Track(new FunnelEvent("ClickPlayButton"));
        InvokeHelper.Invoke(() => UIMainController.Instance.RemoveWindow(story), Wait.Until(story.IsWindowCompletelyClosed));
    }

    /// <summary>
    /// Waits until the player enters the game. On the loading window, the player can sign the guest book (the game's own accounts) and so switch to
    /// another save. The map of that save is then loaded first.
    /// </summary>
    static IEnumerator<Wait> WaitForPlayer(Func<bool> hasEntered)
    {
        while (true)
        {
            yield return Wait.Until(() => GameController.Instance.IsSoftResetPending || hasEntered());
            if (!GameController.Instance.IsSoftResetPending)
                yield break;
            yield return Wait.For(PreloadFair());
            App.Scenes.Load(SceneNames.Map);
        }
    }

    // Loads the map again after the player has switched to another save. If the loading window is in use, waits until it has closed instead of giving up,
    // because nothing is saved until the map is loaded.
    IEnumerator<Wait> ReloadMap()
    {
        while (isLoading)
            yield return Wait.Frame;
        if (!GameController.Instance.IsSoftResetPending)
            yield break;
        isLoading = true;
        var window = Window;
        window.OpenWindow();
        window.ShowScene();
        yield return Wait.Until(window.IsWindowCompletelyOpen);
        yield return Wait.For(PreloadFair());
        App.Scenes.Load(SceneNames.Map);
        window.ShowProgress(1, "LoadingScreen.Loading...");
        yield return Wait.Until(() => window.IsBarFull);
        yield return Wait.For(Run(CloseWindow()));
        isLoading = false;
    }

    static IEnumerator<Wait> CloseWindow()
    {
        if (Window.IsWindowVisible())
            Window.CloseWindow();
        yield return Wait.Until(Window.IsWindowCompletelyClosed);
        // If the player has switched to another save meanwhile, they arrive when that save's map is loaded.
        if (!GameController.Instance.IsSoftResetPending)
            ArriveOnMap();
    }

    static void ArriveOnMap()
    {
        // After a switch to another save, greetings of the old one may still wait on the HUD. They would come in addition to the new ones.
        UIGameWindow.Instance!.StopRoutines();
        UIGameWindow.Instance.ShowHUD();
        // Opened before any message, which would make it wait: the player could spend late rewards that the counters do not show yet.
        UILateRewardsPopup.TellOnce();
        var storage = LocalStorage.Instance;
        if (PopupMessage.Of(storage.Loss) is { } message)
            UILostConnectionPopup.Tell(message, _ => storage.Loss = Loss.Nothing);
        foreach (var feature in HopreelGame.Features)
            new Action(feature.OnMapEntered).Raise();
        foreach (var greet in MapParts.All.Announcements)
            greet.Raise();
    }
}
