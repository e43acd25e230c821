namespace Hopreel.Server.Records;

/// <summary>
/// Tells whether a log belongs to the file that it lies beside. SQLite would lay any over it, also when a backup was put back: some tables would
/// then be of another day than the rest, each of them whole, and players could be given things twice.
/// </summary>
/// <param name="Written">How often something was. With its own log a file has come at least as far as without.</param>
/// <param name="Moved">So much of that was in the file itself by then, and still must be.</param>
readonly record struct Progress(long Written, long Moved)
{
    public const string Query = "SELECT written, moved FROM progress";

    /// <summary>Within each call that has written something, so every log says how far it goes.</summary>
    /// <param name="moved">0 while nobody knows yet, as when a tool that looks at the records keeps the log from being moved: what was in the file still is.</param>
    public static void Note(Store store, long moved) => store.Run(
        $"INSERT INTO progress VALUES (1, 1, {moved}) ON CONFLICT DO UPDATE SET written = written + 1, moved = iif(excluded.moved > 0, excluded.moved, moved)");
}
