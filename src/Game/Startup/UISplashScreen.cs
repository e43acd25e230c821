namespace Hopreel.Game.Startup;

/// <summary>The first scene: notes when the game was started, and hands over to the loading window.</summary>
sealed class UISplashScreen : SceneObject
{
    protected override void OnStart()
    {
        AnalyticsController.Track(new FunnelEvent("Logo"));
        Preferences.SetInt("gamestarttime", DateTimeUtils.GetCurrentTime());
        SceneLoader.CreateInstance(keepAcrossScenes: true).StartGame();
    }
}
