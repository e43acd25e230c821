namespace Hopreel.Server.Database;

/// <summary>
/// Two counters in the database that tell whether a write-ahead log belongs to the database file beside it. SQLite applies any log that it finds, even an old
/// log beside a restored backup. Some tables would then be older than others although nothing is corrupt, and players could get gifts twice.
/// </summary>
/// <param name="Written">
/// How many transactions have written something. If the log belongs to the file, this value is at least as high with the log as without it.
/// </param>
/// <param name="Checkpointed">
/// The value of Written at the last checkpoint that copied all changes from the log into the database file. Without its log, the file must have at least this
/// value of Written.
/// </param>
readonly record struct WalCounters(long Written, long Checkpointed)
{
    public const string Query = "SELECT written, moved FROM progress";

    /// <summary>Runs in every transaction that has written something, so that every log contains the counters.</summary>
    /// <param name="checkpointed">
    /// The new value of Checkpointed. 0 if it is not known yet, for example because a tool that reads the database blocks the checkpoints. The stored value
    /// then stays, because it is still correct.
    /// </param>
    public static void Increment(Store store, long checkpointed) =>
        store.Run(
            $"""
            INSERT INTO progress (id, written, moved) VALUES (1, 1, {checkpointed})
            ON CONFLICT DO UPDATE SET written = written + 1, moved = iif(excluded.moved > 0, excluded.moved, moved)
            """
        );

    /// <summary>
    /// Runs when the database has just replaced a lost one, and continues the counter from the current time in milliseconds. The lost database cannot have
    /// counted that far. So if an operator then restores a backup of their own, the automatic backup counts as newer, and is kept (see Recovery.KeepBackup).
    /// </summary>
    public static void ContinueAfterLoss(Store store) =>
        store.Run(
            $"""
            INSERT INTO progress (id, written, moved) VALUES (1, {DateTimeOffset.UtcNow.ToUnixTimeMilliseconds()}, 0)
            ON CONFLICT DO UPDATE SET written = max(written, excluded.written)
            """
        );
}
