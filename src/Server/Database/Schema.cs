/*
 * Brings a database to the newest schema, and can tell which schema version a database has. The
 * number of a version follows from its place in one list of SQL steps, so the list decides what is
 * created, what is still to be run and which columns a version has. Update first asks VersionOf,
 * which may refuse the file before anything is written, then runs the missing steps in order,
 * stores the new number, and last creates the temporary views. If a database has tables but no
 * number, VersionOf compares it with the columns that ColumnsOf gets by running the same steps in
 * an empty database in memory.
 */
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Database;

/// <summary>The database schema, and the migrations that bring an older database up to date.</summary>
static class Schema
{
    /// <summary>The lowest schema version that this server can use. Databases from before the first release have lower ones.</summary>
    const int FirstVersion = 18;

    /// <summary>
    /// The SQL of each schema version. The first one, <see cref="FirstVersion"/>, creates all tables and indexes, and each later one changes them. Only append
    /// to this list: an older database runs the steps that it has not run yet.
    /// </summary>
    static readonly string[] migrations =
    [
        """
            -- Times are Unix times in seconds unless the comment says milliseconds.

            -- A real player, or a neighbour (a simulated player).
            CREATE TABLE player (
                tag TEXT PRIMARY KEY,
                -- The name that other players see, or ''.
                nick TEXT NOT NULL DEFAULT '',
                -- The number of the face that the player has chosen, or ''.
                avatar TEXT NOT NULL DEFAULT '',
                -- The path of the player's picture on this server, or ''. The server itself never sets it.
                picture TEXT NOT NULL DEFAULT '',
                -- The game's number of the country. 240 if it is not known.
                country INTEGER NOT NULL DEFAULT 240,
                -- The social-network identity that the player used last, see the table "identity". Negative for neighbours, and NULL if there is none.
                network TEXT UNIQUE,
                -- When the player was created. 0 for neighbours.
                came INTEGER NOT NULL DEFAULT 0,
                -- When the player was last online.
                seen INTEGER NOT NULL DEFAULT 0,
                -- See AddressGroups.
                household TEXT NOT NULL DEFAULT '',
                crowd TEXT NOT NULL DEFAULT '',

                -- What other players see of the save. Real players' points, cups and shields grow no faster than ProgressLimit allows.
                level INTEGER NOT NULL DEFAULT 1,
                points INTEGER NOT NULL DEFAULT 0,
                stars INTEGER NOT NULL DEFAULT 0,
                spins INTEGER NOT NULL DEFAULT 0,
                wins INTEGER NOT NULL DEFAULT 0,
                -- How often the player had three stars in a row.
                star_wins INTEGER NOT NULL DEFAULT 0,
                -- All coins that the player has won.
                won INTEGER NOT NULL DEFAULT 0,
                -- When the player last had the season pass, in milliseconds.
                pass INTEGER NOT NULL DEFAULT 0,
                -- All stars ("cups") and shields that the player's game has ever counted for a tournament.
                cups INTEGER NOT NULL DEFAULT 0,
                shields INTEGER NOT NULL DEFAULT 0,
                -- Up to when the player would have had to play for these values, see ProgressLimit. 0 before the first save.
                played_until REAL NOT NULL DEFAULT 0,

                -- The points from before the player came to this server. They count in none of its rankings.
                brought INTEGER NOT NULL DEFAULT 0,
                -- The current month, see SimulatedWorld.MonthOf, and the points from before it. The month's rankings leave these out.
                month INTEGER NOT NULL DEFAULT 0,
                points_before INTEGER NOT NULL DEFAULT 0,
                -- The same for the month before, in case the clock was ahead and the current month has begun too early.
                last_month INTEGER NOT NULL DEFAULT 0,
                points_before_last INTEGER NOT NULL DEFAULT 0,

                -- The player's average points per day in tournaments, which decide how strong the next opponents are. 0 before the first tournament.
                pace REAL NOT NULL DEFAULT 0,
                -- The places in the last and in the best tournament. The first place is 0; -1 if there was no tournament yet.
                star_rank INTEGER NOT NULL DEFAULT -1,
                best_star_rank INTEGER NOT NULL DEFAULT -1,

                clan TEXT REFERENCES clan ON DELETE SET NULL,
                -- When the player joined the clan. 0 for neighbours.
                joined INTEGER NOT NULL DEFAULT 0,
                -- When the player last read the clan's messages, in milliseconds.
                looked INTEGER NOT NULL DEFAULT 0,
                -- When the player last asked the clan for lives.
                asked INTEGER NOT NULL DEFAULT 0,
                -- How many lives the player has sent to clan members who had asked for them.
                helps INTEGER NOT NULL DEFAULT 0,
                -- How many gifts to clans the player has bought, without those that are still to be delivered. -1 if the number was lost, see DataLoss.
                gifts INTEGER NOT NULL DEFAULT 0,

                -- How many invitations by the player have been rewarded, see SocialNetwork.RewardInviter.
                guests INTEGER NOT NULL DEFAULT 0,
                -- The number of the last grant that the player was given, and of the last one in their save.
                granted INTEGER NOT NULL DEFAULT 0,
                taken INTEGER NOT NULL DEFAULT 0
            ) WITHOUT ROWID;
            -- For the rankings of all time and of the month. With the columns after the tag, SQLite finds the order of the month in the index alone.
            CREATE INDEX player_earned ON player (max(points - brought, 0) DESC, tag);
            CREATE INDEX player_month ON player (max(points - points_before, 0) DESC, tag, points, points_before, country, crowd);
            -- Has all columns that are needed to add up a clan's members.
            CREATE INDEX player_clan ON player (clan, points, points_before, brought, helps) WHERE clan IS NOT NULL;
            CREATE INDEX player_household ON player (household, came) WHERE household <> '';
            CREATE INDEX player_crowd ON player (crowd) WHERE crowd <> '';

            -- The server's copy of a player's save, as JSON. "date" is when it was stored, and always later than that of the copy before.
            CREATE TABLE save (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE, date INTEGER NOT NULL, state BLOB NOT NULL);

            -- Finds the player at a login. A token is one that the server has issued, or the secret of a player's computer. "used" is when it was last used.
            CREATE TABLE token (
                hash BLOB PRIMARY KEY,
                player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                used INTEGER NOT NULL DEFAULT 0
            ) WITHOUT ROWID;
            CREATE INDEX token_player ON token (player);

            -- Proves who sends a request after the login.
            CREATE TABLE session (
                hash BLOB PRIMARY KEY,
                player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                ends INTEGER NOT NULL DEFAULT 0
            ) WITHOUT ROWID;
            CREATE INDEX session_player ON session (player);

            -- An identity in the social network, with the hash of its token. A player may have several. The identity of a deleted player has no player until
            -- somebody proves with its token that it is theirs.
            CREATE TABLE identity (id TEXT PRIMARY KEY, token BLOB NOT NULL, player TEXT REFERENCES player ON DELETE SET NULL) WITHOUT ROWID;
            CREATE INDEX identity_player ON identity (player);

            -- The identities that a player has tried on a day, as hashes. "day" is in days since 1970.
            CREATE TABLE brought (
                player TEXT REFERENCES player ON DELETE CASCADE,
                name BLOB,
                day INTEGER NOT NULL,
                PRIMARY KEY (player, name)
            ) WITHOUT ROWID;

            -- The identities of a player's friends in the social network.
            CREATE TABLE acquaintance (player TEXT REFERENCES player ON DELETE CASCADE, id TEXT, PRIMARY KEY (player, id)) WITHOUT ROWID;

            -- A player's friends in the game.
            CREATE TABLE follow (
                player TEXT REFERENCES player ON DELETE CASCADE,
                followed TEXT REFERENCES player ON DELETE CASCADE,
                PRIMARY KEY (player, followed)
            ) WITHOUT ROWID;
            CREATE INDEX follow_followed ON follow (followed);

            -- Who has invited a player. "inviter" is '' if it was lost, see DataLoss. "thanked" is 1 once the inviter has been rewarded.
            CREATE TABLE invitation (
                player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE,
                inviter TEXT NOT NULL,
                thanked INTEGER NOT NULL DEFAULT 0
            ) WITHOUT ROWID;

            -- A gift from the server, see Grants. It is either the name of a pack or a list of gifts as JSON.
            CREATE TABLE grant (
                player TEXT REFERENCES player ON DELETE CASCADE,
                -- When the gift was given, in milliseconds, or a little more: each of the player's grants has a higher number than the one before.
                number INTEGER,
                -- What the gift is for, such as 'mail'.
                source TEXT NOT NULL,
                pack TEXT,
                gifts BLOB,
                -- The player who is the reason for the gift, such as an invited friend, or ''.
                giver TEXT NOT NULL DEFAULT '',
                PRIMARY KEY (player, number)
            ) WITHOUT ROWID;

            -- A payment in the social network, as the network has sent it. "taken" is 1 if the player's save has the goods.
            CREATE TABLE payment (
                id TEXT PRIMARY KEY,
                player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                content BLOB NOT NULL,
                taken INTEGER NOT NULL DEFAULT 0
            ) WITHOUT ROWID;
            CREATE INDEX payment_player ON payment (player, taken);

            -- A letter to a player, see Mails.
            CREATE TABLE mail (
                id INTEGER PRIMARY KEY AUTOINCREMENT,
                -- The player who has sent the letter. In a letter from the fair, its name in letters.json and the year.
                sender TEXT NOT NULL,
                receiver TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                -- Where the letter comes from: 'friendlist', 'tavclan' (the clan) or 'admin' (the fair).
                source TEXT NOT NULL,
                type INTEGER NOT NULL,
                attachments TEXT NOT NULL,
                time INTEGER NOT NULL,
                -- 1 once the player has opened the letter.
                taken INTEGER NOT NULL DEFAULT 0,
                -- The character who has written a letter from the fair. It is stored here, because a letter may outlive its row in letters.json.
                writer TEXT NOT NULL DEFAULT ''
            );
            -- For a player's unopened letters, and for those that they have sent today.
            CREATE INDEX mail_receiver ON mail (receiver, taken, type);
            CREATE INDEX mail_sender ON mail (sender, type);

            CREATE TABLE clan (
                tag TEXT PRIMARY KEY,
                name TEXT NOT NULL,
                description TEXT NOT NULL,
                badge TEXT NOT NULL,
                required_level INTEGER NOT NULL,
                -- See ClanStatus.
                status INTEGER NOT NULL,
                country INTEGER NOT NULL,
                -- The leader: the player who has founded the clan, or who has taken over since.
                founder TEXT NOT NULL,
                -- The clan's best place in a tournament. The first place is 0; -1 if there was no tournament yet.
                best_rank INTEGER NOT NULL DEFAULT -1,
                -- When the next neighbour joins the clan, if a player has founded it. 0 if no more will.
                next_guest INTEGER NOT NULL DEFAULT 0
            ) WITHOUT ROWID;

            -- The neighbours who have joined a clan that a player has founded, and have not moved to another one. Includes those whom the clan has removed.
            CREATE TABLE guest (
                clan TEXT REFERENCES clan ON DELETE CASCADE,
                player TEXT REFERENCES player ON DELETE CASCADE,
                PRIMARY KEY (clan, player)
            ) WITHOUT ROWID;

            -- When a clan has removed a player. Has no reference to the clan, because that may be deleted before the player hears of it.
            CREATE TABLE sent_away (
                player TEXT REFERENCES player ON DELETE CASCADE,
                clan TEXT,
                time INTEGER NOT NULL,
                PRIMARY KEY (player, clan)
            ) WITHOUT ROWID;

            -- A message in a clan, see ClanChat.
            CREATE TABLE message (
                clan TEXT REFERENCES clan ON DELETE CASCADE,
                -- In milliseconds. No two messages of a clan have the same time.
                time INTEGER,
                player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                -- How many lives the player asks for. 99: a gift to all members. 0: only text.
                request INTEGER NOT NULL DEFAULT 0,
                -- The text: a line of a topic, the player whom it is about, and a number in it.
                topic TEXT NOT NULL DEFAULT '',
                line INTEGER NOT NULL DEFAULT 0,
                about TEXT NOT NULL DEFAULT '',
                number INTEGER NOT NULL DEFAULT 0,
                PRIMARY KEY (clan, time)
            ) WITHOUT ROWID;
            CREATE INDEX message_player ON message (player);

            -- Which player has answered which message. "missed" is 1 if the player has joined the clan after a gift, and gets no part of it.
            CREATE TABLE help (
                clan TEXT,
                time INTEGER,
                player TEXT,
                missed INTEGER NOT NULL DEFAULT 0,
                PRIMARY KEY (clan, time, player),
                FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
            ) WITHOUT ROWID;

            -- Which neighbour will answer which message, and when.
            CREATE TABLE promise (
                clan TEXT,
                time INTEGER,
                player TEXT,
                due INTEGER NOT NULL,
                PRIMARY KEY (clan, time, player),
                FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
            ) WITHOUT ROWID;

            -- The last hour for which the neighbours' messages in a clan have been written, in hours since 1970.
            CREATE TABLE talk (clan TEXT PRIMARY KEY REFERENCES clan ON DELETE CASCADE, hour INTEGER NOT NULL) WITHOUT ROWID;

            -- A group of players or clans that compete in one round of a tournament, see Matchmaking.
            CREATE TABLE field (
                id INTEGER PRIMARY KEY,
                -- See TournamentRound.
                round INTEGER NOT NULL,
                strength INTEGER NOT NULL,
                -- When the first real player or clan entered.
                begun INTEGER NOT NULL,
                -- How many real players or clans take part.
                taken INTEGER NOT NULL DEFAULT 1,
                -- 1 once the scores are final.
                settled INTEGER NOT NULL DEFAULT 0,
                -- Players who are new today compete only with new players from their own address: its hash, or ''.
                household TEXT NOT NULL DEFAULT ''
            );
            CREATE INDEX field_round ON field (round, strength);

            -- What a player collects in a field.
            CREATE TABLE effort (
                field INTEGER REFERENCES field ON DELETE CASCADE,
                player TEXT REFERENCES player ON DELETE CASCADE,
                -- For whom the player collects: their own tag, or that of their clan.
                entrant TEXT NOT NULL,
                -- The player's cups or shields when they entered. Only later ones count.
                start INTEGER NOT NULL,
                -- The score once it is final: after the end of the round, or after the player has deleted their data. NULL until then.
                final INTEGER,
                -- 1 once the player has claimed the result.
                claimed INTEGER NOT NULL DEFAULT 0,
                PRIMARY KEY (field, player)
            ) WITHOUT ROWID;

            -- These indexes also repeat what players have received, so that IntegrityCheck notices if a table has lost some of it.
            CREATE INDEX invitation_inviter ON invitation (inviter, thanked);
            CREATE INDEX help_player ON help (player);
            CREATE INDEX effort_player ON effort (player, claimed);

            -- An analytics event, see Analytics. "day" is when it arrived, in days since 1970.
            CREATE TABLE event (
                number INTEGER PRIMARY KEY,
                player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                -- The client's id for the event, so that it is stored only once.
                id TEXT NOT NULL,
                name TEXT NOT NULL,
                content TEXT NOT NULL,
                day INTEGER NOT NULL DEFAULT 0,
                UNIQUE (player, id)
            );
            CREATE INDEX event_day ON event (day, player);

            -- One row with the two values of WalCounters: "written" and, as "moved", its Checkpointed.
            CREATE TABLE progress (id INTEGER PRIMARY KEY, written INTEGER NOT NULL, moved INTEGER NOT NULL);
            """,
        """
            -- Some databases of the first version have this table. It found players by the id of their device, which is no secret.
            DROP TABLE IF EXISTS device;
            """,
        """
            -- The sqlite3 tool ignores foreign keys unless it is told not to. If it deleted a player, the rest of the player's data would stay, and their
            -- computer could not log in any more. The members of a deleted clan could not leave it. So these triggers refuse that, and say what to do.
            CREATE TRIGGER player_deleted AFTER DELETE ON player WHEN EXISTS (SELECT * FROM token WHERE player = old.tag)
            BEGIN SELECT RAISE(ABORT, 'Run "PRAGMA foreign_keys = on" first, so that everything that belongs to the player is deleted, too.'); END;
            CREATE TRIGGER clan_deleted AFTER DELETE ON clan WHEN EXISTS (SELECT * FROM player WHERE clan = old.tag)
            BEGIN SELECT RAISE(ABORT, 'Run "PRAGMA foreign_keys = on" first, so that the members leave the clan.'); END;
            -- Repairs what such deletions have already left behind.
            DELETE FROM token WHERE player NOT IN (SELECT tag FROM player);
            DELETE FROM session WHERE player NOT IN (SELECT tag FROM player);
            UPDATE identity SET player = NULL WHERE player NOT IN (SELECT tag FROM player);
            UPDATE player SET clan = NULL WHERE clan NOT IN (SELECT tag FROM clan);

            -- How many lives the player has received from clan members. It cannot be counted in the table "mail", because that keeps no old letters.
            ALTER TABLE player ADD COLUMN lives INTEGER NOT NULL DEFAULT 0;
            UPDATE player SET lives = (SELECT count(*) FROM mail WHERE receiver = tag AND type = 3);
            """,
        """
            -- The most shields that the clan has collected in a tournament. 0 if there was none since this column was added.
            ALTER TABLE clan ADD COLUMN best_score INTEGER NOT NULL DEFAULT 0;
            """,
        """
            -- How many lives members have given each other in this clan, including members who have left.
            ALTER TABLE clan ADD COLUMN lives_given INTEGER NOT NULL DEFAULT 0;
            UPDATE clan SET lives_given = (SELECT count(*) FROM help JOIN message USING (clan, time) WHERE clan = tag AND request <> 99);
            """,
        """
            -- Finds a letter between two players, and what a player has sent today, without reading all letters of the sender. On a server with many players, the
            -- fair and the neighbours have sent thousands.
            DROP INDEX mail_sender;
            CREATE INDEX mail_sender ON mail (sender, type, receiver, time);
            """,
    ];

    /// <summary>
    /// The newest version, counted from the list, so that appending a step raises it without
    /// another change. With the 6 steps here it is 18 + 6 - 1 = 23. CountSteps goes the other way:
    /// CountSteps(23) is 23 - 18 + 1 = 6. Inserting or removing a step would shift the numbers that
    /// existing databases have stored, and they would then skip a step or run one twice.
    /// Recovery.KeepBackup also compares the number in a backup with this one, to tell whether an
    /// older or a newer server has made it.
    /// </summary>
    public static int Version => FirstVersion + migrations.Length - 1;

    /// <summary>Returns all columns that a server with this schema version creates.</summary>
    public static List<Column> ColumnsOf(int version)
    {
        // Runs the real steps instead of keeping a second list of columns, which could differ from
        // the SQL. Each connection to ":memory:" has an empty database of its own, so the calls
        // for different versions do not see each other's tables. Without pooling, disposing the
        // connection closes it, and the database is gone. The version must be from FirstVersion to
        // Version: for 24, the range below would go beyond the end of the list and throw.
        using var database = new SqliteConnection("Data Source=:memory:;Pooling=false");
        // The database in memory exists only while this connection is open. So the steps and the
        // query that reads their result must both use it, and a second connection would find no
        // tables.
        database.Open();
        // Takes the steps up to and including this version: one for 18, three for 20, all six for
        // 23. The steps are joined with nothing in between, so each must end with a semicolon. If
        // a step ended with a comment instead, the first line of the next step would become part
        // of that comment.
        using var create = new SqliteCommand(string.Concat(migrations[..CountSteps(version)]), database);
        // Executes all statements of the text, not just the first one. The steps that repair or
        // count existing rows run here, too, but they find empty tables and change nothing. Only
        // the tables that result from them matter for the query below.
        create.ExecuteNonQuery();
        using var query = new SqliteCommand(
            """
            SELECT made.name, own.name, lower(own.type) FROM sqlite_schema AS made, pragma_table_info(made.name) AS own
            WHERE made.type = 'table' AND own.type <> ''
            """,
            database
        );
        // The numbers in the loop below are the positions in the SELECT: 0 is the table, 1 the
        // column and 2 the type. The parameters of Column have the same order, so a change to one
        // needs a change to the other. All three are strings, so the compiler would not notice if
        // two of them were swapped.
        using var row = query.ExecuteReader();
        // Copies the rows into a list, because the reader and the database are closed when the
        // method returns. Callers can then go through the columns as often as they like, without
        // any connection.
        var columns = new List<Column>();
        while (row.Read())
            columns.Add(new(row.GetString(0), row.GetString(1), row.GetString(2)));
        // The order is the one in which SQLite returns the rows, as the query has no ORDER BY.
        // VersionOf does not depend on it, because it only asks whether any column is missing.
        return columns;
    }

    /// <summary>
    /// Returns the schema version, or 0 for a new database. Throws if this server cannot use the database, for example because it comes from a newer server or
    /// from another program.
    /// </summary>
    public static int VersionOf(Store store)
    {
        // SQLite stores this number in the header of the file, and it is 0 until somebody sets it.
        // So 0 alone does not prove that the database is new, and the checks below also look at
        // sqlite_schema. For an empty file, that has no rows: both checks let it pass, and the
        // method returns 0. For tables without a number, the highest version whose columns all
        // exist is taken. If "player" has "lives" but "clan" has no "best_score", that is 20. If
        // no version fits, the result is Version, for which Update runs no steps.
        int version = (int)store.Value<long>($"PRAGMA user_version");
        // Rejects a database that has tables, but none with the name "player". Somebody has probably given the wrong path, so the file must not be changed.
        if (store.Value<long>($"SELECT count(*) > 0 AND NOT max(name = 'player') FROM sqlite_schema") != 0)
            throw new CannotStart("the file is the database of another program. Choose another file.");
        // A database that was restored from an SQL dump has tables, but no version, because the dump does not contain it. Its columns show the version.
        if (version == 0 && store.Value<long>($"SELECT count(*) FROM sqlite_schema") != 0)
            return Enumerable
                .Range(FirstVersion, migrations.Length)
                .LastOrDefault(known => !ColumnsOf(known).Exists(column => IsMissing(store, column)), Version);
        // The value 0 needs its exception because it is below 18, too. Here it can only mean a
        // database without tables, as one with tables has returned above. A number such as 17,
        // 1001 or a negative one is reported with the error code Store.Corrupt, like damage to the
        // file. Numbers from 24 to 1000 pass, because they may come from a newer server, and the
        // next line deals with them. FirstVersion itself is accepted.
        if (version is not 0 and (< FirstVersion or > 1000))
            throw new SqliteException($"No release of the server has the schema version {version}.", Store.Corrupt);
        // Lets 0 and the versions from 18 to 23 through. A higher one, such as 24, gets another
        // kind of exception than the line above: the file is probably intact, but this server has
        // no steps for its schema and none that lead back to an older one. The operator therefore
        // reads which server to start, instead of a message about a corrupt file.
        return version <= Version ? version : throw new CannotStart("the database was written by a newer server. Start that version of the server.");
    }

    /// <param name="views">SQL that creates the temporary views and triggers. They exist only while the server runs.</param>
    public static void Update(Store store, IEnumerable<string> views)
    {
        // Must come first, because it throws for a file that this server cannot use, and nothing
        // has been written by then. The result can differ from the number in the file: for a
        // database restored from an SQL dump, the file says 0 while this may be 23. That is why
        // the condition below reads the number from the file again instead of comparing this
        // variable. Otherwise such a database would get no number, and each start would have to
        // find out its version from its columns.
        int version = VersionOf(store);
        // Writes nothing if the schema is up to date, so that the server can start even if the disk is full.
        if (store.Value<long>($"PRAGMA user_version") != Version)
        {
            // Runs only what the database lacks, in the order of the list. A new database, version
            // 0, gets all six steps; version 20 has had three, so it gets the last three; version
            // 23 gets none. Steps must not be repeated, because creating a table or adding a
            // column that exists already is an error in SQLite. The text of a FormattableString is
            // a format in which braces mark placeholders. The steps have no braces and get no
            // arguments, so a new step with braces, for example in a JSON default, would need
            // care.
            foreach (string step in migrations[CountSteps(version)..])
                store.Run(FormattableStringFactory.Create(step));
            store.Run(FormattableStringFactory.Create($"PRAGMA user_version = {Version}"));
        }
        // Outside the condition, because temporary views and triggers are not stored in the
        // database file, and even an up-to-date database needs them again at each start. They come
        // after the steps so that they can use tables and columns that a step has only just
        // created.
        foreach (string view in views)
            store.Run(FormattableStringFactory.Create(view));
    }

    public static bool IsMissing(Store store, Column column) =>
        store.Value<long>($"SELECT count(*) FROM pragma_table_info({column.Table}) WHERE name = {column.Name} COLLATE NOCASE") == 0;

    /// <summary>How many of the <see cref="migrations"/> a database with this version has run.</summary>
    static int CountSteps(int version) => version == 0 ? 0 : version - FirstVersion + 1;

    /// <param name="Type">The name that SQLite's function typeof returns for the column's values.</param>
    public readonly record struct Column(string Table, string Name, string Type);
}
