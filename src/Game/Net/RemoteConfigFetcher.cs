namespace Hopreel.Game.Net;

/// <summary>Loads the <see cref="RemoteConfig"/> from the game server, once per run. Tries again if that fails.</summary>
public sealed class RemoteConfigFetcher : SceneSingleton<RemoteConfigFetcher>
{
    const float SecondsBetweenTries = 300;

    protected override void OnStart() => Run(FetchRemoteConfig());

    static IEnumerator<Wait> FetchRemoteConfig()
    {
        while (true)
        {
            yield return Wait.Until(() => GameServer.Instance.IsOnline);
            var request = GameServerAPI.Get<RemoteConfig>("remote.config");
            yield return Wait.For(request);
            if (request.Answer!.data is { } config)
            {
                RemoteConfig.Current = config;
                yield break;
            }
            yield return Wait.RealSeconds(SecondsBetweenTries);
        }
    }
}
