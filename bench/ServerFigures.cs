using System.Diagnostics;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Server.Door;

namespace Hopreel.Bench;

/// <summary>How many players the game server bears, alone in a process of its own, and what it still knows once that is killed.</summary>
static class ServerFigures
{
    const int Players = 1000, SavesASecond = 3200, SavesEach = 12, ListsEach = 50;

    static readonly (string Path, string Kind, int[] Kinds)[] lists =
        [("social.personalrank", "listtype", [0, 1, 4, 6, 7]), ("social.requestclanranklist", "listType", [2, 3, 13])];

    static readonly string restOfSave = new('x', 8000);

    public static IEnumerable<Figure> Measure()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-server-");
        try { return MeasureAsync(Path.Combine(folder.FullName, "server.db")).GetAwaiter().GetResult(); }
        finally { folder.Delete(recursive: true); }
    }

    static async Task<Figure[]> MeasureAsync(string records)
    {
        using var client = new HttpClient();
        string[] sessions = [];
        double[] times = [];
        double slowestList = 0;
        int lost = 0;
        await UntilKilled(async address =>
        {
            sessions = await Task.WhenAll(Enumerable.Range(0, Players).Select(i => LogIn(address, i)));
            await Task.WhenAll(sessions.Select(session => Play(address, session, 0, saves: 1))); // warms up
            times = [.. (await Task.WhenAll(sessions.Select((session, i) => Play(address, session, i, SavesEach)))).SelectMany(own => own).Order()];
            foreach (var (path, kind, kinds) in lists)
                foreach (int number in kinds) slowestList = Math.Max(slowestList, await TimeOf(address, path, $$"""{"{{kind}}":{{number}}}"""));
        });
        await UntilKilled(async address =>
        {
            foreach (string session in sessions)
                if ((int?)(await Post(address, "state.load", "{}", session))["state"]?["number"] != SavesEach) lost++;
        });
        return
        [
            new($"99 of 100 saves of {Players} players, {SavesASecond} a second", times[times.Length * 99 / 100], "ms", 50),
            new($"the slowest list, {Players} players known, 9 of 10 times", slowestList, "ms", 10),
            new("players who lost a save when the server was killed", lost, "", 0),
        ];

        async Task UntilKilled(Func<string, Task> use)
        {
            string program = Path.Combine(AppContext.BaseDirectory, "Hopreel.Server.dll");
            using var server = Process.Start(new ProcessStartInfo("dotnet", [program, "--port", "0", "--data", records]) { RedirectStandardOutput = true })!;
            try { await use(server.StandardOutput.ReadLine()!.Split(' ')[^1]); }
            finally { server.Kill(); }
            await server.WaitForExitAsync();
        }

        async Task<string> LogIn(string address, int player) =>
            (string)(await Post(address, "link.login.v3", $$"""{"deviceid":"{{player}}"}"""))["session"]!;

        // Times count from when a save was due, so a server that falls behind cannot hide it.
        async Task<double[]> Play(string address, string session, int player, int saves)
        {
            var times = new double[saves];
            long begin = Stopwatch.GetTimestamp();
            string previous = (string?)(await Post(address, "state.load", "{}", session))["date"] ?? "0";
            for (int i = 0; i < saves; i++)
            {
                var due = TimeSpan.FromSeconds(1 + (player + i * (double)Players) / SavesASecond);
                if (due - Stopwatch.GetElapsedTime(begin) is { Ticks: > 0 } wait) await Task.Delay(wait);
                string save = $$$"""{"state":{"number":{{{i + 1}}},"rest":"{{{restOfSave}}}"},"payments":[],"lang":"en","previous":{{{previous}}}}""";
                previous = (string)(await Post(address, "state.save", save, session))["date"]!;
                times[i] = (Stopwatch.GetElapsedTime(begin) - due).TotalMilliseconds;
            }
            return times;
        }

        async Task<double> TimeOf(string address, string path, string body)
        {
            var times = new double[ListsEach];
            for (int i = 0; i < ListsEach; i++)
            {
                long begin = Stopwatch.GetTimestamp();
                await Send(address, path, body, sessions[i]);
                times[i] = Stopwatch.GetElapsedTime(begin).TotalMilliseconds;
            }
            return times.Order().ElementAt(ListsEach * 9 / 10);
        }

        async Task<JsonNode> Post(string address, string path, string body, string session = "") =>
            JsonNode.Parse(await Send(address, path, body, session))!["data"]!;

        async Task<byte[]> Send(string address, string path, string body, string session)
        {
            byte[] bytes = Encoding.UTF8.GetBytes(body);
            using var request = new HttpRequestMessage(HttpMethod.Post, $"{address}v2/{path}") { Content = new ByteArrayContent(bytes) };
            request.Headers.Add("X-Signature", Signature.Of(bytes));
            if (session != "") request.Headers.Add("Authorization", "Session " + session);
            using var answer = await client.SendAsync(request);
            return await answer.Content.ReadAsByteArrayAsync();
        }
    }
}
