namespace Hopreel.Game.Net;

/// <summary>Asks the game server once in a run for its <see cref="RemoteConfig"/>.</summary>
public sealed class RemoteConfigFetcher : SceneSingleton<RemoteConfigFetcher>
{
    protected override void OnStart() => Run(FetchRemoteConfig());

    static IEnumerator<Wait> FetchRemoteConfig()
    {
        yield return Wait.Until(() => GameServer.Instance!.IsOnline);
        var question = GameServerAPI.Get<RemoteConfig>("remote.config");
        yield return Wait.For(question);
        if (question.Answer!.data is { } config) RemoteConfig.Current = config;
    }
}
