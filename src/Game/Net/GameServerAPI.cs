using System.Net.Http.Headers;
using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Game.Net;

/// <summary>The way to the game server: what every request carries, and the signature of what it says.</summary>
public static class GameServerAPI
{
    static readonly TimeSpan patience = TimeSpan.FromSeconds(30);

    static readonly PerRun<HttpClient> client = new(() => new(OutwardProxy.CreateHandler()) { Timeout = patience });

    /// <summary>For files that come from the game server.</summary>
    internal static HttpClient Client => client.Value;

    /// <summary>What carries the requests, when the usual way is not right.</summary>
    public static HttpMessageHandler Handler
    {
        set => client.Value = new(value) { Timeout = patience };
    }

    /// <param name="body">Stored field by field, or a JSON object. Without one there is nothing to sign.</param>
    /// <param name="authorization">Who asks, such as "Session 1234".</param>
    /// <param name="whenAnswered">Hears the answer before anybody else, and takes what it gives: all above the last that the save here knows.</param>
    internal static GameServerRequest<T> Post<T>(
        string path, object? body = null, string? authorization = null, Action<GameServerResponse<T>>? whenAnswered = null) where T : class
    {
        var content = body == null ? "{}"u8.ToArray() : FieldJson.WriteBytes(body);
        var request = Create(HttpMethod.Post, path);
        request.Content = new ByteArrayContent(content) { Headers = { ContentType = new MediaTypeHeaderValue("application/json") } };
        if (authorization != null) request.Headers.TryAddWithoutValidation("Authorization", authorization);
        if (body != null) request.Headers.Add("X-Signature", Sign(content));
        if (whenAnswered != null)
        {
            var progress = StorageController.Progress;
            request.Headers.Add("LastGrant", $"{progress.LastGrant}");
            if (progress.LastLetter >= 0) request.Headers.Add("LastLetter", $"{progress.LastLetter}");
        }
        return new(client.Value, request, whenAnswered);
    }

    public static GameServerRequest<T> Get<T>(string path) where T : class => new(client.Value, Create(HttpMethod.Get, path), whenAnswered: null);

    static HttpRequestMessage Create(HttpMethod method, string path)
    {
        var settings = ResourceManager.GetGeneralSettings();
        return new(method, $"{settings.GetBaseURL()}v2/{path}")
        {
            Headers = { { "pkg", AppUtils.GetpkgName() }, { "chn", AppUtils.GetCHN() }, { "buildNumber", $"{settings.GetBuildNumber()}" } },
        };
    }

    static string Sign(byte[] content) =>
        Convert.ToBase64String(HMACSHA1.HashData(Encoding.UTF8.GetBytes(ResourceManager.GetSettings<SigningSettings>().signingKey), content));
}
