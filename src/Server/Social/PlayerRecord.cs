using System.Text.Json.Serialization;
using Hopreel.Server.Simulation;

namespace Hopreel.Server.Social;

/// <summary>A player, as clients receive them. Each parameter has the name that the protocol uses, and is a column of the <see cref="View"/>.</summary>
/// <param name="Avatar">
/// The number of the face that the player has chosen. Empty if they have chosen none: clients then show a face that depends on the tag.
/// </param>
/// <param name="Monthscore">Points that were earned this month. The month's rankings show them as the score.</param>
/// <param name="Earnedscore">Points that were earned on this server, without those from before the player came here.</param>
/// <param name="Tristarwins">How often the player had three stars in a row.</param>
/// <param name="Battlepass">The Unix time at which the player last had the season pass, in milliseconds.</param>
/// <param name="Online">The Unix time at which the player was last seen. 0 if they are offline.</param>
sealed record PlayerRecord(
    string Usertag,
    string Nick,
    string Avatar,
    long Country,
    long Level,
    long Totalscore,
    [property: JsonIgnore] long Monthscore,
    [property: JsonIgnore] long Earnedscore,
    long Totalstars,
    long Totalattempts,
    long Totalwins,
    long Tristarwins,
    long Battlepass,
    string Fbavatarurl,
    long Online,
    long Livesdonated,
    long Livesreceived,
    string Clantag,
    string Clanname,
    string Clanbadge,
    long Clanlevel,
    long Startourrank,
    long Beststrank,
    [property: JsonIgnore] long Simulated
)
{
    /// <summary>Value in <see cref="Relations"/>: the player is among the caller's friends.</summary>
    public const int Friend = 1;

    /// <summary>Value in <see cref="Relations"/>: the caller is among the player's friends.</summary>
    public const int Fan = 2;

    /// <summary>
    /// Always 0. Clients expect this field, but other players must not see the real identity. It is computed from a name and a password, and somebody who
    /// knows it could guess the password offline.
    /// </summary>
    public long Facebookid => 0;

    /// <summary>The sum of <see cref="Friend"/> and <see cref="Fan"/>, as far as they apply.</summary>
    public int Relations { get; init; }

    /// <summary>The tag of the clan that last removed the player. Only the player themselves gets this value.</summary>
    public string? Sentfrom { get; init; }

    /// <summary>The Unix time from which the player can join the clan in <see cref="Sentfrom"/> again.</summary>
    public long? Sentuntil { get; init; }

    public const string View = $"""
        CREATE TEMP VIEW player_record AS SELECT
            player.tag AS usertag, nick, avatar, player.country, player.level, points AS totalscore, max(points - points_before, 0) AS monthscore,
            max(points - brought, 0) AS earnedscore,
            stars AS totalstars, spins AS totalattempts, wins AS totalwins, star_wins AS tristarwins, pass AS battlepass,
            picture AS fbavatarurl, seen AS online,
            helps AS livesdonated, lives AS livesreceived,
            coalesce(clan.tag, '') AS clantag, coalesce(clan.name, '') AS clanname, coalesce(clan.badge, '') AS clanbadge,
            CASE WHEN clan.tag IS NULL THEN 0 ELSE (SELECT {ClanRecord.LevelOfMembers} FROM player AS member WHERE member.clan = clan.tag) END AS clanlevel,
            star_rank AS startourrank, best_star_rank AS beststrank, coalesce(player.{Neighbour.SqlCondition}, 0) AS simulated, crowd
        FROM player LEFT JOIN clan ON clan.tag = player.clan
        """;
}
