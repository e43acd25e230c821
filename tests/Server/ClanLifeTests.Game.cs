using System.Collections.Immutable;
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

// The players' games. They talk to the server as the real game does, see GameServer, Grants and Tournament.
partial class ClanLifeTests
{
    /// <summary>All saves that were ever sent to the server.</summary>
    readonly List<Save> sentSaves = [];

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
        player.Clan = ClanOf(player);
        if (name != "")
            await Post("facebook.myinfo", $$"""{"facebookid":"{{player.NetworkId}}","first_name":"{{player.Name}}"}""", game.Session);
        await CompareSaves(player);
        await Send(player);
    }

    /// <summary>Continues with the server's copy of the save if it is newer, or if the player would miss more from it than from their own.</summary>
    async Task CompareSaves(Player player)
    {
        var game = player.Game;
        var copy = (await Post("state.load", login: game.Session))["data"]!;
        if (copy["state"] is { } state)
        {
            var (local, server) = (game.Save, sentSaves[(int)state["number"]!]);
            bool hasAll = local.Moments.IsSupersetOf(server.Moments),
                isOlder = local.Moments.IsSubsetOf(server.Moments);
            var better = hasAll || (!isOlder && local.Value.CompareTo(server.Value) >= 0) ? local : server;
            story.Add(
                $"{player.Name} continues with the {(better == local ? "local" : "server's")} save{(hasAll || isOlder ? "" : ", and gives up the other")}"
            );
            game.Save = better with { Date = long.Parse((string)copy["date"]!), Moments = local.Moments.Union(server.Moments) };
        }
        await Ask(player, "state.check");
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
        }
        else if (saved < player.Game.Save.Date)
            await Send(player);
        for (int cup = 0; cup < 2; cup++)
            await Trigger(player, CheckCup, cup);
        foreach (var payment in news["payments"]!.AsArray())
            player.Game.Save = player.Game.Save.Buy(int.Parse((string)payment!["id"]!));
    }

    async Task<JsonNode?> Trigger(Player player, int what, int cup)
    {
        var state = await Ask(player, "social.remotetrigger", $$"""{"triggertype":{{what + cup}}}""");
        if (state == null || !player.IsOnline)
            return state;
        var game = player.Game;
        game.Save = game.Save with { Cups = game.Save.Cups.SetItem(cup, game.Save.Cups[cup].Update(state)) };
        return state;
    }

    void Play(Player player) => player.Game.Save = player.Game.Save.Play(story.Count, clock.Now, random.Next(1, 200));

    /// <summary>Sends the player's save to the server. If that has a copy from another computer, first decides with which of them to continue.</summary>
    async Task Send(Player player)
    {
        var save = player.Game.Save;
        string invited = player.Inviter == null ? "false" : "true",
            progress = $$"""{"LastGrant":{{save.LastGrant}},"EverInputInviteCode":{{invited}},"MaxMatch3Level":{{save.Moments.Count}} }""",
            bought = $$"""{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":{{save.Bought.Count}} }]} }""",
            cups = $$"""{"star":{{save.Cups[0]}},"clan":{{save.Cups[1]}} }""",
            state = $$"""{"number":{{sentSaves.Count}},"progressData":{{progress}},"tournamentData":{{cups}},"iapData":{{bought}} }""",
            paid = string.Join(',', save.Bought.Select(static payment => $"\"{payment}\""));
        sentSaves.Add(save);
        var answer = await Ask(player, "state.save", $$"""{"state":{{state}},"payments":[{{paid}}],"previous":{{save.Date}} }""");
        if (answer != null)
        {
            await RecordScores(player, save);
            const int minLevelOfInvited = 3;
            if (save.Moments.Count >= minLevelOfInvited)
                ThankInviter(player);
        }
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
        {
            game.Save = game.Save.Take((long)grant!["number"]!, (string?)grant["pack"] ?? ((string)grant["source"]! == "mail" ? LetterFromFair : ""));
            story.Add($"{player.Name} receives {grant.ToJsonString()}");
        }
        return Status(answer) == "ok" ? answer["data"] ?? new JsonObject() : null;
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

        /// <summary>The payments for gifts that the player has bought for clans.</summary>
        public ImmutableHashSet<int> Bought { get; init; } = [];

        /// <summary>The tournaments of players and of clans.</summary>
        public ImmutableList<Cup> Cups { get; init; } = [new(), new() { IsForClans = true }];

        public ImmutableList<string> Received { get; init; } = [];

        /// <summary>When the player has played in this save, or in one that was given up for it.</summary>
        public ImmutableHashSet<int> Moments { get; init; } = [];

        public (int, int) Value => (Bought.Count, Cups.Sum(static cup => cup.Collected));

        /// <summary>The tag of the player whose gifts the save has.</summary>
        string GrantedTo { get; init; } = "";

        public Save Play(int moment, DateTimeOffset now, int symbols) =>
            this with
            {
                Moments = Moments.Add(moment),
                Cups = [.. Cups.Select(cup => cup.Collect(now.ToUnixTimeSeconds(), symbols))],
            };

        public Save Buy(int payment) => this with { Bought = Bought.Add(payment), Moments = Moments.Add(-payment) };

        /// <summary>Must be called after each login, because a server that has lost the player gives them a new tag.</summary>
        public Save SwitchAccount(string tag, long taken)
        {
            var save = this with { GrantedTo = tag };
            return GrantedTo == tag || GrantedTo == "" ? save : save with { LastGrant = taken, LastLetter = -1, Date = 0 };
        }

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
                HasResult = (int)state["tagint"]! == Finished,
                CountsUntil = (long)state["countsuntil"]!,
                RoundBegin = (long)state["roundbegin"]!,
                RoundEnd = (long)state["roundend"]!,
            };

        public override string ToString() => $$"""{"collected":{{Collected}},"roundEnd":{{RoundEnd}} }""";
    }
}
