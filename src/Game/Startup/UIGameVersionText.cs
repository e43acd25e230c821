namespace Hopreel.Game.Startup;

/// <summary>Says which build this is, to those who make the game.</summary>
sealed class UIGameVersionText() : Label(AppUtils.GetGameVersion(), Styles.Tag)
{
    protected override void OnStart() => Active = ResourceManager.GetGeneralSettings().DebugMode;
}
