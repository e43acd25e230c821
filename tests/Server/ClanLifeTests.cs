using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Tests.Server;

/// <summary>
/// Random test of players who spend weeks in clans, some of them on two computers: they found, join and leave clans, help and invite each other, send letters,
/// buy gifts, compete, stay away and begin new games. Some answers get lost, the server crashes, and its operator restores backups. Everything that the players
/// are given, win or pay for reaches them exactly once, what they collect counts, and nobody loses their clan. After a restore, they may lack what the backup
/// does not contain. Long runs: <c>dotnet run --project tests -- clans 1 300</c>.
/// </summary>
public sealed partial class ClanLifeTests : ServerTest
{
    const int Players = 8,
        Steps = 250;

    const string Letter = "FacebookGifts",
        LetterFromFair = "letter",
        Prize = "prize",
        InviteGift = "InviteGift";

    // What a game asks about the tournament of players, which is cup 0. The numbers for cup 1, that of clans, are higher by one.
    const int Enrol = 1,
        CheckCup = 3,
        ClaimPrize = 5;
    const int Finished = 3;

    const string PaymentSecret = "known to the network and the operator";

    static readonly string[] packs = [Letter, LetterFromFair, Prize, InviteGift, "ClanGift", "ClanHelp"];

    readonly List<string> story = [];
    readonly Player[] players = new Player[Players];

    /// <summary>The writer of each gift that anybody has seen in a clan, by its clan and time.</summary>
    readonly Dictionary<(string Clan, long Time), string> clanGifts = [];

    /// <summary>All lives that players have sent each other since the last backup was restored.</summary>
    readonly List<(string From, string To, DateTime Day)> lives = [];

    Random random = null!;
    int newcomers,
        payments;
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
        Restart(() => paymentSecret = PaymentSecret);
        // Letters from the fair come only on some days of the year.
        clock.Now = clock.Now.AddMonths(random.Next(12));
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
            // Each result that the player takes is removed from these.
            Check(player.Scores.Values.All(static score => score == 0), $"{player.Name} has lost the results {string.Join(", ", player.Scores)}");
        }
        foreach (var player in players)
        {
            // Others may have answered the player's letters.
            await OpenLetters(player);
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
            var bought = player.Game.Save.Bought;
            Check(player.Paid.IsSubsetOf(bought), $"{player.Name} has not received what they have paid for");
            Check(clanGifts.Values.Count(writer => player.Tags.Contains(writer)) <= bought.Count, $"{player.Name} has given too much to clans");
        }
        foreach (var player in players)
        foreach (var sent in lives.Where(life => life.To == player.Tag && players.Any(other => other.Tag == life.From)).ToLookup(static life => life))
            Check(player.Lives.Count(life => life == sent.Key) == sent.Count(), $"a life from {sent.Key.From} to {player.Name} was lost or doubled");
        Check(!log.Exists(static line => line.Contains("internal error")), string.Join('\n', log));
    }

    async Task Act(int index)
    {
        var player = players[index];
        // The answers to some requests get lost.
        player.IsOnline = random.Next(8) > 0;
        player.Game = player.Games[random.Next(player.Games.Count)];
        if (random.Next(10) == 0)
        {
            story.Add($"{player.Name} plays offline");
            Play(player);
            return;
        }
        await LookForNews(player);
        var other = players[random.Next(Players)];
        switch (random.Next(26))
        {
            case 0 or 1 or 2:
                await Wait(TimeSpan.FromMinutes(random.Next(1, 2000)));
                break;
            // Founds a clan, or changes that of the player.
            case 3:
                string rules = $$""","requiredlevel":{{random.Next(3)}},"status":{{(random.Next(4) == 0 ? 2 : 0)}}""";
                if (await Ask(player, "social.clancreate", $$$"""{"claninfo":{"clantag":"{{{player.Clan}}}","name":"Moles"{{{rules}}}} }""") is { } clan)
                    player.Clan = (string)clan["clantag"]!;
                break;
            case 4 or 5:
                if (await Ask(player, "social.clanjoinleft", $$"""{"clantag":"{{other.Clan}}","join":true}""") != null)
                    player.Clan = other.Clan;
                break;
            case 6 when random.Next(2) == 0:
                if (await Ask(player, "social.clanjoinleft", """{"join":false}""") != null)
                    player.Clan = "";
                break;
            case 7 when random.Next(2) == 0:
                if (await Ask(player, "social.clanmembermanage", $$"""{"clantag":"{{player.Clan}}","usertag":"{{other.Tag}}"}""") != null)
                    other.Clan = "";
                break;
            case 8:
                await Ask(player, "social.postclanchatmsg", $$"""{"clantag":"{{player.Clan}}","msgtype":1}""");
                break;
            case 9 or 10:
                await Help(player);
                break;
            case 11:
                await BuyClanGift(player);
                break;
            case 12 or 13 when other != player:
                var life = (player.Tag, other.Tag, clock.Now.Date);
                if (await Ask(player, "mails.sendorrequestlife", $$"""{"to":["{{other.Tag}}"],"msgtype":1}""") != null && !lives.Contains(life))
                    lives.Add(life);
                break;
            case 14:
                await OpenLetters(player);
                break;
            case 15 or 16 or 17:
                for (int cup = 0; cup < 2; cup++)
                    await Trigger(player, Enrol, cup);
                break;
            case 18:
                await Claim(player, random.Next(2));
                break;
            case 19 when random.Next(4) == 0:
                await Ask(player, "data.remove", $$"""{"facebookid":"{{player.NetworkId}}"}""");
                players[index] = await Come();
                break;
            // The player signs the guest book, and also plays on a second computer from now on.
            case 20 when random.Next(4) == 0 && player is { Games.Count: 1, IsOnline: true }:
                player.NetworkId = $"{++newcomers}";
                await LogIn(player);
                player.Games.Add(player.Game = new($"second computer of {player.Name}"));
                await LogIn(player);
                break;
            case 21:
                await Ask(player, "social.followsomeone", $$"""{"someonetag":["{{other.Tag}}"],"action":"follow"}""");
                break;
            // Only friends can be asked for a life.
            case 22:
                await Ask(player, "mails.sendorrequestlife", $$"""{"to":["{{other.Tag}}"],"msgtype":0}""");
                break;
            case 23 when player.Inviter == null:
                await AcceptInvitation(player, other);
                break;
            case 24 when random.Next(10) == 0:
                story.Add("everybody stays away for months");
                await Wait(TimeSpan.FromDays(random.Next(30, 120)));
                break;
            case 25:
                await Operate(player);
                break;
        }
        Play(players[index]);
        await Send(players[index]);
    }

    /// <summary>Something that happens to the server, or that its operator does.</summary>
    async Task Operate(Player player)
    {
        switch (random.Next(4))
        {
            case 0:
                story.Add("the server crashes");
                Kill();
                break;
            // A restored server may not know a player who is offline.
            case 1 when player.IsOnline:
                story.Add($"the operator gives {player.Name} a gift");
                RunSql(
                    $"INSERT INTO grant (player, number, source, pack) VALUES ('{player.Tag}', {clock.Now.ToUnixTimeMilliseconds()}, 'support', '{Letter}')"
                );
                player.Owe(Letter, $"{clock.Now}");
                break;
            case 2:
                story.Add("the operator makes a backup");
                Restart(() => backup = (File.ReadAllBytes(DatabaseFile), clock.Now));
                break;
            case 3 when backup != null:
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

    async Task Restore()
    {
        var (database, time) = backup!.Value;
        story.Add($"the operator restores the backup of {time:ddd dd MMM HH:mm}");
        // Results that wait for their players, and that the backup contains.
        var results = new List<(Player Player, int Cup)>();
        foreach (var player in players)
            for (int cup = 0; cup < 2; cup++)
                if (player.Game.Save.Cups[cup].HasResult && await Observe(player, cup) is { } state)
                    if (FindResult(player, state) != null && (long)state["taglong"]! < time.ToUnixTimeSeconds())
                        results.Add((player, cup));
        Restart(() =>
        {
            DeleteDatabase();
            File.WriteAllBytes(DatabaseFile, database);
        });
        lives.Clear();
        // The server cannot know that it has given the clan what a player has bought since then, unless the player has received something, too.
        foreach (var gift in clanGifts.Keys.Where(gift => gift.Time > time.ToUnixTimeMilliseconds()).ToList())
            clanGifts.Remove(gift);
        // The server cannot know that a player has reached the level for which their inviter gets a gift since then.
        foreach (var player in players.Where(player => !(player.InviterThanked <= time)))
        {
            ThankInviter(player);
            ThankInviter(player, $" before {clock.Now}");
            player.InviterThanked = null;
        }
        foreach (var player in players)
        {
            // If another result of the same tournament waits, the server cannot know that the player has taken a prize since then.
            foreach (var (cup, taken) in player.Prizes)
                if (taken > time && player.Games.Exists(game => game.Save.Cups[cup].HasResult))
                    player.Owe(Prize, $"again after {taken}");
            // What the player had not received yet may be lost. What they have received on only one computer may be lost or come again, depending on where they
            // play next.
            var saves = player.Games.ConvertAll(static game => game.Save);
            foreach (string pack in packs)
            {
                int[] received = [.. saves.Select(save => save.Received.Count(one => one == pack))];
                for (int i = received.Min(); i < received.Max(); i++)
                    player.Owe(pack, $"{i} again after {clock.Now}");
                player.Lost[pack] = player.Owed.Count(one => one.Pack == pack) - received.Min();
            }
            saves.ForEach(save => player.Paid.IntersectWith(save.Bought));
            player.Lives.Clear();
            player.Places.Clear();
            player.Scores.Clear();
            foreach (var (round, start) in player.Starts)
                if (start.Since > time)
                    player.Starts.Remove(round);
            player.Helps.RemoveAll(help => help > time);
            player.Clan = ClanOf(player);
            player.RestoredTo = (player.Clan, clock.Now);
            // If the player has signed in since then, they first return to the computer that the server knows. On the other one, they would be a new player.
            if (player.Games.Count == 1 || RunSql($"SELECT id FROM identity WHERE id = '{player.NetworkId}'") != null)
                continue;
            player.Game = player.Games[0];
            await LogIn(player);
        }
        // Some players come back at once.
        foreach (var (player, cup) in results.Where(_ => random.Next(2) == 0))
        {
            player.IsOnline = true;
            await LookForNews(player);
            Check(FindResult(player, await Observe(player, cup)) != null, $"{player.Name} has lost a result in cup {cup}");
        }
    }

    async Task Wait(TimeSpan time)
    {
        clock.Now += time;
        story.Add($"{clock.Now:ddd dd MMM HH:mm}");
        foreach (var player in players)
            Check(player.Clan == ClanOf(player), $"{player.Name} is in clan {ClanOf(player)} instead of {player.Clan}");
        foreach (var player in players)
            for (int cup = 0; cup < 2; cup++)
                if (await Observe(player, cup) is { } state && FindResult(player, state) != null)
                    await CheckScore(player, cup, (long)state["taglong"]!);
        var leaderless = RunSql(
            """
            SELECT clan.tag FROM clan JOIN player AS member ON member.clan = clan.tag AND member.came > 0 LEFT JOIN player AS leader ON leader.tag = founder
            WHERE leader.tag IS NULL OR leader.clan <> clan.tag
            """
        );
        Check(leaderless == null, $"clan {leaderless} has no leader");
    }

    /// <summary>Returns the state of a tournament for the player, without their game.</summary>
    async Task<JsonNode?> Observe(Player player, int cup) =>
        (await Post("social.remotetrigger", $$"""{"triggertype":{{CheckCup + cup}}}""", player.Game.Session))["data"];

    /// <summary>Notes what counts for the player in the running tournaments, now that the server has their save.</summary>
    async Task RecordScores(Player player, Save save)
    {
        for (int cup = 0; cup < 2; cup++)
        {
            if (await Observe(player, cup) is not { } state || (long)state["countsuntil"]! is not (> 0 and var end))
                continue;
            long start = (long)state["start"]!;
            var round = (player.Tag, end);
            // The player may have given up the game in which they took part, and continue with one from before the tournament.
            if (save.Cups[cup].RoundEnd < end || !player.Starts.ContainsKey(round))
                player.Starts[round] = (start, clock.Now);
            Check(start <= player.Starts[round].Symbols, $"{player.Name} has lost what they had collected in cup {cup} from {player.Starts[round]} to {start}");
            player.Scores[round] = Math.Max(save.Cups[cup].Collected - start, 0);
        }
    }

    /// <summary>Checks that everything has counted that the player collected in a tournament that has ended.</summary>
    async Task CheckScore(Player player, int cup, long end)
    {
        if (!player.Scores.Remove((player.Tag, end), out long score))
            return;
        var (path, list) = cup == 0 ? ("social.personalrank", ListType.StarTournamentPlayer) : ("social.requestclanmemberlist", ListType.ClanTournamentMember);
        var rows = (await Post(path, $$"""{"listtype":{{(int)list}}}""", player.Game.Session))["data"]!["arrfriendinfo"]!.AsArray();
        long counted = (long)rows.First(row => (string)row!["usertag"]! == player.Tag)!["totalscore"]!;
        Check(counted == score, $"{player.Name} has {counted} instead of {score} in cup {cup}");
    }

    /// <summary>Returns the player's place in a tournament that has ended, the first being 0. Null if there is none whose prize they have not taken yet.</summary>
    (string Round, int Place)? FindResult(Player player, JsonNode? state)
    {
        if (state == null || (int)state["tagint"]! != Finished)
            return null;
        string[] result = ((string)state["tagstring"]!).Split('_');
        int place = int.Parse(result[1]);
        // Others may delete their data, so that the player moves up.
        Check(place <= player.Places.GetValueOrDefault(result[0], place), $"{player.Name} has lost a place in round {result[0]}");
        player.Places[result[0]] = place;
        return (result[0], place);
    }

    async Task<bool> Claim(Player player, int cup)
    {
        var state = await Trigger(player, CheckCup, cup);
        if (FindResult(player, state) is not var (round, place))
            return false;
        await CheckScore(player, cup, (long)state!["taglong"]!);
        if (place < (cup == 0 ? 10 : 5))
        {
            player.Owe(Prize, round);
            player.Prizes.Add((cup, clock.Now));
        }
        await Trigger(player, ClaimPrize, cup);
        return true;
    }

    async Task<bool> OpenLetters(Player player)
    {
        if (await Ask(player, "mails.fetchlist") is not JsonArray letters)
            return false;
        var opened = await Ask(
            player,
            "mails.acceptlifeorliferequest",
            $$"""{"mailindex":[{{string.Join(',', letters.Select(static one => one!["id"]))}}],"incominglife":true}"""
        );
        foreach (var letter in letters.Where(letter => opened?.AsArray().Any(id => (long)id! == (long)letter!["id"]!) == true))
        {
            string from = (string)letter!["from"]!;
            var time = DateTimeOffset.FromUnixTimeSeconds(long.Parse((string)letter["timecreate"]!));
            const int request = 0,
                life = 1,
                fromFair = 4,
                friendship = 7;
            int type = (int)letter["msgtype"]!;
            if (type == request)
                lives.Add((player.Tag, from, clock.Now.Date));
            else if (type == fromFair)
                player.Owe(LetterFromFair, $"{letter["subject"]} {time.AddMonths(-6).Year}");
            else if (type != friendship)
            {
                // Somebody who answers several requests at once sends several letters at the same time.
                int number = letters.Count(one =>
                    $"{one!["from"]} {one["timecreate"]}" == $"{from} {letter["timecreate"]}" && (long)one["id"]! <= (long)letter["id"]!
                );
                player.Owe(Letter, $"{time} {from} {number}");
            }
            if (type == life)
                player.Lives.Add((from, player.Tag, time.Date));
        }
        return letters.Count > 0;
    }

    // Answers all messages in the clan. The server refuses those that the player has answered before.
    async Task Help(Player player)
    {
        string clan = player.Clan;
        if (await Ask(player, "social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""") is not { } chat)
            return;
        foreach (var message in chat["arrclanchatmsg"]!.AsArray().Where(static one => ((string)one!["msgcontent"]!).Contains("request@;")))
        {
            string time = (string)message!["timestamp"]!,
                content = (string)message["msgcontent"]!;
            bool isGift = content.Contains("request@;99");
            if (isGift)
                clanGifts[(clan, long.Parse(time))] = content.Split("usertag@;")[1].Split("@@")[0];
            if (await Ask(player, "social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{time}}"}""") == null)
                continue;
            const int maxPaidHelpsPerDay = 10;
            string cause = $"{clan} {time} {(clan == player.RestoredTo.Clan ? "" : player.RestoredTo)}";
            if (isGift)
                player.Owe("ClanGift", cause);
            else if (player.Helps.Count(help => help >= clock.Now.AddDays(-1)) < maxPaidHelpsPerDay)
            {
                player.Owe("ClanHelp", cause);
                player.Helps.Add(clock.Now);
            }
        }
    }

    async Task BuyClanGift(Player player)
    {
        var payment = new JsonObject
        {
            ["id"] = $"{++payments}",
            ["status"] = "completed",
            ["request_id"] = player.Tag,
            ["items"] = new JsonArray(),
        };
        var answer = await Post("facebook.payment", $$"""{"signed_request":"{{SocialNetworkStore.Sign(payment, PaymentSecret)}}"}""");
        story.Add($"{player.Name} buys a gift for {player.Clan}: {Status(answer)}");
        if (Status(answer) == "ok")
            player.Paid.Add(payments);
        await LookForNews(player);
        await Send(player);
        long minuteAgo = clock.Now.AddMinutes(-1).ToUnixTimeMilliseconds();
        Check(
            !player.IsOnline
                || player.Clan == ""
                || RunSql($"SELECT max(time) FROM message WHERE player = '{player.Tag}' AND request = 99 AND time > {minuteAgo}") is long,
            $"{player.Name} has bought a gift for the clan, which did not get it"
        );
    }

    void ThankInviter(Player player, string cause = "")
    {
        if (player.Inviter is not var (inviter, tag) || inviter.Tag != tag)
            return;
        inviter.Owe(InviteGift, $"invited {player.Name}{cause}");
        player.InviterThanked ??= clock.Now;
    }

    async Task AcceptInvitation(Player player, Player inviter)
    {
        string invitation = $$"""{"inviteUseId":"{{inviter.Tag}}"}""";
        var answer = await Ask(player, "invite.claimreward", invitation);
        if (!player.IsOnline)
        {
            // The game offers to try again.
            player.IsOnline = true;
            answer = await Ask(player, "invite.claimreward", invitation);
        }
        if ((int)answer!["code"]! != 0)
            return;
        player.Owe(InviteGift, "accepted");
        player.Inviter = (inviter, inviter.Tag);
    }

    string ClanOf(Player player) => RunSql($"SELECT clan FROM player WHERE tag = '{player.Tag}'") as string ?? "";

    void Check(bool holds, string problem) => Assert.True(holds, $"{problem}\n{string.Join('\n', story.TakeLast(200))}");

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

        /// <summary>All gifts for the player, each with its cause: one for which they ask again, because an answer was lost, counts once.</summary>
        public HashSet<(string Pack, string Cause)> Owed { get; } = [];

        /// <summary>How many of these may be missing, by their pack, because a backup was restored.</summary>
        public Dictionary<string, int> Lost { get; } = [];

        /// <summary>When the player took their prizes, with the number of the tournament.</summary>
        public List<(int Cup, DateTimeOffset Time)> Prizes { get; } = [];

        /// <summary>
        /// The player's clan in the last backup that was restored, and when that happened. The server cannot know whom they have helped in other clans since that
        /// backup.
        /// </summary>
        public (string Clan, DateTimeOffset Time) RestoredTo { get; set; } = ("", default);

        /// <summary>When the player got coins for helping.</summary>
        public List<DateTimeOffset> Helps { get; } = [];

        /// <summary>The lives that the player has found in their mail since the last backup was restored.</summary>
        public List<(string From, string To, DateTime Day)> Lives { get; } = [];

        /// <summary>The tag of the player's clan. Empty if they are in none.</summary>
        public string Clan { get; set; } = "";

        /// <summary>The player who has invited this one, with their tag at that time. Null if there is none.</summary>
        public (Player Player, string Tag)? Inviter { get; set; }

        /// <summary>When the inviter got a gift, because the player had reached a certain level.</summary>
        public DateTimeOffset? InviterThanked { get; set; }

        /// <summary>The payments whose goods the player must have.</summary>
        public HashSet<int> Paid { get; } = [];

        /// <summary>The player's places in tournaments that have ended, by their rounds.</summary>
        public Dictionary<string, int> Places { get; } = [];

        /// <summary>What the player had collected when they began to take part in a tournament, by their tag and its end.</summary>
        public Dictionary<(string, long), (long Symbols, DateTimeOffset Since)> Starts { get; } = [];

        /// <summary>What the player has collected in each tournament, by their tag and its end.</summary>
        public Dictionary<(string, long), long> Scores { get; } = [];

        public void Owe(string pack, string cause) => Owed.Add((pack, $"{Tag} {cause}"));
    }
}
