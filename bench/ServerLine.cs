/*
 * Sends signed JSON requests to a game server through one shared HttpClient, so many simulated
 * players can wait for answers at once. LogIn gets the session that later calls pass along, and
 * both Post and TimeOf go through Send, which builds the request.
 */
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Server.Door;

namespace Hopreel.Bench;

/// <summary>Talks to a game server as many games at once.</summary>
sealed class ServerLine(string address) : IDisposable
{
    readonly HttpClient client = new();

    /// <summary>The session of somebody who plays on that device.</summary>
    public async Task<string> LogIn(int device) => (string)(await Post("link.login.v3", $$"""{"deviceid":"{{device}}"}"""))["session"]!;

    public async Task<JsonNode> Post(string path, string body, string session = "") => JsonNode.Parse(await Send(path, body, session))!["data"]!;

    public async Task<byte[]> Send(string path, string body, string session)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(body);
        // The address must end with a slash, because the path is appended directly.
        using var request = new HttpRequestMessage(HttpMethod.Post, $"{address}v2/{path}") { Content = new ByteArrayContent(bytes) };
        // The signature covers exactly the bytes of the body, so both use the same array.
        request.Headers.Add("X-Signature", Signature.Of(bytes));
        if (session != "") request.Headers.Add("Authorization", "Session " + session);
        using var answer = await client.SendAsync(request);
        return await answer.Content.ReadAsByteArrayAsync();
    }

    /// <summary>Milliseconds that nine of ten answers take at most.</summary>
    public async Task<double> TimeOf(string path, string body, IReadOnlyCollection<string> sessions)
    {
        var times = new List<double>();
        // One request at a time, so these requests don't slow each other down.
        foreach (string session in sessions)
        {
            long begin = System.Diagnostics.Stopwatch.GetTimestamp();
            await Send(path, body, session);
            times.Add(System.Diagnostics.Stopwatch.GetElapsedTime(begin).TotalMilliseconds);
        }
        // With 50 times the index is 45, the 46th shortest. Without sessions, ElementAt throws.
        return times.Order().ElementAt(times.Count * 9 / 10);
    }

    public void Dispose() => client.Dispose();
}
