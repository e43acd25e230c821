namespace Hopreel.Server.Social;

/// <inheritdoc cref="PlayerRecord"/>
sealed record ClanRecord(
    string Clantag, string Name, string Desc, string Badge, long Requiredlevel, long Status, long Location, string Foundertag,
    long Member, long Maxmember, long Level, long Score, long Seasoncore, long Totalhelps, long Bestctrank)
{
    /// <summary>Lives that its members have given there in the last seven days.</summary>
    public long? Weeklyhelps { get; init; }

    /// <summary>Until when whoever asks stays away, as he was sent away: in seconds.</summary>
    public long? Awayuntil { get; init; }

    /// <summary>Who will lead it when its founder leaves, for him alone; nobody if no other player is there.</summary>
    public string? Heirtag { get; init; }

    public string? Heirnick { get; init; }

    /// <summary>The level of a clan from the rows of its members, and how many it takes.</summary>
    public const string LevelOfMembers = "1 + count(*) / 10", MostMembers = "50";

    // Games count both in 32 bits, and show 0 for more.
    public long Score { get => Math.Min(field, int.MaxValue); init; } = Score;

    public long Seasoncore { get => Math.Min(field, int.MaxValue); init; } = Seasoncore;

    public const string View = $"""
        CREATE TEMP VIEW clan_record AS SELECT
            clan.tag AS clantag, name, description AS desc, badge, required_level AS requiredlevel,
            CASE WHEN status = 0 AND count(*) >= {MostMembers} THEN 3 ELSE status END AS status, clan.country AS location,
            founder AS foundertag, count(*) AS member, {MostMembers} AS maxmember, {LevelOfMembers} AS level,
            sum(max(points - brought, 0)) AS score, sum(max(points - points_before, 0)) AS seasoncore,
            sum(helps) AS totalhelps, best_rank AS bestctrank
        FROM clan CROSS JOIN player ON player.clan = clan.tag GROUP BY clan.tag -- clan by clan, in their order
        """;
}
