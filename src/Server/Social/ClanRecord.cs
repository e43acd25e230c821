namespace Hopreel.Server.Social;

/// <summary>A clan as games show it. Each parameter has the name that the protocol uses, and is a column of the view.</summary>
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
    long Bestctrank
)
{
    /// <summary>Lives that members have given each other in the last seven days.</summary>
    public long? Weeklyhelps { get; init; }

    /// <summary>Until when the caller cannot join, as the clan has removed them: in seconds. Null if that does not apply.</summary>
    public long? Awayuntil { get; init; }

    /// <summary>The player who will lead the clan when its founder leaves. Only the founder is told. Null if there is no other real player.</summary>
    public string? Heirtag { get; init; }

    public string? Heirnick { get; init; }

    /// <summary>SQL: the level of a clan, computed from the rows of its members, and how many members it can have.</summary>
    public const string LevelOfMembers = "1 + count(*) / 10",
        MaxMembers = "50";

    // Games read both as 32-bit numbers, and would show 0 for a larger one.
    public long Score
    {
        get => Math.Min(field, int.MaxValue);
        init;
    } = Score;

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
            sum(helps) AS totalhelps, best_rank AS bestctrank
        FROM clan CROSS JOIN player ON player.clan = clan.tag GROUP BY clan.tag -- CROSS JOIN reads the clans in the order of their tags
        """;
}
