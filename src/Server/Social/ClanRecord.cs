namespace Hopreel.Server.Social;

/// <summary>A clan, as clients receive it. Each parameter has the name that the protocol uses, and is a column of the <see cref="View"/>.</summary>
sealed record ClanRecord(
    string Clantag,
    string Name,
    string Desc,
    string Badge,
    long Requiredlevel,
    long Status,
    long Location,
    string Foundertag,
    long Member,
    long Maxmember,
    long Level,
    long Score,
    long Seasoncore,
    long Totalhelps,
    long Bestctrank,
    long Bestctscore
)
{
    /// <summary>Lives that members have given each other in the last seven days.</summary>
    public long? Weeklyhelps { get; init; }

    /// <summary>The Unix time from which the caller, whom the clan has removed, can join it again. Null if no ban applies.</summary>
    public long? Awayuntil { get; init; }

    /// <summary>
    /// The tag of the player who will lead the clan when its founder leaves. Null if there is no other real player, or if the caller is not the founder.
    /// </summary>
    public string? Heirtag { get; init; }

    public string? Heirnick { get; init; }

    /// <summary>SQL that computes the level of a clan from the rows of its members.</summary>
    public const string LevelOfMembers = "1 + count(*) / 10";

    /// <summary>How many members a clan can have, as SQL.</summary>
    public const string MaxMembers = "50";

    /// <summary>Limited to 32 bits, because clients would show 0 for a larger number.</summary>
    public long Score
    {
        get => Math.Min(field, int.MaxValue);
        init;
    } = Score;

    /// <summary>Limited to 32 bits, because clients would show 0 for a larger number.</summary>
    public long Seasoncore
    {
        get => Math.Min(field, int.MaxValue);
        init;
    } = Seasoncore;

    public const string View = $"""
        CREATE TEMP VIEW clan_record AS SELECT
            clan.tag AS clantag, name, description AS desc, badge, required_level AS requiredlevel,
            CASE WHEN status = 0 AND count(*) >= {MaxMembers} THEN 3 ELSE status END AS status, clan.country AS location,
            founder AS foundertag, count(*) AS member, {MaxMembers} AS maxmember, {LevelOfMembers} AS level,
            sum(max(points - brought, 0)) AS score, sum(max(points - points_before, 0)) AS seasoncore,
            lives_given AS totalhelps, best_rank AS bestctrank, best_score AS bestctscore
        FROM clan CROSS JOIN player ON player.clan = clan.tag GROUP BY clan.tag -- CROSS JOIN reads the clans in the order of their tags
        """;
}
