namespace Hopreel.Server.Database;

/// <summary>
/// Two counters in the database that tell whether a write-ahead log belongs to the file beside it. SQLite applies any log that it finds, also an old one
/// beside a restored backup. Some tables would then be from another day than the rest without being corrupt, and players could get gifts twice.
/// </summary>
/// <param name="Written">How many transactions have written something. With its own log, a database has at least the value that it has without.</param>
/// <param name="Checkpointed">
/// The value of Written up to which all changes were in the file itself, not only in the log, when this was stored. They must still be there.
/// </param>
readonly record struct WalCounters(long Written, long Checkpointed)
{
    public const string Query = "SELECT written, moved FROM progress";

    /// <summary>Runs in every transaction that has written something, so that every log contains the counters.</summary>
    /// <param name="checkpointed">
    /// 0 if not known yet, for example while a tool that reads the database blocks the checkpoints. Then the last value stays, as it still holds.
    /// </param>
    public static void Increment(Store store, long checkpointed) =>
        store.Run(
            $"INSERT INTO progress VALUES (1, 1, {checkpointed}) ON CONFLICT DO UPDATE SET written = written + 1, moved = iif(excluded.moved > 0, excluded.moved, moved)"
        );
}
