/*
 * Brings a database file to the newest layout by running those SQL texts in steps that it has not
 * had yet. The file keeps their number in user_version: Update gets it from VersionOf, which
 * throws for files that this server can't use, then runs the missing steps in order, stores the
 * new number and makes the views. A table's present shape is what the steps leave together: step
 * 10 drops message and help and makes them with other columns, and step 18 removes mended, which
 * step 14 added. HasMade searches only these texts, so it also knows tables dropped since, such as
 * claim.
 */
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>The tables, and how an older file comes to have them.</summary>
static class Schema
{
    /// <summary>What each version adds. Append only: a file takes the steps that it lacks.</summary>
    static readonly string[] steps =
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
        -- Who has answered which message.
        CREATE TABLE help (
            clan TEXT,
            time INTEGER,
            player TEXT,
            PRIMARY KEY (clan, time, player),
            FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
        ) WITHOUT ROWID;
        """,
        """
        -- Rankings count the lives of all players: with these, they need not look at each letter.
        DROP INDEX mail_receiver;
        DROP INDEX mail_sender;
        CREATE INDEX mail_receiver ON mail (receiver, taken, type);
        CREATE INDEX mail_sender ON mail (sender, type);
        """,
        """
        -- They are made anew with each start.
        DROP VIEW IF EXISTS player_record;
        DROP VIEW IF EXISTS clan_record;
        """,
        """
        -- What players have been given: a pack, or gifts. Each knows his last number, and up to which his save has them.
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
        -- A player may have several names in the social network, of which others know the one that he used last. A name whose player is gone
        -- waits for whoever can prove that it is his.
        CREATE TABLE identity (id TEXT PRIMARY KEY, token BLOB NOT NULL, player TEXT REFERENCES player ON DELETE SET NULL) WITHOUT ROWID;
        CREATE INDEX identity_player ON identity (player);
        INSERT INTO identity SELECT network, network_token, tag FROM player WHERE network_token IS NOT NULL;
        ALTER TABLE player DROP COLUMN network_token;

        -- Pictures lie on this server: whoever shows one calls no other.
        UPDATE player SET picture = '' WHERE picture LIKE '%://%';

        -- What somebody has written or entered goes with him.
        ALTER TABLE message ADD COLUMN player TEXT REFERENCES player ON DELETE CASCADE;
        UPDATE message SET player = (SELECT tag FROM player WHERE instr(content || '@@', 'usertag@;' || tag || '@@'));
        DELETE FROM message WHERE player IS NULL;
        CREATE INDEX message_player ON message (player);
        CREATE TRIGGER player_leaves AFTER DELETE ON player BEGIN DELETE FROM enrolment WHERE entrant = old.tag; END;
        CREATE TRIGGER clan_ends AFTER DELETE ON clan BEGIN DELETE FROM enrolment WHERE entrant = old.tag; END;
        DELETE FROM enrolment WHERE entrant NOT IN (SELECT tag FROM player UNION SELECT tag FROM clan);
        """,
        """
        -- What others see of a player's save; and of his points, those from before this month.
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
        -- A field is a group that competes in a round of a tournament. Each counts from what he had at the start, for himself or for his clan.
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
        -- The server writes the clans' messages itself. Nobody has read one of the old ones yet: there was no window for them.
        DROP TABLE help;
        DROP TABLE message;
        CREATE TABLE message (
            clan TEXT REFERENCES clan ON DELETE CASCADE,
            time INTEGER,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            -- So many lives; 99 is a gift to all, and 0 just words.
            request INTEGER NOT NULL DEFAULT 0,
            -- What is said: a line of a topic, about somebody, with a number in it.
            topic TEXT NOT NULL DEFAULT '',
            line INTEGER NOT NULL DEFAULT 0,
            about TEXT NOT NULL DEFAULT '',
            number INTEGER NOT NULL DEFAULT 0,
            PRIMARY KEY (clan, time)
        ) WITHOUT ROWID;
        CREATE INDEX message_player ON message (player);
        -- Who has answered which message, or was not there for a gift.
        CREATE TABLE help (
            clan TEXT,
            time INTEGER,
            player TEXT,
            missed INTEGER NOT NULL DEFAULT 0,
            PRIMARY KEY (clan, time, player),
            FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
        ) WITHOUT ROWID;
        -- Who will answer one, and when.
        CREATE TABLE promise (
            clan TEXT,
            time INTEGER,
            player TEXT,
            due INTEGER NOT NULL,
            PRIMARY KEY (clan, time, player),
            FOREIGN KEY (clan, time) REFERENCES message ON DELETE CASCADE
        ) WITHOUT ROWID;
        -- Up to which hour neighbours have spoken.
        CREATE TABLE talk (clan TEXT PRIMARY KEY REFERENCES clan ON DELETE CASCADE, hour INTEGER NOT NULL) WITHOUT ROWID;
        -- When a player last asked his clan for lives, in seconds; how many gifts to clans he has ever bought, and how many coins he has won.
        ALTER TABLE player ADD COLUMN asked INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE player ADD COLUMN gifts INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE player ADD COLUMN won INTEGER NOT NULL DEFAULT 0;
        """,
        """
        -- When a player last looked at what his clan says, in milliseconds.
        ALTER TABLE player ADD COLUMN looked INTEGER NOT NULL DEFAULT 0;
        """,
        """
        -- When the next neighbour joins a clan that a player has founded, in seconds, or 0 for no more; and who has come there so far.
        ALTER TABLE clan ADD COLUMN next_guest INTEGER NOT NULL DEFAULT 0;
        UPDATE clan SET next_guest = unixepoch() WHERE founder IN (SELECT tag FROM player WHERE network IS NULL OR network >= '0');
        CREATE TABLE guest (
            clan TEXT REFERENCES clan ON DELETE CASCADE,
            player TEXT REFERENCES player ON DELETE CASCADE,
            PRIMARY KEY (clan, player)
        ) WITHOUT ROWID;
        """,
        """
        -- Rankings begin with the best, of all time and of the month, and look at nobody else.
        CREATE INDEX player_points ON player (points DESC, tag);
        CREATE INDEX player_month ON player (max(points - points_before, 0) DESC, tag);
        """,
        """
        -- What others see of a save grows no faster than anybody can play: up to when a player would have had to play for it, in seconds, and 0 before his
        -- first save. The month before the one for which his points count, and those from before it.
        ALTER TABLE player ADD COLUMN played_until REAL NOT NULL DEFAULT 0;
        ALTER TABLE player ADD COLUMN last_month INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE player ADD COLUMN points_before_last INTEGER NOT NULL DEFAULT 0;
        UPDATE player SET played_until = date - 86400 FROM save WHERE player = tag;

        -- When a player came for the first time, in seconds, or 0 for long ago; and from where, or '' for this computer. Newcomers have a field with
        -- their own, and a crowd of them keeps to itself: see Households.
        ALTER TABLE player ADD COLUMN came INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE player ADD COLUMN household TEXT NOT NULL DEFAULT '';
        ALTER TABLE player ADD COLUMN crowd TEXT NOT NULL DEFAULT '';
        CREATE INDEX player_household ON player (household, came) WHERE household <> '';
        CREATE INDEX player_crowd ON player (crowd) WHERE crowd <> '';
        ALTER TABLE field ADD COLUMN household TEXT NOT NULL DEFAULT '';

        -- The face that a player has chosen, by its number.
        ALTER TABLE player ADD COLUMN avatar TEXT NOT NULL DEFAULT '';

        -- Whether whoever has invited somebody was thanked for it, and how often he was. Until now, it happened at once.
        ALTER TABLE invitation ADD COLUMN thanked INTEGER NOT NULL DEFAULT 0;
        UPDATE invitation SET thanked = 1;
        ALTER TABLE player ADD COLUMN guests INTEGER NOT NULL DEFAULT 0;
        UPDATE player SET guests = (SELECT count(*) FROM invitation WHERE inviter = tag);

        -- How often a player has helped somebody in his clan. Whoever adds up a clan's members, or counts those before a player, finds all he needs in
        -- the index. Each save writes them anew, so there are no more of them.
        ALTER TABLE player ADD COLUMN helps INTEGER NOT NULL DEFAULT 0;
        UPDATE player SET helps = (SELECT count(*) FROM mail WHERE sender = tag AND type = 3);
        DROP INDEX player_clan;
        CREATE INDEX player_clan ON player (clan, points, points_before, helps) WHERE clan IS NOT NULL;
        DROP INDEX player_month;
        CREATE INDEX player_month ON player (max(points - points_before, 0) DESC, tag, points, points_before, country, crowd);

        -- From which tables damage has taken some of what the records knew about him, such as letters that he has opened. The indexes say once more what
        -- players have had: see Soundness.
        ALTER TABLE player ADD COLUMN mended TEXT NOT NULL DEFAULT '';
        CREATE INDEX invitation_inviter ON invitation (inviter, thanked);
        CREATE INDEX help_player ON help (player);
        DROP INDEX effort_player;
        CREATE INDEX effort_player ON effort (player, claimed);

        -- A token is what the server has given a player, or the secret of one of his computers. When they were used last, and when sessions end, in seconds.
        -- Those from before have ended: games log in again.
        ALTER TABLE token ADD COLUMN used INTEGER NOT NULL DEFAULT 0;
        DELETE FROM session;
        ALTER TABLE session ADD COLUMN ends INTEGER NOT NULL DEFAULT 0;
        -- Whether a computer's name leads on also the first secret that comes with it: those from before there were secrets.
        ALTER TABLE device ADD COLUMN awaits_secret INTEGER NOT NULL DEFAULT 1;

        -- The names of the social network that a player has brought on a day, as hashes; and whom he knows there.
        CREATE TABLE brought (
            player TEXT REFERENCES player ON DELETE CASCADE,
            name BLOB,
            day INTEGER NOT NULL,
            PRIMARY KEY (player, name)
        ) WITHOUT ROWID;
        CREATE TABLE acquaintance (player TEXT REFERENCES player ON DELETE CASCADE, id TEXT, PRIMARY KEY (player, id)) WITHOUT ROWID;

        -- Who at the fair has written a letter: it outlives its row in letters.json.
        ALTER TABLE mail ADD COLUMN writer TEXT NOT NULL DEFAULT '';
        UPDATE mail SET writer = CASE WHEN sender LIKE 'Midsummer %' THEN 'watchman' WHEN sender LIKE 'Halloween %' THEN 'ticketlady' ELSE 'bear' END
        WHERE source = 'admin';

        -- On which day, since 1970, an event came here.
        ALTER TABLE event ADD COLUMN day INTEGER NOT NULL DEFAULT 0;
        UPDATE event SET day = unixepoch() / 86400;
        CREATE INDEX event_day ON event (day, player);
        """,
        """
        -- When a player has joined his clan, in seconds, or 0 for long ago.
        ALTER TABLE player ADD COLUMN joined INTEGER NOT NULL DEFAULT 0;
        -- Who was sent away from which clan, and when. It may be gone before he hears of it.
        CREATE TABLE sent_away (
            player TEXT REFERENCES player ON DELETE CASCADE,
            clan TEXT,
            time INTEGER NOT NULL,
            PRIMARY KEY (player, clan)
        ) WITHOUT ROWID;
        -- Whom a gift is owed to, such as a friend who has come.
        ALTER TABLE grant ADD COLUMN giver TEXT NOT NULL DEFAULT '';
        -- Who had joined a clan said something there that he had never said.
        UPDATE message SET topic = 'Clan.Came' WHERE topic = 'Talk.Hello' AND about = player;
        """,
        """
        -- One row: how often something was written, and how much of that is known to be in the file itself, not only in its log. See Progress.
        CREATE TABLE progress (id INTEGER PRIMARY KEY, written INTEGER NOT NULL, moved INTEGER NOT NULL);
        """,
        """
        -- What was paid for on the social network's page, as the network has sent it, and whether the player's save has the goods.
        CREATE TABLE payment (
            id TEXT PRIMARY KEY,
            player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            content BLOB NOT NULL,
            taken INTEGER NOT NULL DEFAULT 0
        ) WITHOUT ROWID;
        CREATE INDEX payment_player ON payment (player, taken);
        """,
        """
        -- Damaged records are no longer mended: their copy takes their place.
        ALTER TABLE player DROP COLUMN mended;

        -- The points that somebody has brought along from elsewhere: they count for no ranking here.
        ALTER TABLE player ADD COLUMN brought INTEGER NOT NULL DEFAULT 0;
        DROP INDEX player_points;
        CREATE INDEX player_earned ON player (max(points - brought, 0) DESC, tag);
        DROP INDEX player_clan;
        CREATE INDEX player_clan ON player (clan, points, points_before, brought, helps) WHERE clan IS NOT NULL;
        """,
    ];

    /// <summary>
    /// The number of steps is the version, so a step added at the end raises it by one: with the 18
    /// here, it is 18. The step at index n takes a file from version n to n + 1, such as the one at
    /// index 15, which makes progress and leads to 16. Files store these numbers, so if a step were
    /// moved, removed or put between others, older files would skip one or take one twice, and
    /// CREATE TABLE fails on a table that is there already. A changed text reaches only files that
    /// have not yet taken that step.
    /// </summary>
    public static int Version => steps.Length;

    /// <summary>From this version on, nothing is left of what was deleted.</summary>
    public const int FirstToDeleteForGood = 16;

    /// <summary>Whether any server has made a table.</summary>
    public static bool HasMade(string table) => steps.Any(step => step.Contains($"CREATE TABLE {table} ("));

    /// <summary>Fails with records of a newer server, and with what are none.</summary>
    public static int VersionOf(Store store)
    {
        // The number is 0 in a file where nobody has set it, so a new, empty file and a dump look
        // alike here; only the entries in sqlite_schema tell them apart. The check for another
        // program's database comes first, since such a file may bear a number that would pass the
        // later checks. With no entries max gives NULL, but the count is 0, and 0 AND NULL is 0,
        // so an empty file passes. With entries, one of them must be named player, which the first
        // step makes.
        int version = (int)store.Value<long>($"PRAGMA user_version");
        // Whoever names another program's database by mistake finds it as it was.
        if (store.Value<long>($"SELECT count(*) > 0 AND NOT max(name = 'player') FROM sqlite_schema") != 0)
            throw new CannotStart("it is the database of another program. Name another file.");
        // By now a file with anything in it has an entry named player, so 0 means that the tables
        // are there without their number. Going on would run the steps from the first, and CREATE
        // TABLE would fail on those that exist. The code does not guess the version from the
        // tables: whoever has the file must set it. The message names the present Version, 18,
        // which fits a dump of a file that had taken 18 steps. Too high a number would make Update
        // leave out steps, and the file would lack what they add. An empty file goes past with 0.
        if (version == 0 && store.Value<long>($"SELECT count(*) FROM sqlite_schema") != 0)
            throw new CannotStart($"it comes from a dump, which leaves out its version. Add that: sqlite3 FILE 'PRAGMA user_version = {Version}', or less if an older server wrote it.");
        // Versions count up with the steps, so a number below 0 or far above their count means
        // damage. It is thrown as a SqliteException with the Corrupt code, not as CannotStart, so
        // a caller can tell a damaged file from a sound one that this server can't use. With 18
        // steps, 19 to 1000 go on to the next line as those of a newer server, while 1001 and -1
        // end here. The limit must stay above Version, or this server's own files would count as
        // damaged. user_version is a signed number of 32 bits, so the cast to int loses nothing.
        if (version is < 0 or > 1000) throw new SqliteException("no server has written this version.", Store.Corrupt);
        // What is returned lies from 0 to Version, both included, so Update can use it as a place
        // in the steps. Without this refusal, a file at 19 would not be below 18: Update would
        // take no steps, and the server would go on with tables that it does not know. There is no
        // way back to an older layout either, for steps lead only forward, and some drop tables
        // and columns with what was in them. 18 is returned as it is, and so is 5, which Update
        // then brings forward.
        return version <= Version ? version : throw new CannotStart("it was written by a newer server, and needs that one.");
    }

    /// <param name="views">Are made anew with each start.</param>
    public static void Update(Store store, IEnumerable<string> views)
    {
        // This has to come before the rest, as it throws for databases of other programs, dumps
        // without a number, and damaged or newer files, and Update has written nothing by then. A
        // file that passes goes one of three ways: a new one has 0 and takes all steps; one at 16
        // takes the last two, which make payment and give player its brought column; one at 18
        // takes none and only gets its views. The number is read once, and the steps to take are
        // chosen from it before the first of them runs.
        int version = VersionOf(store);
        // Nothing is written unless it must be: a full disk keeps no server from starting.
        if (version < Version)
        {
            // The range begins at the version itself, as the step at index 16 is the first that a
            // file at 16 lacks. Order matters, because later steps alter, fill or drop what
            // earlier ones made: step 7 copies network_token from player to identity and then
            // drops the column that step 1 made. If a step throws, the loop ends and the number
            // below is not written. Run is given a FormattableString, so the text becomes a format
            // without arguments. Braces have a meaning in a format, and no step contains any: keep
            // new ones free of them.
            foreach (string step in steps[version..]) store.Run(FormattableStringFactory.Create(step));
            store.Run(FormattableStringFactory.Create($"PRAGMA user_version = {Version}"));
        }
        // This stands outside the condition, so a file that is up to date gets its views too, and
        // a change to their text needs no new step. It comes last because a view may name columns
        // that the steps above have only just added. Each text runs at each call, so it must bear
        // being run for a file that has been through here before. Like the steps, the texts become
        // formats without arguments, so braces in them matter as well. Keep views out of the
        // steps: step 5 drops player_record and clan_record from files that hold them.
        foreach (string view in views) store.Run(FormattableStringFactory.Create(view));
    }
}
