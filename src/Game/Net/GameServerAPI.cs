using System.Net.Http.Headers;
using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Game.Net;

/// <summary>Sends the requests to the game server, with their common headers and their signature.</summary>
public static class GameServerAPI
{
    static readonly TimeSpan timeout = TimeSpan.FromSeconds(30);

    static readonly PerRun<HttpClient> client = new(() => new(OutwardProxy.CreateHandler()) { Timeout = timeout });

    /// <summary>The client for all requests to the game server, including downloads of files.</summary>
    internal static HttpClient Client => client.Value;

    /// <summary>Replaces the handler that sends the requests, for tests. Their requests have no time limit, because a busy computer may need long.</summary>
    public static HttpMessageHandler Handler
    {
        set => client.Value = new(value) { Timeout = Timeout.InfiniteTimeSpan };
    }

    /// <param name="body">An object whose fields are sent, or a JSON object. A request without a body is not signed.</param>
    /// <param name="authorization">The Authorization header, such as "Session 1234".</param>
    /// <param name="whenAnswered">
    /// Called with the answer before anything that waits for the request. It must take the gifts in the
    /// answer: the request names the last gift in the local save, and the server sends all later ones.
    /// </param>
    internal static GameServerRequest<T> Post<T>(
        string path,
        object? body = null,
        string? authorization = null,
        Action<GameServerResponse<T>>? whenAnswered = null
    )
        where T : class
    {
        var content = body == null ? "{}"u8.ToArray() : FieldJson.WriteBytes(body);
        var request = Create(HttpMethod.Post, path);
        request.Content = new ByteArrayContent(content) { Headers = { ContentType = new MediaTypeHeaderValue("application/json") } };
        if (authorization != null)
            request.Headers.TryAddWithoutValidation("Authorization", authorization);
        if (body != null)
            request.Headers.Add("X-Signature", Sign(content));
        if (whenAnswered != null)
        {
            var progress = StorageController.Progress;
            request.Headers.Add("LastGrant", $"{progress.LastGrant}");
            if (progress.LastLetter >= 0)
                request.Headers.Add("LastLetter", $"{progress.LastLetter}");
            request.Headers.Add(
                "WaitingResults",
                $"{(progress.StarEventTour == SocialEventState.Finished ? "0" : "")}{(progress.ClanEventTour == SocialEventState.Finished ? "1" : "")}"
            );
        }
        return new(client.Value, request, whenAnswered);
    }

    public static GameServerRequest<T> Get<T>(string path)
        where T : class => new(client.Value, Create(HttpMethod.Get, path), whenAnswered: null);

    static HttpRequestMessage Create(HttpMethod method, string path)
    {
        var settings = ResourceManager.GetGeneralSettings();
        return new(method, $"{settings.GetBaseURL()}v2/{path}")
        {
            Headers =
            {
                { "pkg", AppUtils.GetpkgName() },
                { "chn", AppUtils.GetCHN() },
                { "buildNumber", $"{settings.GetBuildNumber()}" },
            },
        };
    }

    static string Sign(byte[] content) =>
        Convert.ToBase64String(HMACSHA1.HashData(Encoding.UTF8.GetBytes(ResourceManager.GetSettings<SigningSettings>().signingKey), content));
}
