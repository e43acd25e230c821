using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

/// <summary>
/// Random test of players who spend weeks in clans: they found, join and leave them, help each other, send letters, compete, and begin new games. Some answers
/// get lost, and the server crashes. Everything that the players are given or win reaches them exactly once, and nobody loses their place in a tournament that
/// has ended. Long runs: <c>dotnet run --project tests -- clans 1 300</c>.
/// </summary>
public sealed class ClanLifeTests : ServerTest
{
    const int Players = 8,
        Steps = 250;

    const string Letter = "FacebookGifts",
        LetterFromFair = "letter",
        Prize = "prize";

    readonly List<string> story = [];
    readonly Player[] players = new Player[Players];
    Random random = null!;
    int newcomers;

    [Fact]
    public Task Everything_that_players_in_clans_send_and_win_arrives_exactly_once() => Parallel.ForAsync(1, 5, static async (seed, _) =>
        {
            using var life = new ClanLifeTests();
            await life.Live(seed);
        });

    internal async Task Live(int seed)
    {
        random = new(seed);
        for (int i = 0; i < Players; i++)
            players[i] = await Come();
        for (int step = 0; step < Steps; step++)
            await Act(random.Next(Players));
        // Lets the last tournaments end.
        await Wait(TimeSpan.FromDays(7));
        foreach (var player in players)
        {
            for (int cup = 0; cup < 2; cup++)
                while (await Claim(player, cup)) { }
            while (await OpenLetters(player)) { }
            player.IsOnline = true;
            await Ask(player, "state.check");
            foreach (string gift in player.Owed.Concat(player.Received).Distinct())
            {
                int owed = player.Owed.Count(one => one == gift),
                    received = player.Received.Count(one => one == gift);
                Check(owed == received, $"{player.Name} has {received} {gift} instead of {owed}");
            }
        }
        foreach (var player in players)
        foreach (var other in players)
            Check(
                player.Sent.Count(letter => letter.To == other.Login.Tag) == other.Letters.Values.Count(letter => letter == (player.Login.Tag, 1)),
                $"letters from {player.Name} to {other.Name} were lost or doubled"
            );
        Check(!log.Exists(static line => line.Contains("internal error")), string.Join('\n', log));
    }

    async Task Act(int index)
    {
        var player = players[index];
        // The answers to some requests get lost.
        player.IsOnline = random.Next(8) > 0;
        var other = players[random.Next(Players)];
        switch (random.Next(20))
        {
            case 0 or 1 or 2:
                await Wait(TimeSpan.FromMinutes(random.Next(1, 2000)));
                break;
            case 3:
                await Ask(player, "social.clancreate", """{"claninfo":{"name":"Moles"}}""");
                break;
            case 4 or 5:
                await Ask(player, "social.clanjoinleft", $$"""{"clantag":"{{await ClanOf(other)}}","join":true}""");
                break;
            case 6 when random.Next(2) == 0:
                await Ask(player, "social.clanjoinleft", """{"join":false}""");
                break;
            case 7 when random.Next(2) == 0:
                await Ask(player, "social.clanmembermanage", $$"""{"clantag":"{{await ClanOf(player)}}","usertag":"{{other.Login.Tag}}"}""");
                break;
            case 8:
                await Ask(player, "social.postclanchatmsg", $$"""{"clantag":"{{await ClanOf(player)}}","msgtype":1}""");
                break;
            case 9 or 10:
                await Help(player);
                break;
            case 11:
                player.Gifts++;
                await Save(player);
                break;
            case 12 or 13 when other != player:
                await Ask(player, "mails.sendorrequestlife", $$"""{"to":["{{other.Login.Tag}}"],"msgtype":1}""");
                player.Sent.Add((other.Login.Tag, clock.Now.Date));
                break;
            case 14:
                await OpenLetters(player);
                break;
            case 15 or 16 or 17:
                foreach (int trigger in (int[])[1, 2])
                    await Ask(player, "social.remotetrigger", $$"""{"triggertype":{{trigger}}}""");
                player.Collected += random.Next(1, 200);
                await Save(player);
                break;
            case 18:
                await Claim(player, random.Next(2));
                break;
            case 19 when random.Next(4) == 0:
                await Ask(player, "data.remove");
                players[index] = await Come();
                break;
            case 19 when random.Next(4) == 0:
                story.Add("the server crashes");
                Kill();
                break;
        }
    }

    async Task<Player> Come()
    {
        string name = $"player {newcomers++}";
        return new(name, await LogIn(name));
    }

    async Task Wait(TimeSpan time)
    {
        clock.Now += time;
        story.Add($"{clock.Now:ddd dd MMM HH:mm}");
        foreach (var player in players)
            for (int cup = 0; cup < 2; cup++)
                await FindResult(player, cup);
    }

    /// <summary>Returns the player's place in a tournament that has ended, the first being 0. Null if there is none whose prize they have not taken yet.</summary>
    /// <param name="cup">0 for the tournament of players, 1 for that of clans.</param>
    async Task<int?> FindResult(Player player, int cup)
    {
        var state = (await Post("social.remotetrigger", $$"""{"triggertype":{{3 + cup}}}""", player.Login.Session))["data"]!;
        if ((int)state["tagint"]! != 3)
            return null;
        string[] result = ((string)state["tagstring"]!).Split('_');
        int place = int.Parse(result[1]);
        // Others may delete their data, so that the player moves up.
        Check(place <= player.Places.GetValueOrDefault(result[0], place), $"{player.Name} has lost a place in round {result[0]}");
        return player.Places[result[0]] = place;
    }

    async Task<bool> Claim(Player player, int cup)
    {
        if (await FindResult(player, cup) is not { } place)
            return false;
        if (place < (cup == 0 ? 10 : 5))
            player.Owed.Add(Prize);
        await Ask(player, "social.remotetrigger", $$"""{"triggertype":{{5 + cup}}}""");
        return true;
    }

    async Task<bool> OpenLetters(Player player)
    {
        var letters = (await Ask(player, "mails.fetchlist"))!.AsArray();
        foreach (var letter in letters)
        {
            player.Letters.Add((long)letter!["id"]!, ((string)letter["from"]!, (int)letter["msgtype"]!));
            player.Owed.Add((string)letter["socialref"]! == "admin" ? LetterFromFair : Letter);
        }
        await Ask(
            player,
            "mails.acceptlifeorliferequest",
            $$"""{"mailindex":[{{string.Join(',', letters.Select(static one => one!["id"]))}}],"incominglife":true}"""
        );
        return letters.Count > 0;
    }

    // Answers all messages in the clan. The server refuses those that the player has answered before.
    async Task Help(Player player)
    {
        string clan = await ClanOf(player);
        if (await Ask(player, "social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""") is not { } chat)
            return;
        foreach (var message in chat["arrclanchatmsg"]!.AsArray().Where(static one => ((string)one!["msgcontent"]!).Contains("request@;")))
        {
            if (await Ask(player, "social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{message!["timestamp"]}}"}""") == null)
                continue;
            const int maxPaidHelpsPerDay = 10;
            if (((string)message["msgcontent"]!).Contains("request@;99"))
                player.Owed.Add("ClanGift");
            else if (player.Helps.Count(time => time >= clock.Now.AddDays(-1)) < maxPaidHelpsPerDay)
            {
                player.Owed.Add("ClanHelp");
                player.Helps.Add(clock.Now);
            }
        }
    }

    async Task Save(Player player)
    {
        string cup = $$"""{"collected":{{player.Collected}} }""",
            bought = $$"""{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":{{player.Gifts}} }]} }""",
            state = $$"""{"progressData":{"LastGrant":{{player.LastGrant}} },"tournamentData":{"star":{{cup}},"clan":{{cup}} },"iapData":{{bought}} }""";
        player.Saved = (string)(await Ask(player, "state.save", $$"""{"state":{{state}},"previous":{{player.Saved}} }"""))!["date"]!;
    }

    async Task<string> ClanOf(Player player) =>
        (string)(await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Login.Tag}}"}""", player.Login.Session))["data"]!["clantag"]!;

    /// <summary>Sends a request and takes the gifts in the answer, unless the answer gets lost. Returns null if the server refuses the request.</summary>
    async Task<JsonNode?> Ask(Player player, string path, string body = "{}")
    {
        var answer = await Post(path, body, player.Login.Session, player.LastGrant);
        story.Add($"{player.Name}: {path} {body} {Status(answer)}{(player.IsOnline ? "" : ", lost")}");
        foreach (var grant in player.IsOnline ? answer["grants"]?.AsArray() ?? [] : [])
        {
            if ((long)grant!["number"]! <= player.LastGrant)
                continue;
            player.LastGrant = (long)grant["number"]!;
            string pack = (string?)grant["pack"] ?? LetterFromFair;
            // Leaves out the extra prizes for the best members of a clan.
            if (!pack.StartsWith("ClanTourPersonal"))
                player.Received.Add(pack.Contains("Tour") ? Prize : pack);
        }
        return Status(answer) == "ok" ? answer["data"] ?? new JsonObject() : null;
    }

    void Check(bool holds, string problem) => Assert.True(holds, $"{problem}\n{string.Join('\n', story.TakeLast(40))}");

    sealed class Player(string name, Login login)
    {
        public string Name => name;

        public Login Login => login;

        /// <summary>Whether answers reach the player's game.</summary>
        public bool IsOnline { get; set; } = true;

        public long LastGrant { get; set; }

        public string Saved { get; set; } = "0";

        /// <summary>Stars and shields that the player has ever collected.</summary>
        public int Collected { get; set; }

        /// <summary>Gifts that the player has bought for clans.</summary>
        public int Gifts { get; set; }

        public List<string> Owed { get; } = [];

        public List<string> Received { get; } = [];

        /// <summary>When the player got coins for helping.</summary>
        public List<DateTimeOffset> Helps { get; } = [];

        /// <summary>To whom the player has sent a letter on which day.</summary>
        public HashSet<(string To, DateTime Day)> Sent { get; } = [];

        /// <summary>The sender and the type of each letter that the player has found, by its id.</summary>
        public Dictionary<long, (string From, int Type)> Letters { get; } = [];

        /// <summary>The player's places in tournaments that have ended, by their rounds.</summary>
        public Dictionary<string, int> Places { get; } = [];
    }
}
