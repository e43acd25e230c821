using System.Collections.Concurrent;
using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

/// <summary>
/// Damages the database of a server on which players have played for some days, as a failing disk may do. Then a server opens it, and all players
/// log in again, take every gift that they can get, and save. Nobody may get a gift twice. Long runs: <c>dotnet run --project tests -- damage 1 1000</c>, with
/// the first seed and the number of databases.
/// </summary>
public sealed class DamageTests : ServerTest
{
    const int PlayerCount = 8,
        PageSize = 4096;

    /// <summary>How many times the database and its write-ahead log are copied while the players play.</summary>
    const int OlderSnapshots = 6;

    static readonly string[] suffixes = ["", "-wal", ".copy"];

    static readonly Lazy<Task<History>> history = new(async () =>
    {
        using var server = new DamageTests();
        return await server.PlaySomeDays();
    });

    /// <summary>All kinds of damage. Each changes the files, whose keys are their suffixes (see <see cref="History"/>).</summary>
    static readonly (string Name, Action<Dictionary<string, byte[]>, Random> Do)[] damages =
    [
        ("20 wrong bits", static (files, random) => FlipBits(files[""], random)),
        ("a page of zeros", static (files, random) => PageOf(files[""], random).Clear()),
        ("pages of noise", static (files, random) =>
        {
            for (int i = random.Next(1, 6); i > 0; i--)
                random.NextBytes(PageOf(files[""], random));
        }),
        ("zeros up to the end", static (files, random) => files[""].AsSpan(random.Next(files[""].Length)).Clear()),
        ("truncated", static (files, random) => files[""] = files[""][..random.Next(files[""].Length)]),
        ("no log", static (files, _) => files.Remove("-wal")),
        ("an older log", static (files, random) => (files[""], files["-wal"]) = (files["closed"], files[$"{random.Next(OlderSnapshots)}-wal"])),
        ("a newer log", static (files, random) => files[""] = files[$"{random.Next(OlderSnapshots)}"]),
        ("wrong bits in the log", static (files, random) => FlipBits(files["-wal"], random)),
    ];

    [Fact]
    public async Task A_server_opens_a_damaged_database_and_gives_no_gift_twice()
    {
        var outcomes = await DamageMany(seed: 1, 3 * damages.Length);
        Assert.Equal(3 * damages.Length, outcomes.Count);
        Assert.All(outcomes, static outcome => Assert.True(outcome.Problem == "", $"{outcome.Seed}, {outcome.Damage}: {outcome.Problem}"));
    }

    /// <summary>Prints a table of the results for each kind of damage. Returns the exit code.</summary>
    internal static async Task<int> Print(int seed, int times)
    {
        var outcomes = await DamageMany(seed, times);
        foreach (var outcome in outcomes.Where(static outcome => outcome.Problem != ""))
            Console.WriteLine($"damage {outcome.Seed}, {outcome.Damage}: {outcome.Problem}");
        int due = (await history.Value).Due.Values.Sum(static gifts => gifts.Count);
        Console.WriteLine($"{"", -25}{"opened", 12}{"problems", 10}{"known", 10}{"save", 10}{"older save", 12}{"gifts", 10}");
        foreach (
            var damage in outcomes
                .GroupBy(static outcome => outcome.Damage)
                .OrderBy(static damage => Array.FindIndex(damages, other => other.Name == damage.Key))
        )
        {
            int files = damage.Count(),
                opened = damage.Count(static outcome => outcome.HasOpened),
                problems = damage.Count(static outcome => outcome.Problem != "");
            double players = files * PlayerCount,
                known = damage.Sum(static outcome => outcome.Known) / players,
                saves = damage.Sum(static outcome => outcome.Saves) / players,
                olderSaves = damage.Sum(static outcome => outcome.OlderSaves) / players,
                gifts = (double)damage.Sum(static outcome => outcome.Gifts) / files / due;
            Console.WriteLine($"{damage.Key, -25}{$"{opened}/{files}", 12}{problems, 10}{known, 10:P1}{saves, 10:P1}{olderSaves, 12:P1}{gifts, 10:P1}");
        }
        return outcomes.All(static outcome => outcome.Problem == "") ? 0 : 1;
    }

    static async Task<ConcurrentBag<Outcome>> DamageMany(int seed, int times)
    {
        const int Servers = 4;
        await history.Value;
        var outcomes = new ConcurrentBag<Outcome>();
        await Parallel.ForAsync(0, Servers, async (first, _) =>
        {
            var server = new DamageTests();
            for (int ownSeed = seed + first; ownSeed < seed + times; ownSeed += Servers)
            {
                var outcome = await server.DamageAndReopen(ownSeed);
                outcomes.Add(outcome);
                if (!outcome.HasOpened)
                    server = new();
            }
            server.Dispose();
        });
        return outcomes;
    }

    /// <summary>Damages the database, starts a server with it, and lets all players log in again, take their gifts and save.</summary>
    async Task<Outcome> DamageAndReopen(int seed)
    {
        var before = await history.Value;
        var random = new Random(seed);
        var (name, damage) = damages[seed % damages.Length];
        var files = (name.Contains("log") ? before.Killed : before.Closed).ToDictionary(file => file.Key, file => file.Value.ToArray());
        damage(files, random);
        // The backup may never have been made.
        if (random.Next(4) == 0)
            files.Remove(".copy");
        var outcome = new Outcome(seed, name);
        try
        {
            RestartWith(files);
        }
        catch (Exception e)
        {
            return outcome with { HasOpened = false, Problem = $"{e}" };
        }
        clock.Now = before.Now;
        var problems = new List<string>();
        var games = new List<Game>();
        await Try(before.Players, async player =>
        {
            var game = await LogInAgain(player);
            if (game.Tag != player.Tag)
                return;
            games.Add(game);
            string state = (await Post("state.load", login: game.Session))["data"]!["state"]?.ToJsonString() ?? "";
            if (state == player.State)
                outcome.Saves++;
            else if (state != "")
                outcome.OlderSaves++;
        });
        outcome.Known = games.Count;
        await Try(games, async game =>
        {
            var got = await FetchAll(game);
            var due = before.Due[game.Name];
            foreach (string gift in got.Intersect(game.Got).Except(due))
                problems.Add($"{game.Name} gets again: {gift}");
            outcome.Gifts += got.Intersect(due).Count();
            if (!await Save(game) && !await Save(game))
                problems.Add($"{game.Name} cannot save");
        });
        // Nobody has bought a gift for the clan since the restart, so no new one may arrive.
        clock.Now += TimeSpan.FromSeconds(1);
        await Try(games, async game =>
        {
            foreach (string gift in (await FetchAll(game)).Where(gift => gift.Contains("request@;99") && games.Exists(other => gift.Contains(other.Tag))))
                problems.Add($"{game.Name} gets a clan gift that nobody has bought since: {gift}");
        });

        return outcome with
        {
            Problem = string.Join("\n", problems.Concat(problems.Count > 0 ? log : [])),
        };

        async Task Try(List<Game> who, Func<Game, Task> what)
        {
            foreach (var game in who)
            {
                try
                {
                    await what(game);
                }
                catch (Exception e)
                {
                    problems.Add($"{game.Name}: {e}");
                }
            }
        }
    }

    void RestartWith(Dictionary<string, byte[]> files) =>
        Restart(() =>
        {
            log.Clear();
            foreach (string file in Directory.GetFiles(folder))
                File.Delete(file);
            foreach (string part in suffixes)
                if (files.TryGetValue(part, out byte[]? content))
                    File.WriteAllBytes(DatabaseFile + part, content);
        });

    /// <summary>Lets the players play from a Wednesday to a Friday. Each takes only about half of the gifts that they could get.</summary>
    async Task<History> PlaySomeDays()
    {
        var random = new Random(1);
        clock.Now = new(2030, 6, 19, 9, 0, 0, TimeSpan.Zero);
        var players = new List<Game>();
        for (int i = 0; i < PlayerCount; i++)
        {
            var login = await LogIn($"phone {i}", $""","country":{random.Next(240)}""");
            players.Add(new($"phone {i}", login.Tag, login.Token) { Session = login.Session });
        }
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", players[0].Session))["data"]!["clantag"]!;
        foreach (var player in players)
        {
            await Post("social.saveusernick", $$"""{"nick":"{{player.Name}}","country":{{random.Next(240)}}}""", player.Session);
            if (player != players[0] && random.Next(3) > 0)
                await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session);
            await Befriend(new(player.Tag, player.Token, player.Session, ""), [.. players.Where(_ => random.Next(2) == 0).Select(other => other.Tag), "GRETA"]);
            player.Inviter = players[random.Next(PlayerCount)].Tag;
        }
        Dictionary<string, byte[]> closed = [];
        var snapshots = new List<Dictionary<string, byte[]>>();
        using var reader = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false");
        for (int hours = 0; hours < 56; hours += 8)
        {
            if (hours == 48)
            {
                // What happens from now on is in no backup.
                Restart(() => File.Delete(DatabaseFile + ".copy"));
                await WaitUntil(() => File.Exists(DatabaseFile + ".copy"));
                // While this transaction reads, no checkpoint can move later changes from the log into the file, however slow the computer is.
                reader.Open();
                using var begin = new SqliteCommand("BEGIN; SELECT count(*) FROM player", reader);
                begin.ExecuteScalar();
            }
            foreach (var player in players)
            {
                // The restart empties the log. The less the copied log contains, the more tables stay unchanged if it is applied to another database.
                bool isSnapshot = hours / 8 < OlderSnapshots && player == players[hours / 8];
                if (isSnapshot)
                    Restart();
                await Post("social.remotetrigger", """{"triggertype":1}""", player.Session);
                await Post("social.remotetrigger", """{"triggertype":2}""", player.Session);
                await Post(
                    "mails.sendorrequestlife",
                    $$"""{"to":{{Json([.. players.Select(other => other.Tag)])}},"msgtype":{{random.Next(2)}}}""",
                    player.Session
                );
                await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", player.Session);
                player.Gifts += random.Next(8) / 7;
                if (random.Next(2) == 0)
                    player.Got.AddRange(await FetchAll(player, random));
                player.Stars += random.Next(200);
                Assert.True(await Save(player));
                if (isSnapshot)
                    snapshots.Add(ReadFiles());
            }
            clock.Now += TimeSpan.FromHours(8);
        }
        var killed = ReadFiles();
        reader.Close();
        Restart(() => closed = ReadFiles());
        killed["closed"] = closed[""];
        foreach (var (turn, files) in snapshots.Index())
            (killed[$"{turn}"], killed[$"{turn}-wal"]) = (files[""], files["-wal"]);
        // The gifts that each player can still get.
        var due = new Dictionary<string, List<string>>();
        foreach (var player in players)
            due[player.Name] = await FetchAll(await LogInAgain(player));
        return new(killed, closed, clock.Now, players, due);
    }

    // Reads the write-ahead log first, because a checkpoint may move its content into the database file meanwhile.
    Dictionary<string, byte[]> ReadFiles() =>
        suffixes
            .Reverse()
            .Where(part => File.Exists(DatabaseFile + part))
            .ToDictionary(
                part => part,
                part =>
                {
                    using var file = new FileStream(DatabaseFile + part, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
                    byte[] content = new byte[file.Length];
                    file.ReadExactly(content);
                    return content;
                }
            );

    async Task<Game> LogInAgain(Game player)
    {
        var login = await LogIn(player.Name, $""","usertag":"{player.Tag}","token":"{player.Token}" """);
        return player with
        {
            Tag = login.Tag,
            Session = login.Session,
            LastGrant = login.Tag == player.Tag ? player.LastGrant : 0,
            LastLetter = login.Tag == player.Tag ? player.LastLetter : 0,
        };
    }

    /// <summary>
    /// Takes all gifts that the server gives. With a random generator, takes only about half of them. Returns what brought them, but leaves out gifts that
    /// the server sends without being asked.
    /// </summary>
    async Task<List<string>> FetchAll(Game player, Random? random = null)
    {
        var got = new List<string>();
        await Ask("state.check", "{}");
        foreach (var mail in (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray())
        {
            await Ask(
                "mails.acceptlifeorliferequest",
                $$"""{"mailindex":[{{mail!["id"]}}],"incominglife":true}""",
                $"mail {mail["from"]} {mail["subject"]} {mail["msgtype"]} {mail["timecreate"]}"
            );
        }
        var profile = (await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player.Session))["data"]!;
        if ((string)profile["clantag"]! is not "" and var clan)
        {
            foreach (
                var message in (await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", player.Session))["data"]!["arrclanchatmsg"]!.AsArray()
            )
            {
                string[] content = ((string)message!["msgcontent"]!).Split("@@");
                string? request = content.FirstOrDefault(static pair => pair.StartsWith("request@;"));
                if (request == null)
                    continue;
                string time = (string)message["timestamp"]!;
                await Ask("social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{time}}"}""", $"clan {time} {content[0]} {request}");
            }
        }
        foreach (int claim in (int[])[5, 6])
            await Ask("social.remotetrigger", $$"""{"triggertype":{{claim}}}""");
        await Ask("invite.claimreward", $$"""{"inviteUseId":"{{player.Inviter}}"}""");
        return got;

        async Task Ask(string path, string body, string what = "")
        {
            if (random?.Next(2) == 0)
                return;
            if (random != null)
                clock.Now += TimeSpan.FromSeconds(1);
            var answer = await Post(path, body, player.Session, player.LastGrant, player.LastLetter);
            var gifts = answer["grants"]!.AsArray().Where(gift => (long)gift!["number"]! > player.LastGrant).ToList();
            if (gifts.Count == 0)
                return;
            player.LastGrant = (long)gifts[^1]!["number"]!;
            if (gifts.FindLast(static gift => gift!["gifts"] != null) is { } letter)
                player.LastLetter = (long)letter["number"]!;
            if (path == "state.check")
                return;
            got.Add(what != "" ? what : $"{path} {((string?)answer["data"]!["tagstring"])?.Split('_')[0]}");
        }
    }

    /// <summary>Saves as games do: if the server refuses the save, the next one is based on the save that the server has.</summary>
    async Task<bool> Save(Game player)
    {
        string state = JsonSerializer.Serialize(
            new
            {
                progressData = new { player.LastGrant, MaxMatch3Level = player.Stars / 100 + 1 },
                slotsDataLT = new { levelPoints = player.Stars * 5 },
                tournamentData = new { star = new { collected = player.Stars }, clan = new { collected = player.Stars } },
                iapData = new { IAPHistory = new { _itemsList = new[] { new { ProductKey = "team_gift", PurchaseCount = player.Gifts } } } },
                rest = new string((char)('a' + player.Stars % 26), 3000 + player.Stars * 5),
            }
        );
        var answer = await Post("state.save", $$"""{"state":{{state}},"previous":{{player.Date}}}""", player.Session);
        if (Status(answer) == "ok")
        {
            (player.State, player.Date) = (state, (string)answer["data"]!["date"]!);
            return true;
        }
        var copy = (await Post("state.load", login: player.Session))["data"]!;
        if (copy["state"] != null)
            player.Date = (string)copy["date"]!;
        return false;
    }

    static void FlipBits(byte[] file, Random random)
    {
        for (int i = 0; i < 20; i++)
            file[random.Next(file.Length)] ^= (byte)(1 << random.Next(8));
    }

    static Span<byte> PageOf(byte[] file, Random random) => file.AsSpan(random.Next(file.Length / PageSize) * PageSize, PageSize);

    /// <summary>The result for one damaged database. <see cref="Known"/>, <see cref="Saves"/> and <see cref="OlderSaves"/> count players.</summary>
    sealed record Outcome(int Seed, string Damage)
    {
        public string Problem { get; init; } = "";

        public bool HasOpened { get; init; } = true;

        public int Known { get; set; }

        public int Saves { get; set; }

        public int OlderSaves { get; set; }

        /// <summary>How many of the gifts that the players could still get have arrived.</summary>
        public int Gifts { get; set; }
    }

    /// <summary>The files of the server after some days, and what its players have and can still get.</summary>
    /// <param name="Killed">
    /// The files after the server was killed, by their suffixes. "closed" is the database after a regular end, "0" and "0-wal" are the first older copy of the
    /// database and its log, and so on.
    /// </param>
    /// <param name="Closed">The files after a regular end of the server.</param>
    /// <param name="Due">What can still bring a gift to each player. Letters that one sender has sent in the same second look the same.</param>
    sealed record History(
        Dictionary<string, byte[]> Killed,
        Dictionary<string, byte[]> Closed,
        DateTimeOffset Now,
        List<Game> Players,
        Dictionary<string, List<string>> Due
    );

    /// <summary>The game on a player's computer.</summary>
    sealed record Game(string Name, string Tag, string Token)
    {
        public string Session { get; set; } = "";

        public string Inviter { get; set; } = "";

        public long LastGrant { get; set; }

        public long LastLetter { get; set; }

        /// <summary>What has brought a gift to the player, as <see cref="FetchAll"/> returns it.</summary>
        public List<string> Got { get; } = [];

        public int Stars { get; set; }

        public int Gifts { get; set; }

        public string State { get; set; } = "";

        public string Date { get; set; } = "0";
    }
}
