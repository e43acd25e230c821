using Hopreel.Game.Startup;
using Hopreel.Game.Ui.Map;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game;

/// <summary>The way into the game for whoever runs it: a desktop window, a test, a picture tool.</summary>
public static class HopreelGame
{
    /// <summary>From the splash scene on, as a player sees it.</summary>
    public static void Start()
    {
        Register();
        App.Scenes.Load(SceneNames.Splash);
    }

    /// <summary>Straight to the map, for tests and tools; it stands after a few frames.</summary>
    public static void StartOnMap()
    {
        Register();
        UIAcceptTermsPopup.Accept();
        // An empty one will do: coming from it is what wakes the map.
        App.Scenes.Register(SceneNames.Splash, () => new SceneObject());
        App.Scenes.Load(SceneNames.Splash);
        InvokeHelper.Invoke(SceneLoader.EnterMap(_ => { }));
    }

    /// <summary>Makes every window and scene known by name.</summary>
    public static void Register()
    {
        WindowTemplates.Register();
        Sparkle.Register();
        RewardTemplates.Register();
        App.Scenes.Register(SceneNames.Splash, () => new UISplashScreen());
        App.Scenes.Register(SceneNames.Map, MapScene.Build);
        App.Screen.Curtain = App.Art.Get("world/curtain");
        AudioManager.CreateInstance(keepAcrossScenes: true);
        // Told a frame later: the save may be written in the middle of anything, also while the game ends.
        GlobalStorageController.Instance.LocalStorage.CannotSave +=
            () => App.After(0, () => UILostConnectionPopup.Tell(PopupMessage.DiskFullTooltip));
        Button.ClickSound = button => AudioManager.Instance?.PlayDefaultUISound(
            button.Name == PopupPanel.CloseName ? AudioClipType.DefaultCloseButton : AudioClipType.DefaultButton);
    }
}
