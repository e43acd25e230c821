using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Startup;

/// <summary>Takes the player from the splash scene to the map, and through every later change of scene, behind the loading window.</summary>
public sealed class SceneLoader : SceneSingleton<SceneLoader>
{
    /// <summary>The pictures' share of the bar; the rest is the save, the map and its windows.</summary>
    const float PicturesShare = .85f;

    /// <summary>Whatever the map, its usual windows and the slot machine show.</summary>
    static readonly string[] mapPictures =
    [
        "world", "kit", "icons", "machine", "symbols", "characters/common", "characters/rabbit", "characters/bear", "characters/hand",
        "characters/title", "characters/candymachine", "characters/woodenspoon",
    ];

    /// <summary>Windows that the player is likely to open first: made behind the bar, they open without a hitch.</summary>
    static readonly string[] firstWindows = ["SlotMachinePopup", "Settings", "QuitGamePopup", "InformationTextPopup"];

    bool isLoading;

    static UISceneLoadingScreen Window => UIMainController.Instance.GetWindow<UISceneLoadingScreen>("SceneLoadingScreen")!;

    /// <summary>Without a game server the start goes on at once with the save that is here.</summary>
    public void StartGame() => Run(StartSteps());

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
    public static IEnumerator<Wait> EnterMap(Action<float> tell)
    {
        // It reads the save in its first frame, and must stand before the map tells that it has come.
        GameController.CreateInstance(keepAcrossScenes: true);
        yield return Wait.Frame;
        tell(.3f);
        yield return Wait.Frame;
        App.Scenes.Load(SceneNames.Map);
        tell(.7f);
        yield return Wait.Frame;
        UIMainController.Instance.GetWindow<UIGameWindow>("GameUI");
        tell(1);
    }

    IEnumerator<Wait> StartSteps()
    {
        var window = Window;
        window.ShowWindowImmediately();
        // The first drawing tells how large the window is, and so the pictures.
        yield return Wait.EndOfFrame;
        yield return Wait.Frame;
        yield return Wait.For(App.Art.Preload(UISceneLoadingScreen.Pictures));
        window.ShowScene();
        yield return Wait.Frame;

        var loading = new List<PicturesLoading>();
        while (loading.Count < mapPictures.Length || !loading.TrueForAll(pictures => pictures.IsDone))
        {
            // One folder a frame, so that the bar never stands still.
            if (loading.Count < mapPictures.Length) loading.Add(App.Art.Preload(App.Art.NamesIn(mapPictures[loading.Count])));
            window.ShowProgress(loading.Sum(pictures => pictures.Progress) / mapPictures.Length * PicturesShare, "LoadingScreen.downloadingres");
            yield return Wait.Frame;
        }
        yield return Wait.For(Run(EnterMap(done => window.ShowProgress(PicturesShare + done * (1 - PicturesShare), "LoadingScreen.preparelocalres"))));
        foreach (var name in firstWindows)
        {
            // Seen for one frame, behind the loading window: what is drawn for the first time takes long.
            if (UIMainController.Instance.GetWindow<UIBaseWindow>(name) is not { } first) continue;
            first.ShowWindowImmediately();
            yield return Wait.Frame;
            first.HideWindowImmediately();
        }
        // It slides in when the loading window has gone.
        GameController.Instance!.GameUI!.HideHUDElements();
        yield return Wait.Until(() => window.ShowsAll && UIAcceptTermsPopup.AreAccepted);
        // What loading leaves behind goes now, not in the middle of a spin.
        GC.Collect();

        window.ShowPlayButton();
        yield return Wait.Until(() => window.IsPlayPressed);
        window.CloseWindow();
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
        window.CloseWindow();
        isLoading = false;
    }
}
