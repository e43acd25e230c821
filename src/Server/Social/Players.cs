using System.Text.Json;
using Hopreel.Server.Simulation;

namespace Hopreel.Server.Social;

/// <summary>What players see of each other: profiles, friends and rankings.</summary>
static class Players
{
    public const int NoCountry = 240;

    /// <summary>An error code: the player does not exist, or has been deleted.</summary>
    const int NoSuchPlayer = 103;

    const int MaxRows = 500,
        MaxSearchResults = 50,
        SecondsOnline = 600;

    /// <summary>
    /// How many players ahead of the caller, and how many behind, are in the part of the ranking around the caller. Early in a month, a player can pass about
    /// two hundred in an hour.
    /// </summary>
    const int PlayersAround = 200;

    /// <summary>The shared list of all players' names.</summary>
    const string NamesList = "names";

    static readonly Comparer<(long Score, string Tag)> monthOrder = Comparer<(long Score, string Tag)>.Create(
        static (one, other) => one.Score == other.Score ? string.CompareOrdinal(one.Tag, other.Tag) : other.Score.CompareTo(one.Score)
    );

    public static object SaveNick(Call call)
    {
        call.Store.Run(
            $"""
            UPDATE player SET nick = {call.Name("nick")}, country = {call.Number("country", NoCountry)} WHERE tag = {call.Player}
            """
        );
        UpdateNameInSearch(call);
        Newcomers.CreateCountryNeighbours(call);
        return Profile(call, call.Player);
    }

    public static object RequestProfile(Call call) => Profile(call, call.Text("usertag"));

    public static object Profile(Call call, string player)
    {
        if (Find(call, $"SELECT * FROM player_record WHERE usertag = {player}") is not [var found])
            throw new Refusal("there is no such player", NoSuchPlayer);
        var (clan, until) = player == call.Player ? Clans.LastRemoval(call) : default;
        return found with { Startourrank = Tournaments.CurrentPlace(call, player) ?? found.Startourrank, Sentfrom = clan, Sentuntil = until };
    }

    /// <summary>Makes other players the caller's friends, or removes them from the caller's friends. Returns the caller's profile.</summary>
    public static object Follow(Call call)
    {
        bool follows = call.Text("action") != "unfollow";
        var strangers = new List<string>();
        foreach (string other in call.Texts("someonetag"))
        {
            Mails.WithdrawFriendship(call, other);
            if (follows)
                Befriend(call, other);
            else
                call.Store.Run($"DELETE FROM follow WHERE player = {call.Player} AND followed = {other}");
            if (follows && !IsFan(call, other))
                strangers.Add(other);
        }
        Mails.OfferFriendship(call, strangers);
        return Profile(call, call.Player);
    }

    /// <summary>Adds another player to the caller's friends. Does nothing if that player does not exist or is the caller.</summary>
    public static void Befriend(Call call, string other) =>
        call.Store.Run($"INSERT OR IGNORE INTO follow (player, followed) SELECT {call.Player}, tag FROM player WHERE tag = {other} AND tag <> {call.Player}");

    public static object ListFriends(Call call) => List(ListType.Friends, Followed(call));

    public static object RankList(Call call)
    {
        var kind = (ListType)call.Number("listtype");
        if (kind == ListType.PersonalRankMonthAround)
            return MonthAroundCaller(call);
        if (kind == ListType.PersonalRankMonthGlobal)
            return MonthWithOwnPlace(call);
        return List(
            kind,
            kind switch
            {
                ListType.Friends => FriendsRanking(call),
                ListType.Following => Followed(call),
                ListType.Fans => Find(
                    call,
                    $"""
                    SELECT * FROM player_record WHERE usertag IN (SELECT player FROM follow WHERE followed = {call.Player})
                    ORDER BY totalscore DESC, usertag LIMIT {MaxRows}
                    """
                ),
                ListType.PersonalRankMonthCountry => BestOfMonth(call, call.Store.Value<long>($"SELECT country FROM player WHERE tag = {call.Player}")),
                ListType.StarTournamentPlayer => Tournaments.PlayersInField(call),
                ListType.PlayerSearching => Search(call),
                _ => BestOfAllTime(call),
            }
        );
    }

    public static Reply List(ListType kind, List<PlayerRecord> players) => new(new { arrfriendinfo = players }) { Listtype = (int)kind };

    /// <summary>Reads players as the caller sees them.</summary>
    public static List<PlayerRecord> Find(Call call, FormattableString query) => AsSeenBy(call, call.Store.Records<PlayerRecord>(query));

    /// <summary>Adds what depends on the caller and the time: the full addresses of pictures, who is online, and who is a friend.</summary>
    static List<PlayerRecord> AsSeenBy(Call call, IEnumerable<PlayerRecord> players)
    {
        HashSet<string> friends = [.. call.Store.All($"SELECT followed FROM follow WHERE player = {call.Player}", static row => row.GetString(0))];
        HashSet<string> fans = [.. call.Store.All($"SELECT player FROM follow WHERE followed = {call.Player}", static row => row.GetString(0))];
        return
        [
            .. players.Select(player =>
                player with
                {
                    Fbavatarurl = PictureAddress(call, player.Fbavatarurl),
                    Online = player.Online > call.UnixSeconds - SecondsOnline ? player.Online : 0,
                    Relations =
                        (friends.Contains(player.Usertag) ? PlayerRecord.Friend : 0)
                        + (player.Simulated != 0 || fans.Contains(player.Usertag) ? PlayerRecord.Fan : 0),
                }
            ),
        ];
    }

    /// <summary>How many members of the clan are online.</summary>
    public static long CountOnline(Call call, string clan) =>
        call.Store.Value<long>($"SELECT count(*) FROM player WHERE clan = {clan} AND seen > {call.UnixSeconds - SecondsOnline}");

    /// <summary>Whether another player has the caller among their friends. Neighbours (simulated players) always do.</summary>
    public static bool IsFan(Call call, string other) =>
        call.Store.Value<long>(
            $"""
            SELECT EXISTS (SELECT * FROM follow WHERE player = {other} AND followed = {call.Player}) OR EXISTS (SELECT * FROM neighbour WHERE tag = {other})
            """
        ) != 0;

    /// <summary>The full address of a player's picture. Empty if there is none: clients then show a face instead.</summary>
    public static string PictureAddress(Call call, string picture) => picture == "" ? "" : $"{call.BaseAddress}{picture}";

    /// <summary>
    /// The best players of the month. If the caller is not one of them, the caller is added at the end, and "own" is the caller's place, counted from 0.
    /// Otherwise, "own" is 0.
    /// </summary>
    static Reply MonthWithOwnPlace(Call call)
    {
        var players = BestOfMonth(call);
        long own = 0;
        if (!players.Exists(player => player.Usertag == call.Player))
        {
            players.AddRange(WithMonthScores(Find(call, $"SELECT * FROM player_record WHERE usertag = {call.Player}")));
            own = PlaceInMonth(call);
        }
        return new(new { arrfriendinfo = players, own }) { Listtype = (int)ListType.PersonalRankMonthGlobal };
    }

    /// <summary>The part of the month's ranking around the caller. "first" is the place of the first player in it, counted from 0.</summary>
    static Reply MonthAroundCaller(Call call)
    {
        int place = PlaceInMonth(call),
            first = Math.Max(0, place - PlayersAround);
        // Includes the caller, whose points may have grown much since the order was computed.
        var tags = OrderInMonth(call).Skip(first).Take(place - first + 1 + PlayersAround).Select(static player => player.Tag).Append(call.Player);
        var players = WithMonthScores(
            Find(
                call,
                $"""
                SELECT * FROM player_record WHERE usertag IN (SELECT value FROM json_each({JsonSerializer.Serialize(tags)}))
                ORDER BY monthscore DESC, usertag
                """
            )
        );
        return new(new { arrfriendinfo = players, first }) { Listtype = (int)ListType.PersonalRankMonthAround };
    }

    /// <summary>How many players are ahead of the caller in the month's ranking.</summary>
    public static int PlaceInMonth(Call call)
    {
        long own = call.Store.Value<long>($"SELECT max(points - points_before, 0) FROM player WHERE tag = {call.Player}");
        int place = OrderInMonth(call).BinarySearch((own, call.Player), monthOrder);
        return place < 0 ? ~place : place;
    }

    /// <summary>All players whom the caller can see, in the order of the month's ranking.</summary>
    static List<(long Score, string Tag)> OrderInMonth(Call call)
    {
        string group = AddressGroups.GroupSeenBy(call);
        return call.Lists.Get(call, $"order of the month {group}", () =>
            call.Store.All(
                $"SELECT max(points - points_before, 0), tag FROM player WHERE crowd IN ('', {group}) ORDER BY max(points - points_before, 0) DESC, tag",
                static row => (row.GetInt64(0), row.GetString(1))
            )
        );
    }

    /// <summary>The month's ranking of one country, or of all.</summary>
    static List<PlayerRecord> BestOfMonth(Call call, long? country = null) =>
        Best(
            call,
            $"players of the month in {country}",
            static player => player.Monthscore,
            group =>
                $"""
                    SELECT * FROM player_record WHERE usertag IN (
                        SELECT tag FROM player WHERE country = coalesce({country}, country) AND crowd IN ('', {group})
                        ORDER BY max(points - points_before, 0) DESC, tag LIMIT {MaxRows})
                    """
        );

    /// <summary>The same players, with their points of this month as the score.</summary>
    public static List<PlayerRecord> WithMonthScores(List<PlayerRecord> players) =>
        players.ConvertAll(static player => player with { Totalscore = player.Monthscore });

    /// <summary>The ranking of all time. It counts only points that were earned on this server, unlike profiles and lists of friends.</summary>
    static List<PlayerRecord> BestOfAllTime(Call call) =>
        Best(
            call,
            "players of all time",
            static player => player.Earnedscore,
            static group =>
                $"""
                    SELECT * FROM player_record WHERE usertag IN (
                        SELECT tag FROM player WHERE crowd IN ('', {group}) ORDER BY max(points - brought, 0) DESC, tag LIMIT {MaxRows})
                    """
        );

    /// <summary>
    /// A ranking that many players share, see <see cref="SharedLists"/>. Always contains the caller's own points as they are now, because players compare them
    /// with what they see in the game.
    /// </summary>
    /// <param name="query">Returns the query for players who see the isolated players of this group, see <see cref="AddressGroups.GroupSeenBy"/>.</param>
    static List<PlayerRecord> Best(Call call, string name, Func<PlayerRecord, long> scoreOf, Func<string, FormattableString> query)
    {
        string group = AddressGroups.GroupSeenBy(call);
        var best = call.Lists.Get(call, $"{name} {group}", () => call.Store.Records<PlayerRecord>(query(group)));
        var own = call.Store.Records<PlayerRecord>($"SELECT * FROM player_record WHERE usertag = {call.Player}");
        return AsSeenBy(
            call,
            best.Where(player => player.Usertag != call.Player)
                .Concat(own)
                .OrderByDescending(scoreOf)
                .ThenBy(static player => player.Usertag, StringComparer.Ordinal)
                .Take(MaxRows)
                .Select(player => player with { Totalscore = scoreOf(player) })
        );
    }

    /// <summary>
    /// Searches for players by their tag or a part of their name. The player with that tag comes first, and then those with the shortest names, so that nobody
    /// can hide a player behind others with similar names. Isolated players (see <see cref="AddressGroups"/>) come last.
    /// </summary>
    static List<PlayerRecord> Search(Call call)
    {
        string text = call.Text("search").Trim(' ', '#');
        if (text == "")
            return [];
        string addressHash = AddressGroups.AddressHashOf(call);
        List<string> tags =
        [
            text.ToUpperInvariant(),
            .. call
                .Lists.Get(call, NamesList, () => call.Store.Records<Name>($"SELECT tag, nick, crowd, points FROM player"))
                .Where(player => player.Nick.Contains(text, StringComparison.OrdinalIgnoreCase))
                .OrderByDescending(player => player.Crowd == "" || player.Crowd == addressHash)
                .ThenBy(static player => player.Nick.Length)
                .ThenByDescending(static player => player.Points)
                .ThenBy(static player => player.Tag, StringComparer.Ordinal)
                .Select(static player => player.Tag)
                .Take(MaxSearchResults),
        ];
        return
        [
            .. Find(call, $"SELECT * FROM player_record WHERE usertag IN (SELECT value FROM json_each({JsonSerializer.Serialize(tags)}))")
                .OrderBy(player => tags.IndexOf(player.Usertag))
                .Take(MaxSearchResults),
        ];
    }

    /// <summary>Makes the search find the caller by their new name at once, because players tell it to their friends, who then search for it.</summary>
    public static void UpdateNameInSearch(Call call) =>
        call.Lists.Replace(
            NamesList,
            player => player.Tag == call.Player,
            call.Store.Records<Name>($"SELECT tag, nick, crowd, points FROM player WHERE tag = {call.Player}")
        );

    /// <summary>The caller and their friends, in the order of the month's ranking.</summary>
    static List<PlayerRecord> FriendsRanking(Call call) =>
        WithMonthScores(
            Find(
                call,
                $"""
                SELECT * FROM player_record
                WHERE usertag = {call.Player} OR usertag IN (SELECT followed FROM follow WHERE player = {call.Player} LIMIT {MaxRows})
                ORDER BY monthscore DESC, usertag
                """
            )
        );

    static List<PlayerRecord> Followed(Call call) =>
        Find(
            call,
            $"""
            SELECT * FROM player_record WHERE usertag IN (SELECT followed FROM follow WHERE player = {call.Player})
            ORDER BY totalscore DESC, usertag LIMIT {MaxRows}
            """
        );

    /// <summary>What the search for players needs to know of each.</summary>
    sealed record Name(string Tag, string Nick, string Crowd, long Points);
}
