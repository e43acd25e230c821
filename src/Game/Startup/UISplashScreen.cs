namespace Hopreel.Game.Startup;

/// <summary>The first scene. Stores the time of the start and opens the loading window.</summary>
sealed class UISplashScreen : SceneObject
{
    protected override void OnStart()
    {
        AnalyticsController.Track(new FunnelEvent("Logo"));
        Preferences.SetInt("gamestarttime", DateTimeUtils.GetCurrentTime());
        SceneLoader.CreateInstance(keepAcrossScenes: true).StartGame();
    }
}
