using System.Collections.Concurrent;
using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

/// <summary>
/// The records of a server on which people have played for some days are hurt in all ways that disks know, and a server opens them. Everybody
/// comes back, fetches whatever he can get, and plays on.
/// Long runs: <c>dotnet run --project tests -- damage 1 1000</c>.
/// </summary>
public sealed class DamageTests : ServerTest
{
    const int Players = 8, Page = 4096;

    /// <summary>One player's turn of each round before the last, of which there is a log.</summary>
    const int OlderTurns = 6;

    static readonly string[] parts = ["", "-wal", ".copy"];

    static readonly Lazy<Task<Life>> life = new(async () =>
    {
        using var server = new DamageTests();
        return await server.Play();
    });

    /// <summary>What can happen to records. Each is told what there is, by the end of the file's name.</summary>
    static readonly (string Name, Action<Dictionary<string, byte[]>, Random> Do)[] harms =
    [
        ("20 wrong bits", static (files, random) => FlipBits(files[""], random)),
        ("a page of zeros", static (files, random) => PageOf(files[""], random).Clear()),
        ("pages of noise", static (files, random) =>
        {
            for (int i = random.Next(1, 6); i > 0; i--) random.NextBytes(PageOf(files[""], random));
        }),
        ("zeros from somewhere on", static (files, random) => files[""].AsSpan(random.Next(files[""].Length)).Clear()),
        ("cut short", static (files, random) => files[""] = files[""][..random.Next(files[""].Length)]),
        ("no log", static (files, _) => files.Remove("-wal")),
        ("the log of another day", static (files, random) => (files[""], files["-wal"]) = (files["closed"], files[$"{random.Next(OlderTurns)}-wal"])),
        ("a log of later records", static (files, random) => files[""] = files[$"{random.Next(OlderTurns)}"]),
        ("wrong bits in the log", static (files, random) => FlipBits(files["-wal"], random)),
    ];

    [Fact]
    public async Task Whatever_happens_to_the_records_they_open_and_give_nothing_twice()
    {
        var ends = await LiveOften(seed: 1, 3 * harms.Length);
        Assert.Equal(3 * harms.Length, ends.Count);
        Assert.All(ends, static end => Assert.True(end.Problem == "", $"{end.Seed}, {end.Harm}: {end.Problem}"));
    }

    /// <summary>Says how it ended for each kind of harm.</summary>
    internal static async Task<int> Print(int seed, int times)
    {
        var ends = await LiveOften(seed, times);
        foreach (var end in ends.Where(static end => end.Problem != "")) Console.WriteLine($"damage {end.Seed}, {end.Harm}: {end.Problem}");
        int due = (await life.Value).Due.Values.Sum(static gifts => gifts.Count);
        Console.WriteLine($"{"",-25}{"opened",12}{"problems",10}{"known",10}{"save",10}{"older save",12}{"gifts",10}");
        foreach (var harm in ends.GroupBy(static end => end.Harm).OrderBy(static harm => Array.FindIndex(harms, other => other.Name == harm.Key)))
        {
            int files = harm.Count(), players = files * Players;
            Console.WriteLine($"{harm.Key,-25}{$"{harm.Count(static end => end.HasOpened)}/{files}",12}{harm.Count(static end => end.Problem != ""),10}"
                + $"{(double)harm.Sum(static end => end.Known) / players,10:P1}{(double)harm.Sum(static end => end.Saves) / players,10:P1}"
                + $"{(double)harm.Sum(static end => end.OlderSaves) / players,12:P1}{(double)harm.Sum(static end => end.Gifts) / files / due,10:P1}");
        }
        return ends.All(static end => end.Problem == "") ? 0 : 1;
    }

    static async Task<ConcurrentBag<End>> LiveOften(int seed, int times)
    {
        const int Servers = 4;
        await life.Value;
        var ends = new ConcurrentBag<End>();
        await Parallel.ForAsync(0, Servers, async (first, _) =>
        {
            var server = new DamageTests();
            for (int own = seed + first; own < seed + times; own += Servers)
            {
                var end = await server.Live(own);
                ends.Add(end);
                if (!end.HasOpened) server = new();
            }
            server.Dispose();
        });
        return ends;
    }

    /// <summary>Hurts the records, and lets everybody come back.</summary>
    async Task<End> Live(int seed)
    {
        var before = await life.Value;
        var random = new Random(seed);
        var (name, harm) = harms[seed % harms.Length];
        var files = (name.Contains("log") ? before.Killed : before.Closed).ToDictionary(file => file.Key, file => file.Value.ToArray());
        harm(files, random);
        // It may never have been made.
        if (random.Next(4) == 0) files.Remove(".copy");
        var end = new End(seed, name);
        try { Open(files); }
        catch (Exception e) { return end with { HasOpened = false, Problem = $"{e}" }; }
        clock.Now = before.Now;
        var problems = new List<string>();
        var games = new List<Game>();
        await Try(before.Players, async player =>
        {
            var game = await ComeBack(player);
            if (game.Tag != player.Tag) return;
            games.Add(game);
            string state = (await Post("state.load", login: game.Session))["data"]!["state"]?.ToJsonString() ?? "";
            if (state == player.State) end.Saves++;
            else if (state != "") end.OlderSaves++;
        });
        end.Known = games.Count;
        await Try(games, async game =>
        {
            var got = await FetchAll(game);
            var due = before.Due[game.Name];
            foreach (string gift in got.Intersect(game.Got).Except(due)) problems.Add($"{game.Name} gets once more: {gift}");
            end.Gifts += got.Intersect(due).Count();
            if (!await Save(game) && !await Save(game)) problems.Add($"{game.Name} cannot save");
        });
        // Nobody has bought anything since.
        clock.Now += TimeSpan.FromSeconds(1);
        await Try(games, async game =>
        {
            foreach (string gift in (await FetchAll(game)).Where(gift => gift.Contains("request@;99") && games.Exists(other => gift.Contains(other.Tag))))
                problems.Add($"{game.Name} gets what lay in the clan already: {gift}");
        });

        return end with { Problem = string.Join("\n", problems.Concat(problems.Count > 0 ? log : [])) };

        async Task Try(List<Game> who, Func<Game, Task> what)
        {
            foreach (var game in who)
            {
                try { await what(game); }
                catch (Exception e) { problems.Add($"{game.Name}: {e}"); }
            }
        }
    }

    void Open(Dictionary<string, byte[]> files) => Restart(() =>
    {
        log.Clear();
        foreach (string file in Directory.GetFiles(folder)) File.Delete(file);
        foreach (string part in parts)
            if (files.TryGetValue(part, out byte[]? content)) File.WriteAllBytes(DatabaseFile + part, content);
    });

    /// <summary>Some days at the fair, from a Wednesday to a Friday. Each does half of what he could.</summary>
    async Task<Life> Play()
    {
        var random = new Random(1);
        clock.Now = new(2030, 6, 19, 9, 0, 0, TimeSpan.Zero);
        var players = new List<Game>();
        for (int i = 0; i < Players; i++)
        {
            var login = await LogIn($"phone {i}", $""","country":{random.Next(240)}""");
            players.Add(new($"phone {i}", login.Tag, login.Token) { Session = login.Session });
        }
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", players[0].Session))["data"]!["clantag"]!;
        foreach (var player in players)
        {
            await Post("social.saveusernick", $$"""{"nick":"{{player.Name}}","country":{{random.Next(240)}}}""", player.Session);
            if (player != players[0] && random.Next(3) > 0) await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session);
            await Befriend(new(player.Tag, player.Token, player.Session, ""), [.. players.Where(_ => random.Next(2) == 0).Select(other => other.Tag), "GRETA"]);
            player.Inviter = players[random.Next(Players)].Tag;
        }
        Dictionary<string, byte[]> closed = [];
        var older = new List<Dictionary<string, byte[]>>();
        using var reader = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false");
        for (int hours = 0; hours < 56; hours += 8)
        {
            if (hours == 48)
            {
                // What happens from now on is in no copy.
                Restart(() => File.Delete(DatabaseFile + ".copy"));
                await WaitUntil(() => File.Exists(DatabaseFile + ".copy"));
                // As long as somebody reads, nothing that comes now moves from the log into the file, however slow the computer is.
                reader.Open();
                using var begin = new SqliteCommand("BEGIN; SELECT count(*) FROM player", reader);
                begin.ExecuteScalar();
            }
            foreach (var player in players)
            {
                // The less there is in a log, the more tables it leaves as they are.
                bool isTaken = hours / 8 < OlderTurns && player == players[hours / 8];
                if (isTaken) Restart();
                await Post("social.remotetrigger", """{"triggertype":1}""", player.Session);
                await Post("social.remotetrigger", """{"triggertype":2}""", player.Session);
                await Post("mails.sendorrequestlife", $$"""{"to":{{Json([.. players.Select(other => other.Tag)])}},"msgtype":{{random.Next(2)}}}""", player.Session);
                await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", player.Session);
                player.Gifts += random.Next(8) / 7;
                if (random.Next(2) == 0) player.Got.AddRange(await FetchAll(player, random));
                player.Stars += random.Next(200);
                Assert.True(await Save(player));
                if (isTaken) older.Add(Take());
            }
            clock.Now += TimeSpan.FromHours(8);
        }
        var killed = Take();
        reader.Close();
        Restart(() => closed = Take());
        killed["closed"] = closed[""];
        foreach (var (turn, files) in older.Index())
            (killed[$"{turn}"], killed[$"{turn}-wal"]) = (files[""], files["-wal"]);
        // What they may still fetch.
        var due = new Dictionary<string, List<string>>();
        foreach (var player in players) due[player.Name] = await FetchAll(await ComeBack(player));
        return new(killed, closed, clock.Now, players, due);
    }

    // The log first: what it holds may move into the file meanwhile.
    Dictionary<string, byte[]> Take() => parts.Reverse().Where(part => File.Exists(DatabaseFile + part)).ToDictionary(part => part, part =>
    {
        using var file = new FileStream(DatabaseFile + part, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        byte[] content = new byte[file.Length];
        file.ReadExactly(content);
        return content;
    });

    async Task<Game> ComeBack(Game player)
    {
        var login = await LogIn(player.Name, $""","usertag":"{player.Tag}","token":"{player.Token}" """);
        return player with { Tag = login.Tag, Session = login.Session, LastGrant = login.Tag == player.Tag ? player.LastGrant : 0, LastLetter = login.Tag == player.Tag ? player.LastLetter : 0 };
    }

    /// <summary>Takes whatever the server gives, and says what brought it. With chance only half of it.</summary>
    async Task<List<string>> FetchAll(Game player, Random? random = null)
    {
        var got = new List<string>();
        await Ask("state.check", "{}");
        foreach (var mail in (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray())
        {
            await Ask("mails.acceptlifeorliferequest", $$"""{"mailindex":[{{mail!["id"]}}],"incominglife":true}""",
                $"mail {mail["from"]} {mail["subject"]} {mail["msgtype"]} {mail["timecreate"]}");
        }
        var profile = (await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player.Session))["data"]!;
        if ((string)profile["clantag"]! is not "" and var clan)
        {
            foreach (var message in (await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", player.Session))["data"]!["arrclanchatmsg"]!.AsArray())
            {
                string[] content = ((string)message!["msgcontent"]!).Split("@@");
                string? request = content.FirstOrDefault(static pair => pair.StartsWith("request@;"));
                if (request == null) continue;
                string time = (string)message["timestamp"]!;
                await Ask("social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{time}}"}""", $"clan {time} {content[0]} {request}");
            }
        }
        foreach (int claim in (int[])[5, 6]) await Ask("social.remotetrigger", $$"""{"triggertype":{{claim}}}""");
        await Ask("invite.claimreward", $$"""{"inviteUseId":"{{player.Inviter}}"}""");
        return got;

        async Task Ask(string path, string body, string what = "")
        {
            if (random?.Next(2) == 0) return;
            if (random != null) clock.Now += TimeSpan.FromSeconds(1);
            var answer = await Post(path, body, player.Session, player.LastGrant, player.LastLetter);
            var gifts = answer["grants"]!.AsArray().Where(gift => (long)gift!["number"]! > player.LastGrant).ToList();
            if (gifts.Count == 0) return;
            player.LastGrant = (long)gifts[^1]!["number"]!;
            if (gifts.FindLast(static gift => gift!["gifts"] != null) is { } letter) player.LastLetter = (long)letter["number"]!;
            if (path == "state.check") return;
            got.Add(what != "" ? what : $"{path} {((string?)answer["data"]!["tagstring"])?.Split('_')[0]}");
        }
    }

    /// <summary>As games do: if another save came between, they look at it and go on from there.</summary>
    async Task<bool> Save(Game player)
    {
        string state = JsonSerializer.Serialize(new
        {
            progressData = new { player.LastGrant, MaxMatch3Level = player.Stars / 100 + 1 },
            slotsDataLT = new { levelPoints = player.Stars * 5 },
            tournamentData = new { star = new { collected = player.Stars }, clan = new { collected = player.Stars } },
            iapData = new { IAPHistory = new { _itemsList = new[] { new { ProductKey = "team_gift", PurchaseCount = player.Gifts } } } },
            rest = new string((char)('a' + player.Stars % 26), 3000 + player.Stars * 5),
        });
        var answer = await Post("state.save", $$"""{"state":{{state}},"previous":{{player.Date}}}""", player.Session);
        if (Status(answer) == "ok")
        {
            (player.State, player.Date) = (state, (string)answer["data"]!["date"]!);
            return true;
        }
        var copy = (await Post("state.load", login: player.Session))["data"]!;
        if (copy["state"] != null) player.Date = (string)copy["date"]!;
        return false;
    }

    static void FlipBits(byte[] file, Random random)
    {
        for (int i = 0; i < 20; i++) file[random.Next(file.Length)] ^= (byte)(1 << random.Next(8));
    }

    static Span<byte> PageOf(byte[] file, Random random) => file.AsSpan(random.Next(file.Length / Page) * Page, Page);

    /// <summary>How it ended, and for how many players.</summary>
    sealed record End(int Seed, string Harm)
    {
        public string Problem { get; init; } = "";

        public bool HasOpened { get; init; } = true;

        public int Known { get; set; }

        public int Saves { get; set; }

        public int OlderSaves { get; set; }

        /// <summary>Of those that waited for them.</summary>
        public int Gifts { get; set; }
    }

    /// <param name="Killed">The records of a server that was killed, and with them a log.</param>
    /// <param name="Closed">Those of one that was closed.</param>
    /// <param name="Due">What each may still fetch. Two letters of one moment look the same.</param>
    sealed record Life(
        Dictionary<string, byte[]> Killed, Dictionary<string, byte[]> Closed, DateTimeOffset Now, List<Game> Players, Dictionary<string, List<string>> Due);

    /// <summary>What a player's computer knows.</summary>
    sealed record Game(string Name, string Tag, string Token)
    {
        public string Session { get; set; } = "";

        public string Inviter { get; set; } = "";

        public long LastGrant { get; set; }

        public long LastLetter { get; set; }

        /// <summary>What has brought him something.</summary>
        public List<string> Got { get; } = [];

        public int Stars { get; set; }

        public int Gifts { get; set; }

        public string State { get; set; } = "";

        public string Date { get; set; } = "0";
    }
}
