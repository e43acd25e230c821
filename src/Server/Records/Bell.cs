namespace Hopreel.Server.Records;

/// <summary>
/// Rings for a player when somebody has something for him, so that he hears of it at once and need not ask all the time. The records ring it
/// themselves, whoever writes to them.
/// </summary>
sealed class Bell : IDisposable
{
    /// <summary>
    /// When it rings: for a letter, for what is said in the player's clan, when he was sent away or leads it now, when somebody whom he has invited comes, and
    /// when he has paid for something.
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

    /// <summary>Shorter than the games' patience with an answer.</summary>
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

    /// <summary>Waits for the next ring, for a while. Returns how often it has rung for the player since the server has started.</summary>
    /// <param name="heard">So many he knows of: if there were others, there is nothing to wait for.</param>
    public async Task<int> Wait(string player, long heard)
    {
        var (rings, next) = Find(player);
        if (rings != heard || isClosed) return rings;
        await next.Task.WaitAsync(longest).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        return Find(player).Rings;
    }

    /// <summary>Nobody waits any more.</summary>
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
