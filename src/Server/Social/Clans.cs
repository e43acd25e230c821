using Hopreel.Server.Simulation;

namespace Hopreel.Server.Social;

/// <summary>Clans and their members. A clan is deleted when its last member leaves.</summary>
static class Clans
{
    const int MaxRows = 500,
        MaxSearchResults = 50,
        MaxRecommended = 50;

    /// <summary>An error code: the clan does not exist, or no longer.</summary>
    const int NoSuchClan = 104;

    /// <summary>For how many days a player cannot join a clan that has removed them.</summary>
    const int DaysBanned = 3;

    /// <summary>A player counts as active if they were last seen less than this many days ago.</summary>
    const int DaysUntilInactive = 14;

    /// <summary>The shared list of all clans.</summary>
    const string ClansList = "clans";

    /// <summary>Founds a clan. If the request contains a clan's tag, changes that clan instead, which only its founder may do.</summary>
    public static object Create(Call call)
    {
        var info = call.Within("claninfo");
        string tag = info.Text("clantag"),
            name = info.Name("name");
        if (name == "")
            throw new Refusal("a clan needs a name");
        if (tag == "")
        {
            if (ClanOf(call) != "")
                throw new Refusal("leave your clan first");
            tag = Tags.New(6);
            call.Store.Run(
                $"""
                INSERT INTO clan (tag, name, description, badge, required_level, status, country, founder, next_guest)
                VALUES ({tag}, '', '', '', 0, 0, 0, {call.Player}, {ClanRecruits.NextJoinTime(call.Now)})
                """
            );
            call.Store.Run($"UPDATE player SET clan = {tag}, joined = {call.UnixSeconds} WHERE tag = {call.Player}");
            Tournaments.Withdraw(call, call.Player);
        }
        else
        {
            RequireFounder(call, tag);
            if (FindClan(call, tag).Name != name)
                ClanChat.Announce(call, tag, "Clan.Renamed");
        }
        call.Store.Run(
            $"""
            UPDATE clan SET name = {name}, description = {info.Text("desc", 400)}, badge = {info.Text("badge", 40)},
                required_level = {info.Number("requiredlevel", max: 1000)},
                status = {info.Number("status", max: (long)ClanStatus.Closed)}, country = {info.Number("location", Players.NoCountry)},
                next_guest = CASE next_guest WHEN 0 THEN 0 ELSE {ClanRecruits.NextJoinTime(call.Now)} END
            WHERE tag = {tag}
            """
        );
        UpdateInLists(call, tag);
        return Describe(call, tag);
    }

    public static object JoinOrLeave(Call call)
    {
        bool joins = call.Flag("join");
        string clan = joins ? call.Text("clantag") : ClanOf(call);
        if (joins)
            Join(call, clan);
        else
            Leave(call, call.Player);
        UpdateInLists(call, clan);
        return Players.Profile(call, call.Player);
    }

    /// <summary>Removes a member from the founder's clan. The member can join again after some days. The founder cannot add members.</summary>
    public static object? ManageMember(Call call)
    {
        string clan = call.Text("clantag"),
            member = call.Text("usertag");
        RequireFounder(call, clan);
        if (call.Flag("join"))
            throw new Refusal("a founder cannot add members");
        if (call.Store.Value<string>($"SELECT clan FROM player WHERE tag = {member}") != clan)
            throw new Refusal("that player is not a member of this clan");
        Leave(call, member, ClanChat.RemovedTopic);
        call.Store.Run($"INSERT OR REPLACE INTO sent_away (player, clan, time) VALUES ({member}, {clan}, {call.UnixSeconds})");
        UpdateInLists(call, clan);
        return null;
    }

    public static object RequestInfo(Call call)
    {
        string clan = call.Text("clantorequesttag");
        NeighbourChat.BringUpToDate(call, clan);
        return Describe(call, clan);
    }

    /// <summary>Returns the clan with the details that lists of clans leave out, such as who leads it next.</summary>
    static ClanRecord Describe(Call call, string tag)
    {
        var clan = FindClan(call, tag);
        string? nextLeader = ClanAndLeaderOf(call) == (clan.Clantag, call.Player) ? NextLeaderOf(call.Store, call.Now, clan.Clantag) : null;
        return clan with
        {
            Status = AddressGroups.CanJoin(call, clan.Clantag, clan.Foundertag) ? clan.Status : (long)ClanStatus.Full,
            Awayuntil = BannedUntil(call, clan.Clantag),
            Weeklyhelps = ClanChat.CountHelps(call, clan.Clantag, days: 7),
            Heirtag = nextLeader,
            Heirnick = call.Store.Value<string>($"SELECT nick FROM player WHERE tag = {nextLeader}"),
        };
    }

    public static object RankList(Call call)
    {
        var kind = (ListType)call.Number("listType");
        long country = call.Number("countrycode");
        var clans = kind switch
        {
            ListType.ClanRecommended => RecommendedClans(call, country),
            ListType.ClanSearching => Search(call),
            ListType.ClanTournament => Tournaments.ClansInField(call),
            ListType.ClanRankMonthCountry => TopClans(call, static clan => clan.Seasoncore, country),
            ListType.ClanRankMonthGlobal => TopClans(call, static clan => clan.Seasoncore),
            _ => TopClans(call, static clan => clan.Score),
        };
        return new Reply(new { arrclaninfo = clans }) { Listtype = (int)kind };
    }

    static List<ClanRecord> RecommendedClans(Call call, long country)
    {
        long level = call.Store.Value<long>($"SELECT level FROM player WHERE tag = {call.Player}");
        var isolated = IsolatedFounders(call);
        HashSet<string> banned =
        [
            .. call.Store.All($"SELECT clan FROM sent_away WHERE player = {call.Player} AND time > {BanCutoff(call)}", static row => row.GetString(0)),
        ];
        return
        [
            .. AllClans(call)
                .Where(clan => clan.Status == (long)ClanStatus.Open || clan.Foundertag == call.Player)
                .Where(clan => !banned.Contains(clan.Clantag) && !isolated.Contains(clan.Foundertag))
                .OrderByDescending(clan => clan.Foundertag == call.Player)
                .ThenByDescending(clan => clan.Requiredlevel <= level)
                .ThenByDescending(clan => clan.Location == country)
                .ThenByDescending(static clan => clan.Score)
                .ThenBy(static clan => clan.Clantag, StringComparer.Ordinal)
                .Take(MaxRecommended),
        ];
    }

    static List<ClanRecord> TopClans(Call call, Func<ClanRecord, long> scoreOf, long? country = null)
    {
        var isolated = IsolatedFounders(call);
        return
        [
            .. AllClans(call)
                .Where(clan => (country == null || clan.Location == country) && !isolated.Contains(clan.Foundertag))
                .OrderByDescending(scoreOf)
                .ThenBy(static clan => clan.Clantag, StringComparer.Ordinal)
                .Take(MaxRows),
        ];
    }

    /// <summary>
    /// Searches for clans by their tag or a part of their name. The clan with that tag comes first, and then those with the shortest names, so that nobody can
    /// hide a clan behind others with similar names. Clans of isolated players (see <see cref="AddressGroups"/>) come last.
    /// </summary>
    static List<ClanRecord> Search(Call call)
    {
        string text = call.Text("search").Trim(' ', '#');
        if (text == "")
            return [];
        var isolated = IsolatedFounders(call);
        return
        [
            .. AllClans(call)
                .Where(clan => HasTag(clan) || clan.Name.Contains(text, StringComparison.OrdinalIgnoreCase))
                .OrderByDescending(HasTag)
                .ThenBy(clan => isolated.Contains(clan.Foundertag))
                .ThenBy(static clan => clan.Name.Length)
                .ThenByDescending(static clan => clan.Score)
                .ThenBy(static clan => clan.Clantag, StringComparer.Ordinal)
                .Take(MaxSearchResults),
        ];

        bool HasTag(ClanRecord clan) => clan.Clantag.Equals(text, StringComparison.OrdinalIgnoreCase);
    }

    static List<ClanRecord> AllClans(Call call) => call.Lists.Get(call, ClansList, () => call.Store.Records<ClanRecord>($"SELECT * FROM clan_record"));

    /// <summary>Shows a clan in all lists as it is now, because players tell their friends at once that they have founded, changed or left it.</summary>
    static void UpdateInLists(Call call, string tag) => call.Lists.Replace(ClansList, clan => clan.Clantag == tag, Find(call, tag));

    /// <summary>Players who are isolated from the caller, see <see cref="AddressGroups"/>. Their clans are hidden from the caller.</summary>
    static HashSet<string> IsolatedFounders(Call call) =>
        [.. call.Store.All($"SELECT tag FROM player WHERE crowd <> '' AND crowd <> {AddressGroups.AddressHashOf(call)}", static row => row.GetString(0))];

    /// <summary>The members of a clan. For a tournament, those who take part for the caller's clan, whichever clan the request names.</summary>
    public static object ListMembers(Call call)
    {
        var kind = (ListType)call.Number("listtype");
        return Players.List(kind, kind == ListType.ClanTournamentMember ? Tournaments.MembersInField(call) : MembersOf(call, call.Text("clantorequesttag")));
    }

    /// <summary>
    /// The members of a clan. Those with most points this month come first, because these points make up the clan's score in the month's ranking.
    /// </summary>
    static List<PlayerRecord> MembersOf(Call call, string clan)
    {
        NeighbourChat.BringUpToDate(call, clan);
        return Players.WithMonthScores(
            Players.Find(call, $"SELECT * FROM player_record WHERE usertag IN (SELECT tag FROM player WHERE clan = {clan}) ORDER BY monthscore DESC, usertag")
        );
    }

    /// <summary>The tag of the player's clan, or "" if the player is in none.</summary>
    public static string ClanOf(Call call) => call.Store.Value<string>($"SELECT clan FROM player WHERE tag = {call.Player}") ?? "";

    /// <summary>The tags of the player's clan and of its leader, both "" if the player is in no clan.</summary>
    public static (string Clan, string Founder) ClanAndLeaderOf(Call call) =>
        call.Store.All($"SELECT clan.tag, founder FROM clan JOIN player ON player.clan = clan.tag WHERE player.tag = {call.Player}", static row =>
            (row.GetString(0), row.GetString(1))
        )
            is [var ownClan]
            ? ownClan
            : ("", "");

    /// <summary>
    /// The tag of the clan that last removed the player, and the Unix time from which the player can join it again. That time may have passed. Both are null
    /// if no clan has removed the player.
    /// </summary>
    public static (string? Clan, long? Until) LastRemoval(Call call) =>
        call.Store.All($"SELECT clan, time FROM sent_away WHERE player = {call.Player} ORDER BY time DESC LIMIT 1", static row =>
            (row.GetString(0), row.GetInt64(1) + DaysBanned * Call.SecondsPerDay)
        )
            is [var last]
            ? last
            : (null, null);

    /// <summary>
    /// Takes the player out of their clan. If the founder leaves, another real player becomes the leader. If there are only neighbours (simulated players),
    /// the founder stays the leader, and leads the clan again after coming back.
    /// </summary>
    /// <param name="topic">The topic of the message that tells the other members.</param>
    public static void Leave(Call call, string player, string topic = ClanChat.LeftTopic)
    {
        string clan = ClanOf(call with { Player = player });
        if (clan == "")
            return;
        call.Store.Run($"UPDATE player SET clan = NULL WHERE tag = {player}");
        Tournaments.Withdraw(call, player);
        if (call.Store.Run($"DELETE FROM clan WHERE tag = {clan} AND NOT EXISTS (SELECT * FROM player WHERE clan = {clan})") > 0)
            return;
        ClanChat.Announce(call with { Player = player }, clan, topic);
        if (
            NextLeaderOf(call.Store, call.Now, clan) is { } nextLeader
            && call.Store.Run($"UPDATE clan SET founder = {nextLeader} WHERE tag = {clan} AND founder = {player}") > 0
        )
            ClanChat.Announce(call with { Player = nextLeader }, clan, "Clan.Leads");
    }

    /// <summary>
    /// The next leader: the active player who has been in the clan longest. If no other player is active, the inactive one who has been there longest. Null if
    /// there are only neighbours (simulated players) beside the founder.
    /// </summary>
    static string? NextLeaderOf(Store store, DateTimeOffset now, string clan) =>
        store.Value<string>(
            $"""
            SELECT player.tag FROM player JOIN clan ON clan.tag = player.clan
            WHERE clan.tag = {clan} AND player.tag <> founder AND NOT EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = player.tag)
            ORDER BY seen > {now.AddDays(-DaysUntilInactive).ToUnixTimeSeconds()} DESC, joined, player.tag
            """
        );

    /// <summary>
    /// Gives a new leader to each clan whose leader has left it and joined another, or has been deleted by an operator. A leader who is in no clan can still
    /// come back.
    /// </summary>
    public static void ReplaceLostLeaders(Store store, DateTimeOffset now)
    {
        foreach (
            string clan in store.All(
                $"SELECT clan.tag FROM clan LEFT JOIN player ON player.tag = founder WHERE player.tag IS NULL OR player.clan <> clan.tag",
                static row => row.GetString(0)
            )
        )
            ReplaceLostLeader(store, now, clan);
    }

    static void ReplaceLostLeader(Store store, DateTimeOffset now, string clan) =>
        store.Run(
            $"""
            UPDATE clan SET founder = coalesce({NextLeaderOf(store, now, clan)}, founder)
            WHERE tag = {clan} AND NOT EXISTS (SELECT * FROM player WHERE player.tag = founder AND coalesce(player.clan, {clan}) = {clan})
            """
        );

    static void Join(Call call, string clan)
    {
        if (ClanOf(call) != "")
            throw new Refusal("leave your clan first");
        if (BannedUntil(call, clan) != null)
            throw new Refusal("the clan has removed this player, who can join again in some days");
        if (!AddressGroups.CanJoin(call, clan, FindClan(call, clan).Foundertag))
            throw new Refusal("the clan has enough members from this player's address");
        NeighbourChat.BringUpToDate(call, clan);
        // The founder can come back even if the clan is closed or needs a higher level.
        int joined = call.Store.Run(
            $"""
            UPDATE player SET clan = {clan}, joined = {call.UnixSeconds}
            WHERE tag = {call.Player} AND EXISTS (
                SELECT * FROM clan_record
                WHERE clantag = {clan} AND status <> {ClanStatus.Full} AND (foundertag = tag OR status = {ClanStatus.Open} AND requiredlevel <= player.level))
            """
        );
        if (joined == 0)
            throw new Refusal("the clan is full, not open, or needs a higher level");
        // After leaving the clan, the founder may have joined another, or deleted their own data. Then the clan needs a new leader.
        ReplaceLostLeader(call.Store, call.Now, clan);
        call.Store.Run($"DELETE FROM sent_away WHERE player = {call.Player} AND clan = {clan}");
        NeighbourChat.Greet(call, clan);
        Tournaments.Withdraw(call, call.Player);
        Tournaments.AddNewMembers(call.Store, call.Now, clan);
    }

    /// <summary>The Unix time from which the player, whom the clan has removed, can join it again. Null if no ban applies.</summary>
    static long? BannedUntil(Call call, string clan) =>
        call.Store.Value<long?>($"SELECT time FROM sent_away WHERE player = {call.Player} AND clan = {clan} AND time > {BanCutoff(call)}")
        + DaysBanned * Call.SecondsPerDay;

    /// <summary>A Unix time. A clan's ban applies only to players whom the clan has removed after this time.</summary>
    static long BanCutoff(Call call) => call.UnixSeconds - DaysBanned * Call.SecondsPerDay;

    static ClanRecord FindClan(Call call, string clan) => Find(call, clan) is [var found] ? found : throw new Refusal("there is no such clan", NoSuchClan);

    /// <summary>
    /// Returns the clan with this tag, or an empty list if there is none. Finds only one clan at a time, because SQLite would add up the members of all clans
    /// to find several.
    /// </summary>
    public static List<ClanRecord> Find(Call call, string tag) => call.Store.Records<ClanRecord>($"SELECT * FROM clan_record WHERE clantag = {tag}");

    static void RequireFounder(Call call, string clan)
    {
        // A founder who has left the clan does not lead it until they come back.
        if (ClanAndLeaderOf(call) != (clan, call.Player))
            throw new Refusal("only the founder may do this");
    }
}
