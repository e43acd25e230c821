using Hopreel.Server.World;

namespace Hopreel.Server.Social;

/// <summary>Clans and who is in them. A clan without members is gone.</summary>
static class Clans
{
    const int MostRows = 500, MostFound = 50;

    /// <summary>Founds a clan, or changes the founder's own if the record has a tag.</summary>
    public static object Create(Call call)
    {
        var info = call.Within("claninfo");
        string tag = info.Text("clantag"), name = info.Name("name", 40);
        if (name == "") throw new Refusal("a clan needs a name");
        if (tag == "")
        {
            if (ClanOf(call) != "") throw new Refusal("leave your clan first");
            tag = Tags.New(6);
            call.Store.Run($"""
                INSERT INTO clan (tag, name, description, badge, required_level, status, country, founder, next_guest)
                VALUES ({tag}, '', '', '', 0, 0, 0, {call.Player}, {FindsGuests(call)})
                """);
            call.Store.Run($"UPDATE player SET clan = {tag} WHERE tag = {call.Player}");
        }
        else CheckFounder(call, tag);
        call.Store.Run($"""
            UPDATE clan SET name = {name}, description = {info.Text("desc", 400)}, badge = {info.Text("badge", 40)},
                required_level = {info.Number("requiredlevel", most: 1000)},
                status = {info.Number("status", most: (long)ClanStatus.Closed)}, country = {info.Number("location", Players.NoCountry)},
                next_guest = CASE next_guest WHEN 0 THEN 0 ELSE {Guests.NextAfter(call.Now)} END
            WHERE tag = {tag}
            """);
        return Record(call, tag);
    }

    public static object JoinOrLeave(Call call)
    {
        if (call.Flag("join")) Join(call, call.Text("clantag"));
        else Leave(call.Store, call.Player);
        return Players.Profile(call, call.Player);
    }

    /// <summary>The founder sends somebody away. Nobody is made a member without asking for it.</summary>
    public static object? ManageMember(Call call)
    {
        string clan = call.Text("clantag"), member = call.Text("usertag");
        CheckFounder(call, clan);
        if (call.Flag("join")) throw new Refusal("players join by themselves");
        if (call.Store.Value<string>($"SELECT clan FROM player WHERE tag = {member}") != clan) throw new Refusal("that player is no member");
        Leave(call.Store, member);
        return null;
    }

    public static object Request(Call call)
    {
        var clan = Record(call, call.Text("clantorequesttag"));
        return IsFullFor(call, clan) ? clan with { Status = (long)ClanStatus.Full } : clan;
    }

    public static object RankList(Call call)
    {
        var kind = (ListType)call.Number("listType");
        long country = call.Number("countrycode");
        var clans = kind switch
        {
            ListType.ClanRecommended => call.Store.Records<ClanRecord>($"""
                SELECT clan_record.* FROM clan_record JOIN player ON tag = {call.Player}
                WHERE status = {ClanStatus.Open} AND foundertag NOT IN (SELECT value FROM json_each({Households.StrangersTo(call)}))
                ORDER BY requiredlevel <= player.level DESC, location = {country} DESC, score DESC, clantag LIMIT 50
                """),
            ListType.ClanSearching => Look(call),
            ListType.ClanTournament => Tournaments.ClansWith(call),
            ListType.ClanRankMonthCountry => Best(call, ofMonth: true, country),
            _ => Best(call, ofMonth: kind == ListType.ClanRankMonthGlobal),
        };
        return new Reply(new { arrclaninfo = clans }) { Listtype = (int)kind };
    }

    static List<ClanRecord> Best(Call call, bool ofMonth, long? country = null) => call.Store.Records<ClanRecord>($"""
        SELECT * FROM clan_record
        WHERE location = coalesce({country}, location) AND foundertag NOT IN (SELECT value FROM json_each({Households.StrangersTo(call)}))
        ORDER BY CASE {ofMonth} WHEN 1 THEN seasoncore ELSE score END DESC, clantag LIMIT {MostRows}
        """);

    /// <summary>Whichever has the tag, and those in whose names the text is. Nobody hides one behind others that he calls alike.</summary>
    static List<ClanRecord> Look(Call call) => call.Text("search").Trim(' ', '#') is not (not "" and var text) ? [] : call.Store.Records<ClanRecord>($"""
        SELECT * FROM clan_record WHERE clantag = upper({text}) OR holds(name, {text})
        ORDER BY clantag = upper({text}) DESC, foundertag IN (SELECT value FROM json_each({Households.StrangersTo(call)})),
            length(name), score DESC, clantag LIMIT {MostFound}
        """);

    /// <summary>The members of a clan; in a tournament those who fight with the caller, whatever clan is named.</summary>
    public static object Members(Call call)
    {
        var kind = (ListType)call.Number("listtype");
        return Players.List(kind, kind == ListType.ClanTournamentMember ? Tournaments.MembersWith(call) : MembersOf(call, call.Text("clantorequesttag")));
    }

    /// <summary>The best first.</summary>
    public static List<PlayerRecord> MembersOf(Call call, string clan) =>
        Players.Find(call, $"SELECT * FROM player_record WHERE usertag IN (SELECT tag FROM player WHERE clan = {clan}) ORDER BY totalscore DESC, usertag");

    /// <summary>Empty for somebody without a clan.</summary>
    public static string ClanOf(Call call) => call.Store.Value<string>($"SELECT clan FROM player WHERE tag = {call.Player}") ?? "";

    /// <summary>A founder who leaves hands the clan to its best member, rather a player than a neighbour.</summary>
    public static void Leave(Store store, string player)
    {
        string? clan = store.Value<string>($"SELECT clan FROM player WHERE tag = {player}");
        if (clan == null) return;
        store.Run($"UPDATE player SET clan = NULL WHERE tag = {player}");
        string? heir = store.Value<string>($"""
            SELECT tag FROM player WHERE clan = {clan} ORDER BY EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = player.tag), level DESC, tag
            """);
        if (heir == null) store.Run($"DELETE FROM clan WHERE tag = {clan}");
        else store.Run($"UPDATE clan SET founder = {heir} WHERE tag = {clan} AND founder = {player}");
    }

    static void Join(Call call, string clan)
    {
        if (ClanOf(call) != "") throw new Refusal("leave your clan first");
        if (IsFullFor(call, Record(call, clan))) throw new Refusal("the clan has enough members from there");
        int joined = call.Store.Run($"""
            UPDATE player SET clan = {clan}
            WHERE tag = {call.Player} AND EXISTS (
                SELECT * FROM clan_record WHERE clantag = {clan} AND status = {ClanStatus.Open} AND requiredlevel <= player.level)
            """);
        if (joined == 0) throw new Refusal("the clan takes no such member");
        ClanTalk.Greet(call, clan);
    }

    // There are not many neighbours without a clan: one who makes up founders would have them all.
    static bool FindsGuests(Call call) => Households.OfNewcomer(call.Store, call.Player, call.Now) is var household && (household == "" || call.Store.Value<long>($"""
        SELECT count(*) FROM clan JOIN player ON player.tag = founder WHERE household = {household} AND came > {call.Now.AddDays(-1).ToUnixTimeSeconds()}
        """) == 0);

    static bool IsFullFor(Call call, ClanRecord clan) => Households.IsOneTooMany(
        call, clan.Foundertag, () => call.Store.All($"SELECT tag FROM player WHERE clan = {clan.Clantag}", static row => row.GetString(0)));

    static ClanRecord Record(Call call, string clan) =>
        call.Store.Records<ClanRecord>($"SELECT * FROM clan_record WHERE clantag = {clan}") is [var found] ? found : throw new Refusal("there is no such clan");

    static void CheckFounder(Call call, string clan)
    {
        string? founder = call.Store.Value<string>($"SELECT founder FROM clan WHERE tag = {clan}");
        if (founder != call.Player) throw new Refusal("only the founder may do this");
    }
}
