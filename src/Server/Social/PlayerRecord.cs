namespace Hopreel.Server.Social;

/// <summary>A player as games show him, under the protocol's names: a column of the view each.</summary>
/// <param name="Online">When he was last there, in seconds; 0 for who has left.</param>
sealed record PlayerRecord(
    string Usertag, string Nick, long Country, long Level, long Totalscore,
    long Facebookid, string Fbavatarurl, long Online, long Livesdonated, long Livesreceived,
    string Clantag, string Clanname, string Clanbadge, long Startourrank, long Beststrank)
{
    public const string View = """
        CREATE TEMP VIEW player_record AS SELECT
            player.tag AS usertag, nick, player.country, player.level, player.level * 100 AS totalscore,
            CAST(coalesce(network, 0) AS INTEGER) AS facebookid, picture AS fbavatarurl, seen AS online,
            (SELECT count(*) FROM mail WHERE sender = player.tag AND type = 3) AS livesdonated,
            (SELECT count(*) FROM mail WHERE receiver = player.tag AND type = 3) AS livesreceived,
            coalesce(clan.tag, '') AS clantag, coalesce(clan.name, '') AS clanname, coalesce(clan.badge, '') AS clanbadge,
            -1 AS startourrank, -1 AS beststrank
        FROM player LEFT JOIN clan ON clan.tag = player.clan
        """;
}
