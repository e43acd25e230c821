using System.Text.Json.Serialization;
using Hopreel.Server.World;

namespace Hopreel.Server.Social;

/// <summary>A player as games show him, under the protocol's names: a column of the view each.</summary>
/// <param name="Avatar">The number of the face that he has chosen; empty for that of his tag.</param>
/// <param name="Monthscore">What he has earned this month: lists of the month show it as his score.</param>
/// <param name="Earnedscore">The same of all that he has earned here, and not brought along.</param>
/// <param name="Tristarwins">How often he had three stars in a row.</param>
/// <param name="Battlepass">When he was last known to have the season pass, in milliseconds.</param>
/// <param name="Online">When he was last there, in seconds; 0 for who has left.</param>
sealed record PlayerRecord(
    string Usertag, string Nick, string Avatar, long Country, long Level, long Totalscore, [property: JsonIgnore] long Monthscore, [property: JsonIgnore] long Earnedscore,
    long Totalstars, long Totalattempts, long Totalwins, long Tristarwins, long Battlepass,
    string Fbavatarurl, long Online, long Livesdonated, long Livesreceived,
    string Clantag, string Clanname, string Clanbadge, long Clanlevel, long Startourrank, long Beststrank,
    [property: JsonIgnore] long Simulated)
{
    /// <summary>He is among the friends of whoever asks, and whoever asks is among his.</summary>
    public const int Friend = 1, Fan = 2;

    /// <summary>Games know the field. What it was is made of a name and a magic word, which others could find out from it at home.</summary>
    public long Facebookid => 0;

    /// <summary>The sum of what holds.</summary>
    public int Relations { get; init; }

    /// <summary>The clan that has sent him away last, for him alone.</summary>
    public string? Sentfrom { get; init; }

    /// <summary>Until when he stays away from it, in seconds.</summary>
    public long? Sentuntil { get; init; }

    public const string View = $"""
        CREATE TEMP VIEW player_record AS SELECT
            player.tag AS usertag, nick, avatar, player.country, player.level, points AS totalscore, max(points - points_before, 0) AS monthscore,
            max(points - brought, 0) AS earnedscore,
            stars AS totalstars, spins AS totalattempts, wins AS totalwins, star_wins AS tristarwins, pass AS battlepass,
            picture AS fbavatarurl, seen AS online,
            helps AS livesdonated, (SELECT count(*) FROM mail WHERE receiver = player.tag AND type = 3) AS livesreceived,
            coalesce(clan.tag, '') AS clantag, coalesce(clan.name, '') AS clanname, coalesce(clan.badge, '') AS clanbadge,
            CASE WHEN clan.tag IS NULL THEN 0 ELSE (SELECT {ClanRecord.LevelOfMembers} FROM player AS member WHERE member.clan = clan.tag) END AS clanlevel,
            star_rank AS startourrank, best_star_rank AS beststrank, coalesce(player.{Neighbour.IsOne}, 0) AS simulated, crowd
        FROM player LEFT JOIN clan ON clan.tag = player.clan
        """;
}
