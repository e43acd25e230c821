namespace Hopreel.Game.Net;

/// <summary>The connection to the game server, and the windows that it may open, such as the question which save to continue with.</summary>
public sealed class NetFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UISavesResolver>("SavesResolverWindow"),
            WindowTemplate.Of<UIUpdatePopup>("UpdatePopup"),
            WindowTemplate.Of<UIDataRemovePopup>("DataRemovePopup"),
            WindowTemplate.Of<UIPostPopup>("PostPopup"),
        ];

    public override Action[] Managers => [GameServer.EnsureCreated, Grants.EnsureCreated, RemoteConfigFetcher.EnsureCreated, AnalyticsUploader.EnsureCreated];

    public override bool IsReady => !GameServer.Instance.CanRestoreSave;

    public override void OnMapEntered() => GameServer.Instance.IsPlayerOnMap = true;
}
