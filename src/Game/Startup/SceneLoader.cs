using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Net;

namespace Hopreel.Game.Startup;

/// <summary>Takes the player from the splash scene to the map, and through every later change of scene, behind the loading window.</summary>
public sealed class SceneLoader : SceneSingleton<SceneLoader>
{
    /// <summary>The pictures' share of the bar; the rest is the save, the map and its windows.</summary>
    const float PicturesShare = .85f;

    /// <summary>How long a feature may hold up the start.</summary>
    const float Patience = 3;

    /// <summary>A window as it opens, small and pale, and as it stands: each takes other pictures and shaders.</summary>
    static readonly float[] opening = [.45f, 1];

    static readonly string[] pictures = [.. HopreelGame.Features.SelectMany(feature => feature.Pictures)];

    // Who has been here before waits only for the first, the machine; the rest is drawn while he reaches for the play button.
    static readonly string[] firstWindows =
        [.. HopreelGame.Features.SelectMany(feature => feature.Windows).Where(window => window.OpensEarly).Select(window => window.Name)];

    bool isLoading;

    static UISceneLoadingScreen Window => UIMainController.Window<UISceneLoadingScreen>();

    /// <summary>From the loading window on.</summary>
    public void StartGame() => Run(StartSteps());

    /// <summary>The map without the loading window, for tests and tools.</summary>
    public void StartOnMap() => InvokeHelper.Invoke(ArriveOnMap, EnterMap(_ => { }));

    /// <summary>Changes the scene behind the loading window. While one change is under way, another is refused.</summary>
    public void Load(string scene)
    {
        if (isLoading)
        {
            App.Log.Info($"{scene} must wait: a scene is being loaded");
            return;
        }
        isLoading = true;
        Run(LoadSteps(scene));
    }

    /// <summary>Brings up the game's state, the map and the HUD, a frame for each.</summary>
    static IEnumerator<Wait> EnterMap(Action<float> tell)
    {
        // It reads the save and wakes the features' managers, all before the map tells that it has come.
        GameController.Wake();
        yield return Wait.Until(() => GameController.Instance!.GameStarted);
        GameServer.Instance!.SaveAdopted += () => Instance!.Run(Instance.ShowAdopted());
        double latest = App.Clock.RealNow + Patience;
        yield return Wait.Until(() => HopreelGame.Features.All(feature => feature.IsReady) || App.Clock.RealNow > latest);
        tell(.3f);
        yield return Wait.Frame;
        App.Scenes.Load(SceneNames.Map);
        tell(.7f);
        yield return Wait.Frame;
        UIMainController.Window<UIGameWindow>();
        tell(1);
    }

    IEnumerator<Wait> StartSteps()
    {
        isLoading = true;
        var window = Window;
        window.ShowWindowImmediately();
        // The first drawing tells how large the window is, and so the pictures.
        yield return Wait.EndOfFrame;
        yield return Wait.Frame;
        yield return Wait.For(App.Art.Preload(UISceneLoadingScreen.Pictures));
        bool isNewcomer = !Terms.AreAccepted;
        window.ShowScene();
        yield return Wait.Frame;

        // The save is read while worker threads draw. It says at which fair the player is, and only that one is drawn.
        var loading = App.Art.Preload(pictures.SelectMany(App.Art.NamesIn).Except(AreaSettings.Current.Road[0].Pictures));
        GameController.Wake();
        yield return Wait.Until(() => GameController.Instance!.GameStarted);
        var fair = App.Art.Preload(AreaController.GetCurrentAreaData().Pictures);
        while (!loading.IsDone || !fair.IsDone)
        {
            window.ShowProgress((loading.Progress + fair.Progress) / 2 * PicturesShare, "LoadingScreen.downloadingres");
            yield return Wait.Frame;
        }
        // Asked while the pictures were drawn. Once the map stands, he would have to choose.
        double latest = App.Clock.RealNow + Patience;
        yield return Wait.Until(() => !GameServer.Instance!.MayKnowMore || App.Clock.RealNow > latest);
        yield return Wait.For(Run(EnterMap(done => window.ShowProgress(PicturesShare + done * (1 - PicturesShare), "LoadingScreen.preparelocalres"))));
        // Made while nobody looks: that takes long.
        var story = isNewcomer ? UIMainController.Window<UIFirstLoadWindow>() : null;
        yield return Wait.For(Run(DrawAhead(window, isNewcomer ? firstWindows : firstWindows[..1])));
        // It slides in when the loading window has gone.
        UIGameWindow.Instance!.HideHUDElements();
        yield return Wait.Until(() => window.ShowsAll && Terms.AreAccepted);
        // What loading leaves behind goes now, not in the middle of a spin, and the system gets the room back.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);

        if (story != null) yield return Wait.For(Run(Tell(story)));
        else
        {
            window.ShowPlayButton();
            yield return Wait.Until(() => window.IsPlayPressed || window.PlayButtonRests);
            yield return Wait.For(Run(DrawAhead(window, firstWindows[1..])));
        }
        yield return Wait.For(Run(WaitForPlayer(() => story != null || window.IsPlayPressed)));
        yield return Wait.For(Run(CloseWindow()));
        isLoading = false;
    }

    /// <summary>Waits for the player. Whoever signs the guest book at the title may go on with another game of his: its map is made before he comes in.</summary>
    static IEnumerator<Wait> WaitForPlayer(Func<bool> comesIn)
    {
        while (true)
        {
            yield return Wait.Until(() => StorageController.Instance!.WaitForReapply || comesIn());
            if (!StorageController.Instance!.WaitForReapply) yield break;
            yield return Wait.For(App.Art.Preload(AreaController.GetCurrentAreaData().Pictures));
            App.Scenes.Load(SceneNames.Map);
        }
    }

    /// <summary>What is seen for the first time takes long, so it is drawn behind the loading window.</summary>
    static IEnumerator<Wait> DrawAhead(UISceneLoadingScreen window, string[] names)
    {
        window.DrawsBehind = true;
        foreach (var name in names)
        {
            if (UIMainController.Instance.LoadWindow(name) is not { } first) continue;
            // Who reads the terms meanwhile must not see them make way for it.
            first.PreventWindowQueue(true);
            first.ShowWindowImmediately();
            foreach (float share in opening)
            {
                first.Scale = first.Opacity = share;
                int drawings = App.Screen.Drawings;
                yield return Wait.Until(() => App.Screen.Drawings != drawings || drawings == 0);
            }
            first.HideWindowImmediately();
            first.PreventWindowQueue(false);
        }
        window.DrawsBehind = false;
    }

    // It is told once, and leads to the fair.
    static IEnumerator<Wait> Tell(UIFirstLoadWindow story)
    {
        yield return Wait.For(App.Art.Preload(App.Art.NamesIn("acts")));
        story.OpenWindow();
        yield return Wait.Until(story.IsWindowCompletelyClosed);
        // Its last button is the play button of who comes for the first time.
        AnalyticsController.Track(new FunnelEvent("ClickPlayButton"));
        UIMainController.Instance.RemoveWindow(story);
    }

    // The map shows the other save once it is made anew. Nothing is saved until then, so this is not refused while the map still comes for the one before.
    IEnumerator<Wait> ShowAdopted()
    {
        while (isLoading) yield return Wait.Frame;
        if (App.Scenes.Active == SceneNames.Map && StorageController.Instance!.WaitForReapply) Load(SceneNames.Map);
    }

    IEnumerator<Wait> LoadSteps(string scene)
    {
        var window = Window;
        window.OpenWindow();
        window.ShowScene();
        yield return Wait.Until(window.IsWindowCompletelyOpen);
        App.Scenes.Load(scene);
        window.ShowProgress(1, "LoadingScreen.Loading...");
        yield return Wait.Until(() => window.ShowsAll);
        yield return Wait.For(Run(CloseWindow()));
        isLoading = false;
    }

    static IEnumerator<Wait> CloseWindow()
    {
        Window.CloseWindow();
        yield return Wait.Until(Window.IsWindowCompletelyClosed);
        // If another save has come meanwhile, he arrives once its map stands.
        if (App.Scenes.Active == SceneNames.Map && !StorageController.Instance!.WaitForReapply) ArriveOnMap();
    }

    static void ArriveOnMap()
    {
        UIGameWindow.Instance!.ShowHUD();
        var storage = LocalStorage.Instance;
        if (PopupMessage.Of(storage.Loss) is { } message) UILostConnectionPopup.Tell(message, _ => storage.Loss = Loss.Nothing);
        UILateRewardsPopup.TellOnce();
        foreach (var feature in HopreelGame.Features) new Action(feature.Arrive).Raise();
        foreach (var greet in MapParts.All.Greetings) greet.Raise();
    }
}
