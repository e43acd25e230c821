using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Database;

/// <summary>The database schema, and the migrations that bring an older database up to date.</summary>
static class Schema
{
    /// <summary>The SQL of each schema version. Only append to this list: an older database runs the steps that it has not run yet.</summary>
    static readonly string[] migrations =
    [
        """
            CREATE TABLE clan (
                tag TEXT PRIMARY KEY,
                name TEXT NOT NULL,
                description TEXT NOT NULL,
                badge TEXT NOT NULL,
                required_level INTEGER NOT NULL,
                status INTEGER NOT NULL,
                country INTEGER NOT NULL,
                founder TEXT NOT NULL
            ) WITHOUT ROWID;
            CREATE TABLE player (
                tag TEXT PRIMARY KEY,
                nick TEXT NOT NULL DEFAULT '',
                country INTEGER NOT NULL DEFAULT 240,
                level INTEGER NOT NULL DEFAULT 1,
                picture TEXT NOT NULL DEFAULT '',
                seen INTEGER NOT NULL DEFAULT 0,
                clan TEXT REFERENCES clan ON DELETE SET NULL,
                network TEXT UNIQUE,
                network_token BLOB
            ) WITHOUT ROWID;
            CREATE INDEX player_clan ON player (clan);

            CREATE TABLE device (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE) WITHOUT ROWID;
            CREATE TABLE token (hash BLOB PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE) WITHOUT ROWID;
            CREATE TABLE session (hash BLOB PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE) WITHOUT ROWID;
            CREATE TABLE save (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE, date INTEGER NOT NULL, state BLOB NOT NULL);
            CREATE INDEX device_player ON device (player);
            CREATE INDEX token_player ON token (player);
            CREATE INDEX session_player ON session (player);

            CREATE TABLE follow (
                player TEXT REFERENCES player ON DELETE CASCADE,
                followed TEXT REFERENCES player ON DELETE CASCADE,
                PRIMARY KEY (player, followed)
            ) WITHOUT ROWID;
            CREATE INDEX follow_followed ON follow (followed);
            CREATE TABLE invitation (player TEXT PRIMARY KEY REFERENCES player ON DELETE CASCADE, inviter TEXT NOT NULL) WITHOUT ROWID;

            CREATE TABLE message (
                clan TEXT REFERENCES clan ON DELETE CASCADE,
                time INTEGER,
                content TEXT NOT NULL,
                PRIMARY KEY (clan, time)
            ) WITHOUT ROWID;
            CREATE TABLE mail (
                id INTEGER PRIMARY KEY AUTOINCREMENT,
                sender TEXT NOT NULL,
                receiver TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                source TEXT NOT NULL,
                type INTEGER NOT NULL,
                attachments TEXT NOT NULL,
                time INTEGER NOT NULL,
                taken INTEGER NOT NULL DEFAULT 0
            );
            CREATE INDEX mail_receiver ON mail (receiver);
            CREATE INDEX mail_sender ON mail (sender);

            CREATE TABLE enrolment (entrant TEXT, round INTEGER, PRIMARY KEY (entrant, round)) WITHOUT ROWID;
            CREATE TABLE claim (
                player TEXT REFERENCES player ON DELETE CASCADE,
                clans INTEGER,
                round INTEGER NOT NULL,
                PRIMARY KEY (player, clans)
            ) WITHOUT ROWID;
            """,
        """
            CREATE TABLE event (
                number INTEGER PRIMARY KEY,
                player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                id TEXT NOT NULL,
                name TEXT NOT NULL,
                content TEXT NOT NULL,
                UNIQUE (player, id)
            );
            """,
        """
            -- Which player has answered which message.
            CREATE TABLE help (
                clan TEXT,
                time INTEGER,
                player TEXT,
                PRIMARY KEY (clan, time, player),
                FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
            ) WITHOUT ROWID;
            """,
        """
            -- Rankings count the lives that players have sent and received. These indexes have all that is needed for it.
            DROP INDEX mail_receiver;
            DROP INDEX mail_sender;
            CREATE INDEX mail_receiver ON mail (receiver, taken, type);
            CREATE INDEX mail_sender ON mail (sender, type);
            """,
        """
            -- These views are now created at each start.
            DROP VIEW IF EXISTS player_record;
            DROP VIEW IF EXISTS clan_record;
            """,
        """
            -- Gifts from the server, see Grants. player.granted: the last number that the player was given. player.taken: the last one in their save.
            CREATE TABLE grant (
                player TEXT REFERENCES player ON DELETE CASCADE,
                number INTEGER,
                source TEXT NOT NULL,
                pack TEXT,
                gifts BLOB,
                PRIMARY KEY (player, number)
            ) WITHOUT ROWID;
            ALTER TABLE player ADD COLUMN granted INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN taken INTEGER NOT NULL DEFAULT 0;
            """,
        """
            -- A player may have several identities in the social network. player.network is the one that they used last, and the only one that others see. The
            -- identity of a deleted player waits until somebody proves with its token that it is theirs.
            CREATE TABLE identity (id TEXT PRIMARY KEY, token BLOB NOT NULL, player TEXT REFERENCES player ON DELETE SET NULL) WITHOUT ROWID;
            CREATE INDEX identity_player ON identity (player);
            INSERT INTO identity SELECT network, network_token, tag FROM player WHERE network_token IS NOT NULL;
            ALTER TABLE player DROP COLUMN network_token;

            -- Pictures have to be on this server, so that a game that shows them contacts no other.
            UPDATE player SET picture = '' WHERE picture LIKE '%://%';

            -- Messages and tournament entries are deleted together with their player.
            ALTER TABLE message ADD COLUMN player TEXT REFERENCES player ON DELETE CASCADE;
            UPDATE message SET player = (SELECT tag FROM player WHERE instr(content || '@@', 'usertag@;' || tag || '@@'));
            DELETE FROM message WHERE player IS NULL;
            CREATE INDEX message_player ON message (player);
            CREATE TRIGGER player_leaves AFTER DELETE ON player BEGIN DELETE FROM enrolment WHERE entrant = old.tag; END;
            CREATE TRIGGER clan_ends AFTER DELETE ON clan BEGIN DELETE FROM enrolment WHERE entrant = old.tag; END;
            DELETE FROM enrolment WHERE entrant NOT IN (SELECT tag FROM player UNION SELECT tag FROM clan);
            """,
        """
            -- What other players see of a save. points_before: the points from before this month.
            ALTER TABLE player ADD COLUMN points INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN points_before INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN month INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN stars INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN spins INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN wins INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN star_wins INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN pass INTEGER NOT NULL DEFAULT 0;
            UPDATE player SET points = max(0, CAST(json_extract(CAST(state AS TEXT), '$.slotsDataLT.levelPoints') AS INTEGER))
            FROM save WHERE player = tag AND json_valid(CAST(state AS TEXT)) AND json_type(CAST(state AS TEXT), '$.slotsDataLT.levelPoints') IN ('integer', 'real');
            UPDATE player SET points_before = points;
            """,
        """
            -- field: a group of players or clans that compete in one round of a tournament. effort: what a player has collected there since "start", for
            -- themselves or for their clan.
            DROP TRIGGER player_leaves;
            DROP TRIGGER clan_ends;
            DROP TABLE enrolment;
            DROP TABLE claim;
            CREATE TABLE field (
                id INTEGER PRIMARY KEY,
                round INTEGER NOT NULL,
                strength INTEGER NOT NULL,
                begun INTEGER NOT NULL,
                taken INTEGER NOT NULL DEFAULT 1,
                settled INTEGER NOT NULL DEFAULT 0
            );
            CREATE INDEX field_round ON field (round, strength);
            CREATE TABLE effort (
                field INTEGER REFERENCES field ON DELETE CASCADE,
                player TEXT REFERENCES player ON DELETE CASCADE,
                entrant TEXT NOT NULL,
                start INTEGER NOT NULL,
                final INTEGER,
                claimed INTEGER NOT NULL DEFAULT 0,
                PRIMARY KEY (field, player)
            ) WITHOUT ROWID;
            CREATE INDEX effort_player ON effort (player);
            ALTER TABLE player ADD COLUMN cups INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN shields INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN pace REAL NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN star_rank INTEGER NOT NULL DEFAULT -1;
            ALTER TABLE player ADD COLUMN best_star_rank INTEGER NOT NULL DEFAULT -1;
            ALTER TABLE clan ADD COLUMN best_rank INTEGER NOT NULL DEFAULT -1;
            """,
        """
            -- From now on, the server writes the clans' messages itself. The old ones can go, as no game had a window to show them.
            DROP TABLE help;
            DROP TABLE message;
            CREATE TABLE message (
                clan TEXT REFERENCES clan ON DELETE CASCADE,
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
            -- Which player has answered which message. missed: the player joined after a gift, and has no part in it.
            CREATE TABLE help (
                clan TEXT,
                time INTEGER,
                player TEXT,
                missed INTEGER NOT NULL DEFAULT 0,
                PRIMARY KEY (clan, time, player),
                FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
            ) WITHOUT ROWID;
            -- Which simulated player will answer which message. due: when, in seconds.
            CREATE TABLE promise (
                clan TEXT,
                time INTEGER,
                player TEXT,
                due INTEGER NOT NULL,
                PRIMARY KEY (clan, time, player),
                FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
            ) WITHOUT ROWID;
            -- The last hour since 1970 for which the simulated players' messages have been written.
            CREATE TABLE talk (clan TEXT PRIMARY KEY REFERENCES clan ON DELETE CASCADE, hour INTEGER NOT NULL) WITHOUT ROWID;
            -- asked: when the player last asked the clan for lives, in seconds. gifts: how many gifts to clans they have ever bought. won: all coins that they
            -- have won.
            ALTER TABLE player ADD COLUMN asked INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN gifts INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN won INTEGER NOT NULL DEFAULT 0;
            """,
        """
            -- When the player last read the clan's messages, in milliseconds.
            ALTER TABLE player ADD COLUMN looked INTEGER NOT NULL DEFAULT 0;
            """,
        """
            -- next_guest: when the next simulated player joins a clan that a player has founded, in seconds, or 0 if no more will. guest: those who have joined
            -- so far.
            ALTER TABLE clan ADD COLUMN next_guest INTEGER NOT NULL DEFAULT 0;
            UPDATE clan SET next_guest = unixepoch() WHERE founder IN (SELECT tag FROM player WHERE network IS NULL OR network >= '0');
            CREATE TABLE guest (
                clan TEXT REFERENCES clan ON DELETE CASCADE,
                player TEXT REFERENCES player ON DELETE CASCADE,
                PRIMARY KEY (clan, player)
            ) WITHOUT ROWID;
            """,
        """
            -- With these, the rankings of all time and of the month read only the best players.
            CREATE INDEX player_points ON player (points DESC, tag);
            CREATE INDEX player_month ON player (max(points - points_before, 0) DESC, tag);
            """,
        """
            -- The values that others see of a save grow no faster than anybody can play, see ProgressLimit. played_until: up to when the player would have
            -- had to play for them, in seconds, or 0 before the first save. last_month, points_before_last: the values of month and points_before until this
            -- month.
            ALTER TABLE player ADD COLUMN played_until REAL NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN last_month INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN points_before_last INTEGER NOT NULL DEFAULT 0;
            UPDATE player SET played_until = date - 86400 FROM save WHERE player = tag;

            -- came: when the player was created, in seconds, or 0 for long ago. household: a hash of the address that they came from, or '' for this computer.
            -- crowd: see AddressGroups. field.household: players who are new today compete only with other new players from their own address.
            ALTER TABLE player ADD COLUMN came INTEGER NOT NULL DEFAULT 0;
            ALTER TABLE player ADD COLUMN household TEXT NOT NULL DEFAULT '';
            ALTER TABLE player ADD COLUMN crowd TEXT NOT NULL DEFAULT '';
            CREATE INDEX player_household ON player (household, came) WHERE household <> '';
            CREATE INDEX player_crowd ON player (crowd) WHERE crowd <> '';
            ALTER TABLE field ADD COLUMN household TEXT NOT NULL DEFAULT '';

            -- The number of the face that the player has chosen.
            ALTER TABLE player ADD COLUMN avatar TEXT NOT NULL DEFAULT '';

            -- thanked: whether the inviter has been rewarded. Until now, that happened at once. guests: how many invitations the player has been rewarded for.
            ALTER TABLE invitation ADD COLUMN thanked INTEGER NOT NULL DEFAULT 0;
            UPDATE invitation SET thanked = 1;
            ALTER TABLE player ADD COLUMN guests INTEGER NOT NULL DEFAULT 0;
            UPDATE player SET guests = (SELECT count(*) FROM invitation WHERE inviter = tag);

            -- helps: how often the player has sent a life to a clan member. Both indexes have all columns that are needed to add up a clan's members, or to
            -- count the players ahead of somebody. There are no more of them, as each save has to update them.
            ALTER TABLE player ADD COLUMN helps INTEGER NOT NULL DEFAULT 0;
            UPDATE player SET helps = (SELECT count(*) FROM mail WHERE sender = tag AND type = 3);
            DROP INDEX player_clan;
            CREATE INDEX player_clan ON player (clan, points, points_before, helps) WHERE clan IS NOT NULL;
            DROP INDEX player_month;
            CREATE INDEX player_month ON player (max(points - points_before, 0) DESC, tag, points, points_before, country, crowd);

            -- mended: the tables from which corruption has taken rows about the player, such as opened letters. The indexes repeat what players have
            -- received, so that IntegrityCheck notices if a table has lost some of it.
            ALTER TABLE player ADD COLUMN mended TEXT NOT NULL DEFAULT '';
            CREATE INDEX invitation_inviter ON invitation (inviter, thanked);
            CREATE INDEX help_player ON help (player);
            DROP INDEX effort_player;
            CREATE INDEX effort_player ON effort (player, claimed);

            -- A token is either one that the server has issued or the secret of a player's computer. used: when it was last used. ends: when the session ends.
            -- Both are in seconds. Sessions from before are deleted, and games log in again.
            ALTER TABLE token ADD COLUMN used INTEGER NOT NULL DEFAULT 0;
            DELETE FROM session;
            ALTER TABLE session ADD COLUMN ends INTEGER NOT NULL DEFAULT 0;
            -- awaits_secret: whether the device id also finds the player for a game that has a secret. Only true for ids from before there were secrets.
            ALTER TABLE device ADD COLUMN awaits_secret INTEGER NOT NULL DEFAULT 1;

            -- brought: the social-network identities that a player has tried on a day, as hashes. acquaintance: the player's friends in the social network.
            CREATE TABLE brought (
                player TEXT REFERENCES player ON DELETE CASCADE,
                name BLOB,
                day INTEGER NOT NULL,
                PRIMARY KEY (player, name)
            ) WITHOUT ROWID;
            CREATE TABLE acquaintance (player TEXT REFERENCES player ON DELETE CASCADE, id TEXT, PRIMARY KEY (player, id)) WITHOUT ROWID;

            -- Which character has written a letter from the fair. It is stored here, as a letter may outlive its row in letters.json.
            ALTER TABLE mail ADD COLUMN writer TEXT NOT NULL DEFAULT '';
            UPDATE mail SET writer = CASE WHEN sender LIKE 'Midsummer %' THEN 'watchman' WHEN sender LIKE 'Halloween %' THEN 'ticketlady' ELSE 'bear' END
            WHERE source = 'admin';

            -- When the event arrived, in days since 1970.
            ALTER TABLE event ADD COLUMN day INTEGER NOT NULL DEFAULT 0;
            UPDATE event SET day = unixepoch() / 86400;
            CREATE INDEX event_day ON event (day, player);
            """,
        """
            -- When the player joined the clan, in seconds, or 0 for long ago.
            ALTER TABLE player ADD COLUMN joined INTEGER NOT NULL DEFAULT 0;
            -- Players whom a clan has removed, and when. Has no reference to the clan, as that may be deleted before the player hears of it.
            CREATE TABLE sent_away (
                player TEXT REFERENCES player ON DELETE CASCADE,
                clan TEXT,
                time INTEGER NOT NULL,
                PRIMARY KEY (player, clan)
            ) WITHOUT ROWID;
            -- The player who is the reason for a gift, such as an invited friend.
            ALTER TABLE grant ADD COLUMN giver TEXT NOT NULL DEFAULT '';
            -- Until now, the message that a player has joined looked as if the player had written it.
            UPDATE message SET topic = 'Clan.Came' WHERE topic = 'Talk.Hello' AND about = player;
            """,
        """
            -- One row with the counters that are described in WalCounters.
            CREATE TABLE progress (id INTEGER PRIMARY KEY, written INTEGER NOT NULL, moved INTEGER NOT NULL);
            """,
        """
            -- Payments in the social network, as the network has sent them. taken: whether the player's save has the goods.
            CREATE TABLE payment (
                id TEXT PRIMARY KEY,
                player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
                content BLOB NOT NULL,
                taken INTEGER NOT NULL DEFAULT 0
            ) WITHOUT ROWID;
            CREATE INDEX payment_player ON payment (player, taken);
            """,
        """
            -- A corrupt database is no longer repaired: its automatic backup takes its place.
            ALTER TABLE player DROP COLUMN mended;

            -- The points that the player had before they came to this server. They count in none of its rankings.
            ALTER TABLE player ADD COLUMN brought INTEGER NOT NULL DEFAULT 0;
            DROP INDEX player_points;
            CREATE INDEX player_earned ON player (max(points - brought, 0) DESC, tag);
            DROP INDEX player_clan;
            CREATE INDEX player_clan ON player (clan, points, points_before, brought, helps) WHERE clan IS NOT NULL;
            """,
    ];

    /// <summary>The known results of <see cref="ColumnsOf"/>. Each takes about 20 milliseconds, and every start needs the same one twice.</summary>
    static readonly ConcurrentDictionary<int, List<Column>> columnsByVersion = [];

    public static int Version => migrations.Length;

    /// <summary>The first schema version whose servers overwrite deleted data in the file.</summary>
    public const int FirstWithSecureDelete = 16;

    /// <summary>Returns all columns that a server with this schema version creates.</summary>
    public static List<Column> ColumnsOf(int version) => columnsByVersion.GetOrAdd(version, FindColumns);

    static List<Column> FindColumns(int version)
    {
        using var database = new SqliteConnection("Data Source=:memory:;Pooling=false");
        database.Open();
        using var create = new SqliteCommand(string.Concat(migrations[..version]), database);
        create.ExecuteNonQuery();
        using var query = new SqliteCommand(
            """
            SELECT made.name, own.name, lower(own.type) FROM sqlite_schema AS made, pragma_table_info(made.name) AS own
            WHERE made.type = 'table' AND own.type <> ''
            """,
            database
        );
        using var row = query.ExecuteReader();
        var columns = new List<Column>();
        while (row.Read())
            columns.Add(new(row.GetString(0), row.GetString(1), row.GetString(2)));
        return columns;
    }

    /// <summary>
    /// Returns the schema version, or 0 for a new database. Throws if this server cannot use the database, for example because it comes from a newer server or
    /// from another program.
    /// </summary>
    public static int VersionOf(Store store)
    {
        int version = (int)store.Value<long>($"PRAGMA user_version");
        // Rejects a database that has tables, but none with the name "player". Somebody has probably given the wrong path, so the file must not be changed.
        if (store.Value<long>($"SELECT count(*) > 0 AND NOT max(name = 'player') FROM sqlite_schema") != 0)
            throw new CannotStart("the file is the database of another program. Choose another file.");
        if (version == 0 && store.Value<long>($"SELECT count(*) FROM sqlite_schema") != 0)
        {
            int found = FindVersion(store);
            throw new CannotStart(
                $"the database comes from an SQL dump, which does not contain the schema version. {AdviceToSetVersion(found > 0 ? found : Version)}"
            );
        }
        if (version is < 0 or > 1000)
            throw new SqliteException("The schema version is not valid.", Store.Corrupt);
        return version <= Version ? version : throw new CannotStart("the database was written by a newer server. Start that version of the server.");
    }

    /// <summary>
    /// Throws if the database lacks a column that a server with its schema version creates. Either the version is wrong, because somebody has set it after
    /// restoring an SQL dump, or the database is corrupt or incomplete.
    /// </summary>
    public static void ThrowIfIncomplete(Store store)
    {
        int version = VersionOf(store);
        foreach (var column in ColumnsOf(version).Where(column => !HasColumn(store, column)))
        {
            if (FindVersion(store) is > 0 and var found)
                throw new CannotStart($"the database has the schema version {version}, but the tables of version {found}. {AdviceToSetVersion(found)}");
            throw new SqliteException($"The column {column.Table}.{column.Name} is missing.", Store.Corrupt);
        }
    }

    /// <summary>Returns the schema version whose columns the database has, or 0 if there is none. Ignores columns that somebody has added.</summary>
    static int FindVersion(Store store)
    {
        var versions = Enumerable.Range(1, Version).Select(ColumnsOf).ToList();
        var present = versions.SelectMany(static columns => columns).Where(column => HasColumn(store, column)).ToHashSet();
        return versions.FindLastIndex(present.SetEquals) + 1;
    }

    static bool HasColumn(Store store, Column column) =>
        store.Value<long>($"SELECT count(*) FROM pragma_table_info({column.Table}) WHERE name = {column.Name} COLLATE NOCASE") > 0;

    static string AdviceToSetVersion(int version) => $"Set the right version with: sqlite3 FILE 'PRAGMA user_version = {version}'";

    /// <param name="views">SQL that creates the temporary views and triggers. They exist only while the server runs.</param>
    public static void Update(Store store, IEnumerable<string> views)
    {
        int version = VersionOf(store);
        // Writes nothing if the schema is up to date, so that the server can start even if the disk is full.
        if (version < Version)
        {
            foreach (string step in migrations[version..])
                store.Run(FormattableStringFactory.Create(step));
            store.Run(FormattableStringFactory.Create($"PRAGMA user_version = {Version}"));
        }
        foreach (string view in views)
            store.Run(FormattableStringFactory.Create(view));
    }

    /// <param name="Type">The name that SQLite's function typeof returns for the column's values.</param>
    public readonly record struct Column(string Table, string Name, string Type);
}
