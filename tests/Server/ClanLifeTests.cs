using System.Collections.Immutable;
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

/// <summary>
/// Random test of players who spend weeks in clans, some of them on two computers: they found, join and leave clans, help each other, send letters, compete,
/// and begin new games. Some answers get lost, the server crashes, and its operator restores backups. Everything that the players are given or win reaches them
/// exactly once, and what they collect counts. Long runs: <c>dotnet run --project tests -- clans 1 300</c>.
/// </summary>
public sealed class ClanLifeTests : ServerTest
{
    const int Players = 8,
        Steps = 250;

    const string Letter = "FacebookGifts",
        LetterFromFair = "letter",
        Prize = "prize";

    static readonly string[] packs = [Letter, LetterFromFair, Prize, "ClanGift", "ClanHelp"];

    readonly List<string> story = [];
    readonly Player[] players = new Player[Players];

    /// <summary>All saves that were ever sent to the server.</summary>
    readonly List<Save> sentSaves = [];

    /// <summary>The writer of each gift that anybody has seen in a clan, by its clan and time.</summary>
    readonly Dictionary<string, string> clanGifts = [];

    Random random = null!;
    int newcomers;
    (byte[] Database, DateTimeOffset Time)? backup;

    [Fact]
    public Task Everything_that_players_in_clans_send_and_win_arrives_exactly_once() => Parallel.ForAsync(1, 3, static async (seed, _) =>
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
            player.IsOnline = true;
            foreach (var game in player.Games)
            {
                player.Game = game;
                await LookForNews(player);
            }
            for (int cup = 0; cup < 2; cup++)
                while (await Claim(player, cup)) { }
            while (await OpenLetters(player)) { }
            await LookForNews(player);
            foreach (string pack in packs)
            {
                int owed = player.Owed.Count(one => one.Pack == pack),
                    received = player.Game.Save.Received.Count(one => one == pack);
                Check(
                    received <= owed && received >= owed - player.Lost.GetValueOrDefault(pack),
                    $"{player.Name} has {received} {pack} instead of {owed}, {player.Lost.GetValueOrDefault(pack)} may be lost"
                );
            }
            Check(clanGifts.Values.Count(writer => player.Tags.Contains(writer)) <= player.Game.Save.Gifts, $"{player.Name} has given too much to clans");
        }
        foreach (var player in players)
        foreach (var (to, day) in player.Sent)
            if (players.FirstOrDefault(other => other.Tag == to) is { } other)
                Check(other.Letters.Count(letter => letter == (player.Tag, day)) == 1, $"a letter from {player.Name} to {other.Name} was lost or doubled");
        Check(!log.Exists(static line => line.Contains("internal error")), string.Join('\n', log));
    }

    async Task Act(int index)
    {
        var player = players[index];
        // The answers to some requests get lost.
        player.IsOnline = random.Next(8) > 0;
        player.Game = player.Games[random.Next(player.Games.Count)];
        await LookForNews(player);
        var other = players[random.Next(Players)];
        switch (random.Next(22))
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
                await Ask(player, "social.clanmembermanage", $$"""{"clantag":"{{await ClanOf(player)}}","usertag":"{{other.Tag}}"}""");
                break;
            case 8:
                await Ask(player, "social.postclanchatmsg", $$"""{"clantag":"{{await ClanOf(player)}}","msgtype":1}""");
                break;
            case 9 or 10:
                await Help(player);
                break;
            case 11:
                Play(player, static save => save with { Gifts = save.Gifts + 1 });
                await Send(player);
                break;
            case 12 or 13 when other != player:
                if (await Ask(player, "mails.sendorrequestlife", $$"""{"to":["{{other.Tag}}"],"msgtype":1}""") != null)
                    player.Sent.Add((other.Tag, clock.Now.Date));
                break;
            case 14:
                await OpenLetters(player);
                break;
            case 15 or 16 or 17:
                foreach (int trigger in (int[])[1, 2])
                    await Trigger(player, trigger);
                int symbols = random.Next(1, 200);
                Play(player, save => save with { Cups = [.. save.Cups.Select(cup => cup.Collect(clock.Now.ToUnixTimeSeconds(), symbols))] });
                await Send(player);
                break;
            case 18:
                await Claim(player, random.Next(2));
                break;
            case 19 when random.Next(4) == 0:
                await Ask(player, "data.remove", $$"""{"facebookid":"{{player.NetworkId}}"}""");
                players[index] = await Come();
                break;
            case 19 when random.Next(4) == 0:
                story.Add("the server crashes");
                Kill();
                break;
            // The player signs the guest book, and also plays on a second computer from now on.
            case 20 when random.Next(4) == 0 && player is { Games.Count: 1, IsOnline: true }:
                player.NetworkId = $"{++newcomers}";
                await LogIn(player);
                player.Games.Add(player.Game = new($"second computer of {player.Name}"));
                await LogIn(player);
                break;
            case 21 when random.Next(3) == 0:
                story.Add("the operator makes a backup");
                Restart(() => backup = (File.ReadAllBytes(DatabaseFile), clock.Now));
                break;
            case 21 when random.Next(3) == 0 && backup != null:
                await Restore();
                break;
        }
    }

    async Task<Player> Come()
    {
        var player = new Player($"player {++newcomers}");
        await LogIn(player);
        return player;
    }

    async Task LogIn(Player player)
    {
        var game = player.Game;
        string name = player.NetworkId == "" ? "" : $""","facebookid":"{player.NetworkId}","facebooktoken":"{player.Name}" """,
            nameless = game.HasName ? "false" : "true";
        var account = (
            await Post(
                "link.login.v3",
                $$"""{"devicesecret":"{{game.Computer}}","usertag":"{{game.Tag}}","token":"{{game.Token}}","nameless":{{nameless}}{{name}}}"""
            )
        )["data"]!;
        string tag = (string)account["usertag"]!;
        story.Add($"{player.Name} logs in on {game.Computer} as {tag}");
        game.Save = game.Save.SwitchAccount(tag, (long)account["taken"]!);
        (game.Tag, game.Token, game.Session, game.HasName) = (tag, (string)account["token"]!, $"Session {account["session"]}", name != "");
        player.Tags.Add(tag);
        await CompareSaves(player);
        await Send(player);
    }

    /// <summary>Continues with the server's copy of the save if it is newer, or if the player would miss more from it than from their own.</summary>
    async Task CompareSaves(Player player)
    {
        var game = player.Game;
        var copy = (await Post("state.load", login: game.Session))["data"]!;
        if (copy["state"] == null)
            return;
        var (local, server) = (game.Save, sentSaves[(int)copy["state"]!["number"]!]);
        bool hasAll = local.Moments.IsSupersetOf(server.Moments),
            isOlder = local.Moments.IsSubsetOf(server.Moments);
        var better = hasAll || (!isOlder && local.Value.CompareTo(server.Value) >= 0) ? local : server;
        story.Add($"{player.Name} continues with the {(better == local ? "local" : "server's")} save{(hasAll || isOlder ? "" : ", and gives up the other")}");
        game.Save = better with { Date = long.Parse((string)copy["date"]!), Moments = local.Moments.Union(server.Moments) };
    }

    async Task LookForNews(Player player)
    {
        if (await Ask(player, "state.check") is not { } news || !player.IsOnline)
            return;
        long saved = (long)news["saved"]!;
        if (saved > player.Game.Save.Date)
        {
            await CompareSaves(player);
            await Send(player);
            await Ask(player, "state.check");
        }
        else if (saved < player.Game.Save.Date)
            await Send(player);
        foreach (int trigger in (int[])[3, 4])
            await Trigger(player, trigger);
    }

    async Task Restore()
    {
        var (database, time) = backup!.Value;
        story.Add($"the operator restores the backup of {time:ddd dd MMM HH:mm}");
        Restart(() =>
        {
            DeleteDatabase();
            File.WriteAllBytes(DatabaseFile, database);
        });
        foreach (var player in players)
        {
            // If another result of the same tournament waits, the server cannot know that the player has taken a prize since then.
            foreach (var (cup, taken) in player.Prizes)
                if (taken > time && player.Games.Exists(game => game.Save.Cups[cup].HasResult))
                    player.Owe(Prize, $"again after {taken}");
            // What the player had not received yet may be lost, and also what they have received only in a version of their game that they give up later.
            var saves = player.Games.Select(static game => game.Save);
            foreach (string pack in packs)
                player.Lost[pack] = player.Owed.Count(one => one.Pack == pack) - saves.Min(save => save.Received.Count(one => one == pack));
            player.Sent.Clear();
            player.Letters.Clear();
            player.Places.Clear();
            player.Scores.Clear();
            foreach (var (round, start) in player.Starts)
                if (start.Since > time)
                    player.Starts.Remove(round);
            player.Helps.RemoveAll(help => help > time);
        }
    }

    async Task Wait(TimeSpan time)
    {
        clock.Now += time;
        story.Add($"{clock.Now:ddd dd MMM HH:mm}");
        foreach (var player in players)
            for (int cup = 0; cup < 2; cup++)
                if (await Observe(player, cup) is { } state && FindResult(player, state) != null)
                    await CheckScore(player, cup, (long)state["taglong"]!);
    }

    async Task<JsonNode?> Observe(Player player, int cup) =>
        (await Post("social.remotetrigger", $$"""{"triggertype":{{3 + cup}}}""", player.Game.Session))["data"];

    /// <summary>Notes what counts for the player in the running tournaments, now that the server has their save.</summary>
    async Task RecordScores(Player player, Save save)
    {
        for (int cup = 0; cup < 2; cup++)
        {
            if (await Observe(player, cup) is not { } state || (long)state["countsuntil"]! is not (> 0 and var end))
                continue;
            long start = (long)state["start"]!;
            var round = (player.Tag, end);
            if (!player.Starts.TryAdd(round, (start, clock.Now)))
                Check(
                    start <= player.Starts[round].Symbols,
                    $"{player.Name} has lost what they had collected in cup {cup} from {player.Starts[round]} to {start}"
                );
            player.Scores[round] = Math.Max(save.Cups[cup].Collected - start, 0);
        }
    }

    async Task CheckScore(Player player, int cup, long end)
    {
        if (!player.Scores.Remove((player.Tag, end), out long score))
            return;
        var (path, list) = cup == 0 ? ("social.personalrank", 12) : ("social.requestclanmemberlist", 11);
        var rows = (await Post(path, $$"""{"listtype":{{list}}}""", player.Game.Session))["data"]!["arrfriendinfo"]!.AsArray();
        long counted = (long)rows.First(row => (string)row!["usertag"]! == player.Tag)!["totalscore"]!;
        Check(counted == score, $"{player.Name} has {counted} instead of {score} in cup {cup}");
    }

    /// <summary>Returns the player's place in a tournament that has ended, the first being 0. Null if there is none whose prize they have not taken yet.</summary>
    (string Round, int Place)? FindResult(Player player, JsonNode? state)
    {
        if (state == null || (int)state["tagint"]! != 3)
            return null;
        string[] result = ((string)state["tagstring"]!).Split('_');
        int place = int.Parse(result[1]);
        // Others may delete their data, so that the player moves up.
        Check(place <= player.Places.GetValueOrDefault(result[0], place), $"{player.Name} has lost a place in round {result[0]}");
        player.Places[result[0]] = place;
        return (result[0], place);
    }

    /// <param name="cup">0 for the tournament of players, 1 for that of clans.</param>
    async Task<bool> Claim(Player player, int cup)
    {
        if (FindResult(player, await Trigger(player, 3 + cup)) is not var (round, place))
            return false;
        if (place < (cup == 0 ? 10 : 5))
        {
            player.Owe(Prize, round);
            player.Prizes.Add((cup, clock.Now));
        }
        await Trigger(player, 5 + cup);
        return true;
    }

    async Task<JsonNode?> Trigger(Player player, int trigger)
    {
        var state = await Ask(player, "social.remotetrigger", $$"""{"triggertype":{{trigger}}}""");
        if (state == null || !player.IsOnline)
            return state;
        var game = player.Game;
        int cup = (trigger - 1) % 2;
        game.Save = game.Save with { Cups = game.Save.Cups.SetItem(cup, game.Save.Cups[cup].Update(state)) };
        return state;
    }

    async Task<bool> OpenLetters(Player player)
    {
        if (await Ask(player, "mails.fetchlist") is not JsonArray letters)
            return false;
        foreach (var letter in letters)
        {
            string from = (string)letter!["from"]!;
            int type = (int)letter["msgtype"]!;
            bool isFromFair = (string)letter["socialref"]! == "admin";
            player.Owe(isFromFair ? LetterFromFair : Letter, $"{letter["timecreate"]} {from} {letter["id"]}");
            if (type == 1)
                player.Letters.Add((from, DateTimeOffset.FromUnixTimeSeconds(long.Parse((string)letter["timecreate"]!)).Date));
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
            string time = (string)message!["timestamp"]!,
                content = (string)message["msgcontent"]!;
            bool isGift = content.Contains("request@;99");
            if (isGift)
                clanGifts[$"{clan} {time}"] = content.Split("usertag@;")[1].Split("@@")[0];
            if (await Ask(player, "social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{time}}"}""") == null)
                continue;
            const int maxPaidHelpsPerDay = 10;
            if (isGift)
                player.Owe("ClanGift", $"{clan} {time}");
            else if (player.Helps.Count(help => help >= clock.Now.AddDays(-1)) < maxPaidHelpsPerDay)
            {
                player.Owe("ClanHelp", $"{clan} {time}");
                player.Helps.Add(clock.Now);
            }
        }
    }

    /// <summary>Changes the player's save, and remembers that they have played.</summary>
    void Play(Player player, Func<Save, Save> change)
    {
        var save = change(player.Game.Save);
        player.Game.Save = save with { Moments = save.Moments.Add(story.Count) };
    }

    /// <summary>Sends the player's save to the server. If that has a copy from another computer, first decides with which of them to continue.</summary>
    async Task Send(Player player)
    {
        var save = player.Game.Save;
        string bought = $$"""{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":{{save.Gifts}} }]} }""",
            cups = $$"""{"star":{{save.Cups[0]}},"clan":{{save.Cups[1]}} }""",
            state = $$"""{"number":{{sentSaves.Count}},"progressData":{"LastGrant":{{save.LastGrant}} },"tournamentData":{{cups}},"iapData":{{bought}} }""";
        sentSaves.Add(save);
        var answer = await Ask(player, "state.save", $$"""{"state":{{state}},"previous":{{save.Date}} }""");
        if (answer != null)
            await RecordScores(player, save);
        if (!player.IsOnline)
            return;
        if (answer != null)
            player.Game.Save = player.Game.Save with { Date = long.Parse((string)answer["date"]!) };
        else
        {
            await CompareSaves(player);
            await Send(player);
        }
    }

    async Task<string> ClanOf(Player player) =>
        (string?)(await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player.Game.Session))["data"]?["clantag"] ?? "";

    /// <summary>Sends a request and takes the gifts in the answer, unless the answer gets lost. Returns null if the server refuses the request.</summary>
    async Task<JsonNode?> Ask(Player player, string path, string body = "{}")
    {
        clock.Now += TimeSpan.FromSeconds(1);
        var (game, save) = (player.Game, player.Game.Save);
        string results = string.Concat(Enumerable.Range(0, 2).Where(cup => save.Cups[cup].HasResult));
        var answer = await Post(path, body, game.Session, save.LastGrant, save.LastLetter < 0 ? null : save.LastLetter, results);
        story.Add($"{game.Computer}: {path} {body} {Status(answer)}{(player.IsOnline ? "" : ", lost")}");
        if (Status(answer) == "tokenexpire" && player.IsOnline)
        {
            await LogIn(player);
            return await Ask(player, path, body);
        }
        // If the player has continued on another computer, the gifts are for the newer save.
        bool isContinuedElsewhere = path == "state.check" && (long?)answer["data"]?["saved"] > save.Date;
        foreach (var grant in player.IsOnline && !isContinuedElsewhere ? answer["grants"]?.AsArray() ?? [] : [])
            game.Save = game.Save.Take((long)grant!["number"]!, (string?)grant["pack"] ?? ((string)grant["source"]! == "mail" ? LetterFromFair : ""));
        return Status(answer) == "ok" ? answer["data"] ?? new JsonObject() : null;
    }

    void Check(bool holds, string problem) => Assert.True(holds, $"{problem}\n{string.Join('\n', story.TakeLast(40))}");

    sealed class Player
    {
        public Player(string name)
        {
            Name = name;
            Games = [new(name)];
            Game = Games[0];
        }

        public string Name { get; }

        /// <summary>The player's identity in the social network. Empty until they sign in.</summary>
        public string NetworkId { get; set; } = "";

        /// <summary>The player's game on each of their computers.</summary>
        public List<Game> Games { get; }

        /// <summary>The game on the computer that the player is using.</summary>
        public Game Game { get; set; }

        public string Tag => Game.Tag;

        /// <summary>All tags that the player has ever had. They get a new one if the server has lost them.</summary>
        public HashSet<string> Tags { get; } = [];

        /// <summary>Whether answers reach the player's game.</summary>
        public bool IsOnline { get; set; } = true;

        /// <summary>Everything that the player should have received, with its cause.</summary>
        public HashSet<(string Pack, string Cause)> Owed { get; } = [];

        /// <summary>How many gifts of each pack may have been lost because a backup was restored.</summary>
        public Dictionary<string, int> Lost { get; } = [];

        /// <summary>When the player took their prizes, with the number of the tournament.</summary>
        public List<(int Cup, DateTimeOffset Time)> Prizes { get; } = [];

        /// <summary>When the player got coins for helping.</summary>
        public List<DateTimeOffset> Helps { get; } = [];

        /// <summary>To whom the player has sent a letter on which day.</summary>
        public HashSet<(string To, DateTime Day)> Sent { get; } = [];

        /// <summary>The sender and the day of each life that the player has found in their mail.</summary>
        public List<(string From, DateTime Day)> Letters { get; } = [];

        /// <summary>The player's places in tournaments that have ended, by their rounds.</summary>
        public Dictionary<string, int> Places { get; } = [];

        /// <summary>What the player had collected when they began to take part in a tournament, by their tag and its end.</summary>
        public Dictionary<(string, long), (long Symbols, DateTimeOffset Since)> Starts { get; } = [];

        /// <summary>What the player has collected in each tournament, by their tag and its end.</summary>
        public Dictionary<(string, long), long> Scores { get; } = [];

        public void Owe(string pack, string cause) => Owed.Add((pack, $"{Tag} {cause}"));
    }

    /// <summary>The player's game on one of their computers.</summary>
    sealed class Game(string computer)
    {
        public string Computer => computer;

        public string Tag { get; set; } = "";

        public string Token { get; set; } = "";

        public string Session { get; set; } = "";

        /// <summary>Whether somebody has signed in there.</summary>
        public bool HasName { get; set; }

        public Save Save { get; set; } = new();
    }

    /// <summary>What the test needs of a save.</summary>
    sealed record Save
    {
        public long LastGrant { get; init; }

        public long LastLetter { get; init; } = -1;

        /// <summary>The date of the server's copy on which the save is based.</summary>
        public long Date { get; init; }

        /// <summary>Gifts that the player has bought for clans.</summary>
        public int Gifts { get; init; }

        /// <summary>The tournaments of players and of clans.</summary>
        public ImmutableList<Cup> Cups { get; init; } = [new(), new() { IsForClans = true }];

        public ImmutableList<string> Received { get; init; } = [];

        /// <summary>When the player has played in this save, or in one that was given up for it.</summary>
        public ImmutableHashSet<int> Moments { get; init; } = [];

        public (int, int) Value => (Gifts, Cups.Sum(static cup => cup.Collected));

        /// <summary>The tag of the account whose gifts the save has, and the last gifts of the player's other accounts.</summary>
        string GrantedTo { get; init; } = "";

        ImmutableDictionary<string, long> GrantsElsewhere { get; init; } = ImmutableDictionary<string, long>.Empty;

        public Save SwitchAccount(string tag, long taken) =>
            GrantedTo == tag ? this
            : GrantedTo == "" ? this with { GrantedTo = tag }
            : this with
            {
                GrantedTo = tag,
                GrantsElsewhere = GrantsElsewhere.SetItem(GrantedTo, LastGrant),
                LastGrant = GrantsElsewhere.GetValueOrDefault(tag, taken),
                LastLetter = -1,
                Date = 0,
            };

        public Save Take(long number, string pack)
        {
            if (number <= LastGrant)
                return this;
            return this with
            {
                LastGrant = number,
                LastLetter =
                    pack == LetterFromFair ? number
                    : LastLetter < 0 ? LastGrant
                    : LastLetter,
                // Leaves out the extra prizes for the best members of a clan.
                Received = pack.StartsWith("ClanTourPersonal") ? Received : Received.Add(pack.Contains("Tour") ? Prize : pack),
            };
        }
    }

    /// <summary>What a save contains about a tournament.</summary>
    sealed record Cup
    {
        public bool IsForClans { get; init; }

        /// <summary>Stars or shields that the player has ever collected.</summary>
        public int Collected { get; init; }

        /// <summary>Until when the player takes part. In Unix time, as the beginning and the end of the round.</summary>
        public long CountsUntil { get; init; }

        public long RoundBegin { get; init; }

        public long RoundEnd { get; init; }

        public bool HasResult { get; init; }

        /// <summary>Shields also count while the player does not take part, because another member may have entered their clan.</summary>
        public Cup Collect(long now, int symbols) =>
            now < CountsUntil || (IsForClans && now >= RoundBegin && now < RoundEnd) ? this with { Collected = Collected + symbols } : this;

        public Cup Update(JsonNode state) =>
            this with
            {
                HasResult = (int)state["tagint"]! == 3,
                CountsUntil = (long)state["countsuntil"]!,
                RoundBegin = (long)state["roundbegin"]!,
                RoundEnd = (long)state["roundend"]!,
            };

        public override string ToString() => $$"""{"collected":{{Collected}},"roundEnd":{{RoundEnd}} }""";
    }
}
