/*
 * Keeps a database file's tables in step with the server by using SQLite's user_version as the
 * count of steps already applied, so a step's position in the array is the version it upgrades
 * from.
 */
using System.Runtime.CompilerServices;

namespace Hopreel.Server;

/// <summary>The tables, and how an older file comes to have them.</summary>
static class Schema
{
    /// <summary>What each version adds. Append only: a file takes the steps that it lacks.</summary>
    static readonly string[] steps =
    [
        """
        CREATE TABLE player (
            tag TEXT PRIMARY KEY,
            nick TEXT NOT NULL DEFAULT '',
            country INTEGER NOT NULL DEFAULT 240,
            network TEXT UNIQUE,
            network_token BLOB
        ) WITHOUT ROWID;
        CREATE TABLE device (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE) WITHOUT ROWID;
        CREATE TABLE token (hash BLOB PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE) WITHOUT ROWID;
        CREATE TABLE session (hash BLOB PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE) WITHOUT ROWID;
        CREATE TABLE save (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE, date INTEGER NOT NULL, state TEXT NOT NULL);
        CREATE INDEX device_player ON device (player);
        CREATE INDEX token_player ON token (player);
        CREATE INDEX session_player ON session (player);
        """,
    ];

    /// <returns>The version that the file now has.</returns>
    public static int Update(Store store)
    {
        // SQLite reports 0 for a file where this number was never set, so a new database takes the
        // same path as an old one and runs every step.
        int version = (int)store.Value<long>($"PRAGMA user_version");
        // Checked before anything is written, so a file with a higher version stays unchanged.
        if (version > steps.Length) throw new InvalidDataException("the records were written by a newer server");
        // With one step, version 0 runs steps[0], while version 1 gives an empty range and runs
        // nothing.
        foreach (string step in steps[version..]) store.Run(FormattableStringFactory.Create(step));
        store.Run(FormattableStringFactory.Create($"PRAGMA user_version = {steps.Length}"));
        return steps.Length;
    }
}
