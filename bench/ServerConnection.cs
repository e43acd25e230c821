using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Server.Access;

namespace Hopreel.Bench;

/// <summary>Sends requests to a game server on behalf of many games.</summary>
sealed class ServerConnection(string address) : IDisposable
{
    readonly HttpClient client = new();

    /// <summary>Logs in the player of a device and returns the session.</summary>
    public async Task<string> LogIn(int device) => (string)(await Post("link.login.v3", $$"""{"devicesecret":"{{device}}"}"""))["session"]!;

    public async Task<JsonNode> Post(string path, string body, string session = "") => JsonNode.Parse(await Send(path, body, session))!["data"]!;

    public async Task<byte[]> Send(string path, string body, string session)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(body);
        using var request = new HttpRequestMessage(HttpMethod.Post, $"{address}v2/{path}") { Content = new ByteArrayContent(bytes) };
        request.Headers.Add("X-Signature", Signature.Of(bytes));
        if (session != "")
            request.Headers.Add("Authorization", "Session " + session);
        using var response = await client.SendAsync(request);
        return await response.Content.ReadAsByteArrayAsync();
    }

    /// <summary>Sends a request once for each session, and returns the 90th percentile of the response times in milliseconds.</summary>
    public async Task<double> TimeOf(string path, string body, IReadOnlyCollection<string> sessions)
    {
        var times = new List<double>();
        foreach (string session in sessions)
        {
            long begin = System.Diagnostics.Stopwatch.GetTimestamp();
            await Send(path, body, session);
            times.Add(System.Diagnostics.Stopwatch.GetElapsedTime(begin).TotalMilliseconds);
        }
        return times.Order().ElementAt(times.Count * 9 / 10);
    }

    public void Dispose() => client.Dispose();
}
