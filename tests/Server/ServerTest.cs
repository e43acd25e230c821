using System.Collections.Concurrent;
using System.Net.Http.Headers;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Server;
using Signature = Hopreel.Server.Door.Signature;

namespace Hopreel.Tests.Server;

/// <summary>Has a server of its own, and talks to it as the game does.</summary>
public abstract class ServerTest : FolderTest
{
    protected readonly List<string> log = [];
    protected readonly MovedClock clock = new();
    RunningServer server;

    /// <summary>Waits as long as a busy computer may take for a hundred lists.</summary>
    protected readonly HttpClient client = new() { Timeout = TimeSpan.FromMinutes(5) };

    readonly ConcurrentDictionary<string, (Login Login, DateTimeOffset Begun)> sessions = [];

    /// <summary>Where calls go; a test may name another server.</summary>
    protected string address;

    /// <summary>What the social network signs payments with. A test may set it, and have the server start again.</summary>
    protected string paymentSecret = "";

    protected ServerTest()
    {
        DatabaseFile = Path.Combine(folder, "server.db");
        (server, address) = Start();
    }

    protected string DatabaseFile { get; private set; }

    protected void Restart(Action? meanwhile = null)
    {
        server.Dispose();
        meanwhile?.Invoke();
        (server, address) = Start();
    }

    /// <summary>While no server runs: the next one knows nobody.</summary>
    protected void DeleteRecords()
    {
        foreach (string part in (string[])["", ".copy"]) File.Delete(DatabaseFile + part);
    }

    /// <summary>What is there when the server is killed is all that the next one has.</summary>
    protected void Kill()
    {
        string left = Path.Combine(folder, $"{Guid.NewGuid()}.db");
        // The log first: what it holds may move into the file meanwhile.
        foreach (string part in (string[])["-wal", ""]) File.Copy(DatabaseFile + part, left + part);
        DatabaseFile = left;
        Restart();
    }

    /// <summary>A login with nothing but a device's id, or with more.</summary>
    protected async Task<Login> LogIn(string device, string more = "")
    {
        var data = (await Post("link.login.v3", $$"""{"deviceid":"{{device}}"{{more}}}"""))["data"]!;
        var login = new Login((string)data["usertag"]!, (string)data["token"]!, "Session " + data["session"], (string)data["reason"]!);
        sessions[login.Session] = (login, clock.Now);
        return login;
    }

    /// <summary>Puts others among a player's friends.</summary>
    protected Task Befriend(Login player, params string[] others) =>
        Post("social.followsomeone", $$"""{"someonetag":{{Json(others)}},"action":"follow"}""", player.Session);

    protected Task<JsonNode> Post(string path, string body = "{}", string login = "", long? lastGrant = null, long? lastLetter = null) =>
        Send(path, Encoding.UTF8.GetBytes(body), login, Sign(body), lastGrant, lastLetter);

    protected async Task<JsonNode> Send(string path, byte[] body, string login, string? signature, long? lastGrant = null, long? lastLetter = null)
    {
        // Sessions end some day, and games log in again by themselves.
        if (sessions.TryGetValue(login, out var last))
        {
            if (clock.Now > last.Begun.AddDays(20))
                sessions[login] = last = (await LogIn("", $""","usertag":"{last.Login.Tag}","token":"{last.Login.Token}" """), clock.Now);
            login = last.Login.Session;
        }
        var request = new HttpRequestMessage(HttpMethod.Post, $"{address}v2/{path}") { Content = new ByteArrayContent(body) };
        request.Content.Headers.ContentType = new("application/json");
        if (login != "") request.Headers.Authorization = AuthenticationHeaderValue.Parse(login);
        if (signature != null) request.Headers.Add("X-Signature", signature);
        if (lastGrant != null) request.Headers.Add("LastGrant", $"{lastGrant}");
        if (lastLetter != null) request.Headers.Add("LastLetter", $"{lastLetter}");
        using var answer = (await client.SendAsync(request)).EnsureSuccessStatusCode();
        return JsonNode.Parse(await answer.Content.ReadAsStringAsync())!;
    }

    protected static string Sign(string body) => Signature.Of(Encoding.UTF8.GetBytes(body));

    public override void Dispose()
    {
        client.Dispose();
        server.Dispose();
        base.Dispose();
    }

    /// <summary>For what happens beside the calls.</summary>
    protected static async Task WaitUntil(Func<bool> isSo)
    {
        const int MostTries = 1000;
        for (int tries = 0; !isSo(); tries++)
        {
            Assert.True(tries < MostTries, "it does not happen");
            await Task.Delay(20);
        }
    }

    protected static string Json(string[] texts) => new JsonArray([.. texts]).ToJsonString();

    protected static string Status(JsonNode answer) => (string)answer["status"]!;

    (RunningServer, string) Start()
    {
        var started = RunningServer.Start(DatabaseFile, log: log.Add, clock: clock, paymentSecret: paymentSecret);
        return (started, started.Address);
    }

    protected sealed record Login(string Tag, string Token, string Session, string Reason);

    /// <summary>Stands still until a test moves it.</summary>
    protected sealed class MovedClock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2030, 5, 8, 12, 0, 0, TimeSpan.Zero);

        public override DateTimeOffset GetUtcNow() => Now;
    }
}
