namespace Hopreel.Game.Startup;

/// <summary>Shows the version of the game, for developers only.</summary>
sealed class UIGameVersionText() : Label(AppUtils.GetGameVersion(), Styles.Tag)
{
    protected override void OnStart() => Active = ResourceManager.GetGeneralSettings().DebugMode;
}
