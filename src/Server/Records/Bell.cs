namespace Hopreel.Server.Records;

/// <summary>
/// Tells a player's game at once when something has happened that concerns the player, so that the game need not ask all the time. Database triggers do it,
/// so it works whichever code writes the change.
/// </summary>
sealed class Bell : IDisposable
{
    /// <summary>
    /// The triggers. They ring for a player who gets a letter, a message in the clan, a reward for an invitation or a payment, and for one who joins, leaves
    /// or now leads a clan.
    /// </summary>
    public static readonly string[] Ropes =
    [
        "CREATE TEMP TRIGGER letter_comes AFTER INSERT ON mail BEGIN SELECT ring(new.receiver); END",
        """
        CREATE TEMP TRIGGER clan_speaks AFTER INSERT ON message
        BEGIN SELECT ring(tag) FROM player WHERE clan = new.clan AND tag <> new.player AND NOT EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = player.tag); END
        """,
        "CREATE TEMP TRIGGER clan_changes AFTER UPDATE OF clan ON player BEGIN SELECT ring(new.tag); END",
        "CREATE TEMP TRIGGER clan_passes AFTER UPDATE OF founder ON clan BEGIN SELECT ring(new.founder); END",
        "CREATE TEMP TRIGGER friend_comes AFTER INSERT ON grant WHEN new.source = 'invitation' BEGIN SELECT ring(new.player); END",
        "CREATE TEMP TRIGGER payment_comes AFTER INSERT ON payment BEGIN SELECT ring(new.player); END",
    ];

    /// <summary>How long a request waits for the next ring. Shorter than the games' timeout of 30 seconds.</summary>
    static readonly TimeSpan longest = TimeSpan.FromSeconds(20);

    readonly Lock gate = new();
    readonly Dictionary<string, (int Rings, TaskCompletionSource Next)> players = [];
    bool isClosed;

    public void Ring(string player)
    {
        lock (gate)
        {
            var (rings, next) = Find(player);
            players[player] = (rings + 1, new(TaskCreationOptions.RunContinuationsAsynchronously));
            next.TrySetResult();
        }
    }

    /// <summary>Waits until it rings for the player, or for <see cref="longest"/>. Returns how often it has rung for them since the server started.</summary>
    /// <param name="heard">How many rings the game knows of. If there were more since, the method returns at once.</param>
    public async Task<int> Wait(string player, long heard)
    {
        var (rings, next) = Find(player);
        if (rings != heard || isClosed) return rings;
        await next.Task.WaitAsync(longest).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        return Find(player).Rings;
    }

    /// <summary>Ends all waiting, so that the server can stop.</summary>
    public void Dispose()
    {
        lock (gate)
        {
            isClosed = true;
            foreach (var (_, next) in players.Values) next.TrySetResult();
        }
    }

    (int Rings, TaskCompletionSource Next) Find(string player)
    {
        lock (gate)
        {
            if (!players.TryGetValue(player, out var found)) players[player] = found = (0, new(TaskCreationOptions.RunContinuationsAsynchronously));
            return found;
        }
    }
}
