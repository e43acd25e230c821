namespace Hopreel.Server.Database;

/// <summary>
/// Tells a player's client at once when something has happened that concerns the player, so that the client need not ask all the time. The notifications come
/// from database triggers, so they work whichever code writes the change.
/// </summary>
sealed class Notifier : IDisposable
{
    /// <summary>
    /// SQL that creates the triggers. They notify a player who gets a letter, a message in the clan, a payment or a reward for an invitation, and a player who
    /// joins or leaves a clan, becomes its leader or takes part in a tournament for it.
    /// </summary>
    public static readonly string[] Triggers =
    [
        "CREATE TEMP TRIGGER letter_comes AFTER INSERT ON mail BEGIN SELECT notify(new.receiver); END",
        """
            CREATE TEMP TRIGGER clan_speaks AFTER INSERT ON message
            BEGIN SELECT notify(tag) FROM player WHERE clan = new.clan AND tag <> new.player AND NOT EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = player.tag); END
            """,
        "CREATE TEMP TRIGGER clan_changes AFTER UPDATE OF clan ON player BEGIN SELECT notify(new.tag); END",
        "CREATE TEMP TRIGGER clan_passes AFTER UPDATE OF founder ON clan BEGIN SELECT notify(new.founder); END",
        """
            CREATE TEMP TRIGGER clan_competes AFTER INSERT ON effort WHEN new.entrant <> new.player
            BEGIN SELECT notify(new.player) WHERE NOT EXISTS (SELECT * FROM neighbour WHERE neighbour.tag = new.player); END
            """,
        "CREATE TEMP TRIGGER friend_comes AFTER INSERT ON grant WHEN new.source = 'invitation' BEGIN SELECT notify(new.player); END",
        "CREATE TEMP TRIGGER payment_comes AFTER INSERT ON payment BEGIN SELECT notify(new.player); END",
    ];

    /// <summary>How long a request waits for the next notification. Shorter than the clients' timeout of 30 seconds.</summary>
    static readonly TimeSpan maxWait = TimeSpan.FromSeconds(20);

    readonly Lock gate = new();
    readonly Dictionary<string, (int Count, TaskCompletionSource Next)> players = [];

    /// <summary>How many requests of each player are waiting now. A player with several computers can have more than one.</summary>
    readonly Dictionary<string, int> waiting = [];

    int maxOnline;
    bool isClosed;

    public void Notify(string player)
    {
        lock (gate)
        {
            var (count, next) = Find(player);
            players[player] = (count + 1, new(TaskCreationOptions.RunContinuationsAsynchronously));
            next.TrySetResult();
        }
    }

    /// <summary>
    /// Waits for the player's next notification, but no longer than <see cref="maxWait"/>. Returns how many notifications the player has had since the server
    /// started.
    /// </summary>
    /// <param name="knownCount">How many notifications the client knows of. If this is not the current number, the method returns at once.</param>
    public async Task<int> Wait(string player, long knownCount)
    {
        var (count, next) = Find(player);
        if (count != knownCount || isClosed)
            return count;
        CountWaiting(player, 1);
        await next.Task.WaitAsync(maxWait).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        CountWaiting(player, -1);
        return Find(player).Count;
    }

    /// <summary>Returns how many players were online at once since the last call, at most. The game of each of them keeps a request waiting here.</summary>
    public int TakeMaxOnline()
    {
        lock (gate)
        {
            int max = maxOnline;
            maxOnline = waiting.Count;
            return max;
        }
    }

    /// <summary>Ends all waiting, so that the server can stop.</summary>
    public void Dispose()
    {
        lock (gate)
        {
            isClosed = true;
            foreach (var (_, next) in players.Values)
                next.TrySetResult();
        }
    }

    void CountWaiting(string player, int change)
    {
        lock (gate)
        {
            waiting[player] = waiting.GetValueOrDefault(player) + change;
            if (waiting[player] == 0)
                waiting.Remove(player);
            maxOnline = Math.Max(maxOnline, waiting.Count);
        }
    }

    (int Count, TaskCompletionSource Next) Find(string player)
    {
        lock (gate)
        {
            if (!players.TryGetValue(player, out var found))
                players[player] = found = (0, new(TaskCreationOptions.RunContinuationsAsynchronously));
            return found;
        }
    }
}
