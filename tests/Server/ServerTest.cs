using System.Collections.Concurrent;
using System.Net.Http.Headers;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Server;
using Microsoft.Data.Sqlite;
using Signature = Hopreel.Server.Access.Signature;

namespace Hopreel.Tests.Server;

/// <summary>Starts a game server for each test, and sends requests to it as the game does.</summary>
public abstract class ServerTest : FolderTest
{
    protected readonly List<string> log = [];
    protected readonly MovedClock clock = new();
    RunningServer server;

    /// <summary>The timeout is long, because a busy computer may need minutes to answer a hundred requests for lists.</summary>
    protected readonly HttpClient client = new() { Timeout = TimeSpan.FromMinutes(5) };

    readonly ConcurrentDictionary<string, (Login Login, DateTimeOffset Begun)> sessions = [];

    /// <summary>The address to which requests are sent. A test may set the address of another server.</summary>
    protected string address;

    /// <summary>The secret with which the social network signs payments. A test that sets it must restart the server.</summary>
    protected string paymentSecret = "";

    /// <summary>The address at which products are sold, if it is not the server's own. A test that sets it must restart the server.</summary>
    protected Uri? shop;

    /// <summary>The analytics events of at most this many players are stored. A test that sets it must restart the server.</summary>
    protected int maxPlayersWithEvents = 1000;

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

    /// <summary>Deletes the database and its backup, so that the next server knows no player. Must not be called while the server runs.</summary>
    protected void DeleteDatabase()
    {
        foreach (string part in (string[])["", ".copy"])
            File.Delete(DatabaseFile + part);
    }

    /// <summary>Restarts the server as after a crash: the next one has only the database and its log as they are at this moment, and no backup.</summary>
    protected void Kill()
    {
        string copy = Path.Combine(folder, $"{Guid.NewGuid()}.db");
        // Copies the write-ahead log first, because a checkpoint may move its content into the database file meanwhile. Copies it again if it was truncated
        // meanwhile, because a part of it would not fit the database file.
        do File.Copy(DatabaseFile + "-wal", copy + "-wal", overwrite: true);
        while (new FileInfo(copy + "-wal").Length != new FileInfo(DatabaseFile + "-wal").Length);
        File.Copy(DatabaseFile, copy);
        DatabaseFile = copy;
        Restart();
    }

    /// <summary>Logs in on a device, which has its name as its secret.</summary>
    /// <param name="more">More fields of the request as JSON, beginning with a comma.</param>
    protected async Task<Login> LogIn(string device, string more = "")
    {
        var data = (await Post("link.login.v3", $$"""{"devicesecret":"{{device}}"{{more}}}"""))["data"]!;
        var login = new Login((string)data["usertag"]!, (string)data["token"]!, "Session " + data["session"], (string)data["reason"]!);
        sessions[login.Session] = (login, clock.Now);
        return login;
    }

    /// <summary>Adds others to the player's friends.</summary>
    protected Task Befriend(Login player, params string[] others) =>
        Post("social.followsomeone", $$"""{"someonetag":{{Json(others)}},"action":"follow"}""", player.Session);

    protected Task<JsonNode> Post(
        string path,
        string body = "{}",
        string login = "",
        long? lastGrant = null,
        long? lastLetter = null,
        string waitingResults = ""
    ) => Send(path, Encoding.UTF8.GetBytes(body), login, Sign(body), lastGrant, lastLetter, waitingResults);

    protected async Task<JsonNode> Send(
        string path,
        byte[] body,
        string login,
        string? signature,
        long? lastGrant = null,
        long? lastLetter = null,
        string waitingResults = ""
    )
    {
        // Sessions expire after 30 days. Logs in again before that, as games do, so that a test can let months pass.
        if (sessions.TryGetValue(login, out var last))
        {
            if (clock.Now > last.Begun.AddDays(20))
                sessions[login] = last = (await LogIn("", $""","usertag":"{last.Login.Tag}","token":"{last.Login.Token}" """), clock.Now);
            login = last.Login.Session;
        }
        var request = new HttpRequestMessage(HttpMethod.Post, $"{address}v2/{path}") { Content = new ByteArrayContent(body) };
        request.Content.Headers.ContentType = new("application/json");
        if (login != "")
            request.Headers.Authorization = AuthenticationHeaderValue.Parse(login);
        if (signature != null)
            request.Headers.Add("X-Signature", signature);
        if (lastGrant != null)
            request.Headers.Add("LastGrant", $"{lastGrant}");
        if (lastLetter != null)
            request.Headers.Add("LastLetter", $"{lastLetter}");
        request.Headers.Add("WaitingResults", waitingResults);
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

    /// <summary>Runs SQL on a database file without the server. Returns the first value of the result, or null if there is none.</summary>
    /// <param name="file">Null for the server's database.</param>
    protected object? RunSql(string sql, string? file = null)
    {
        using var connection = new SqliteConnection($"Data Source={file ?? DatabaseFile};Pooling=false");
        connection.Open();
        using var command = new SqliteCommand(sql, connection);
        return command.ExecuteScalar();
    }

    /// <summary>Waits for something that the server does in the background.</summary>
    protected static async Task WaitUntil(Func<bool> condition)
    {
        const int MaxTries = 3000;
        for (int tries = 0; !condition(); tries++)
        {
            Assert.True(tries < MaxTries, "the condition did not become true in time");
            await Task.Delay(20);
        }
    }

    protected static string Json(string[] texts) => new JsonArray([.. texts]).ToJsonString();

    protected static string Status(JsonNode answer) => (string)answer["status"]!;

    (RunningServer, string) Start()
    {
        var started = RunningServer.Start(
            DatabaseFile,
            log: log.Add,
            clock: clock,
            paymentSecret: paymentSecret,
            shop: shop,
            maxPlayersWithEvents: maxPlayersWithEvents
        );
        return (started, started.Address);
    }

    protected sealed record Login(string Tag, string Token, string Session, string Reason);

    /// <summary>The server's clock. It stands still until a test changes its time.</summary>
    protected sealed class MovedClock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2030, 5, 8, 12, 0, 0, TimeSpan.Zero);

        public override DateTimeOffset GetUtcNow() => Now;
    }
}
