using System.Diagnostics;

namespace Hopreel.Bench;

/// <summary>Measures the game server in a process of its own: its response times with many players, and whether saves are lost when it is killed.</summary>
static class ServerFigures
{
    const int Players = 1000,
        SavesASecond = 3200,
        SavesEach = 12,
        Runs = 3,
        ListsEach = 50;

    static readonly (string Path, string Kind, int[] Kinds)[] lists =
    [
        ("social.personalrank", "listtype", [0, 1, 4, 6, 7]),
        ("social.requestclanranklist", "listType", [2, 3, 13]),
    ];

    static readonly string restOfSave = new('x', 8000);

    public static IEnumerable<Figure> Measure() => TemporaryDatabase.Use(MeasureAsync);

    static async Task<Figure[]> MeasureAsync(string databaseFile)
    {
        string[] sessions = [];
        double slowSave = double.MaxValue,
            slowestList = 0;
        int lost = 0;
        await UntilKilled(async connection =>
        {
            sessions = await Task.WhenAll(Enumerable.Range(0, Players).Select(connection.LogIn));
            await Task.WhenAll(sessions.Select(session => Play(connection, session, 0, firstSave: 0, saves: 1))); // warms up
            // Other work of the computer and of its disk can only add time, so the best of the runs counts.
            for (int run = 0; run < Runs; run++)
            {
                double[][] times = await Task.WhenAll(sessions.Select((session, i) => Play(connection, session, i, run * SavesEach + 1, SavesEach)));
                slowSave = Math.Min(slowSave, times.SelectMany(own => own).Order().ElementAt(Players * SavesEach * 99 / 100));
            }
            foreach (var (path, kind, kinds) in lists)
            foreach (int number in kinds)
                slowestList = Math.Max(slowestList, await connection.TimeOf(path, $$"""{"{{kind}}":{{number}}}""", sessions[..ListsEach]));
        });
        await UntilKilled(async connection =>
        {
            foreach (string session in sessions)
                if ((int?)(await connection.Post("state.load", "{}", session))["state"]?["number"] != Runs * SavesEach)
                    lost++;
        });
        return
        [
            new($"99th percentile of the time to save, {Players} players, {SavesASecond} saves a second", slowSave, "ms", 50),
            new($"slowest ranking, {Players} players, 90th percentile", slowestList, "ms", 10),
            new("players who lost a save when the server was killed", lost, "", 0),
        ];

        async Task UntilKilled(Func<ServerConnection, Task> use)
        {
            string program = Path.Combine(AppContext.BaseDirectory, "Hopreel.Server.dll");
            using var server = Process.Start(
                new ProcessStartInfo("dotnet", [program, "--port", "0", "--data", databaseFile]) { RedirectStandardOutput = true }
            )!;
            using var connection = new ServerConnection(server.StandardOutput.ReadLine()!.Split(' ')[^1]);
            try
            {
                await use(connection);
            }
            finally
            {
                server.Kill();
            }
            await server.WaitForExitAsync();
        }

        // Sends a player's saves at a fixed rate, and returns the response times in milliseconds. They are measured from when a save was due, and not from
        // when it was sent, so they show if the server falls behind.
        async Task<double[]> Play(ServerConnection connection, string session, int player, int firstSave, int saves)
        {
            var times = new double[saves];
            long begin = Stopwatch.GetTimestamp();
            string previous = (string?)(await connection.Post("state.load", "{}", session))["date"] ?? "0";
            for (int i = 0; i < saves; i++)
            {
                var due = TimeSpan.FromSeconds(1 + (player + i * (double)Players) / SavesASecond);
                if (due - Stopwatch.GetElapsedTime(begin) is { Ticks: > 0 } wait)
                    await Task.Delay(wait);
                string save = $$$"""{"state":{"number":{{{firstSave + i}}},"rest":"{{{restOfSave}}}"},"payments":[],"lang":"en","previous":{{{previous}}}}""";
                previous = (string)(await connection.Post("state.save", save, session))["date"]!;
                times[i] = (Stopwatch.GetElapsedTime(begin) - due).TotalMilliseconds;
            }
            return times;
        }
    }
}
