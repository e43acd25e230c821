using System.Net;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Network;
using Hopreel.Phone;
using Hopreel.Tests.Engine.Storage;
using Hopreel.Tests.Game.Social;

namespace Hopreel.Tests.Game.Net;

/// <summary>
/// Random test of friends who visit each other and play on each other's computers, which are sometimes offline. Each signs the guest book with a name of their
/// own, and sometimes mistypes it. On every computer, their name leads to their own game, with everything that was won in it and nothing else. Each computer
/// also has a player without a name, who finds their game there when nobody is signed in. Months can pass between visits. Now and then, somebody starts over,
/// visits a stranger's game server or leaves a question open, a disk is full for a while, a clock is wrong, the power fails, or a computer is set up anew or
/// from a backup. Long runs: <c>dotnet run --project tests -- household 1 300</c>.
/// </summary>
public sealed class HouseholdTests : WinsTest
{
    const int Visits = 10;

    readonly List<Computer> computers = [];
    readonly List<Person> people = [];

    // In the end, each win must be in the game of the person who has it among their Wins, and in no other. The exceptions:
    //
    //     Set             In their game   In others   Why
    //     onlyOnServer    comes back      no          a computer has lost the win, but the home server has it
    //     mayBeMissing    perhaps         no          a computer has lost it, and the home server does not have it or they have played on without it
    //     givenUp         perhaps         perhaps     they have deleted the game, kept another version of it, or mistyped its name
    readonly HashSet<int> onlyOnServer = [],
        mayBeMissing = [],
        givenUp = [];

    /// <summary>Wins that the home server has under a name.</summary>
    readonly HashSet<int> uploaded = [];

    int visits;

    /// <summary>The game server of a stranger. Null until somebody visits it.</summary>
    Hopreel.Server.RunningServer? stranger;

    [Fact]
    public void Friends_who_share_computers_find_their_own_games_under_their_names()
    {
        Parallel.For(1, 6, static seed =>
        {
            using var life = new HouseholdTests();
            life.Live(seed);
        });
    }

    internal void Live(int seed)
    {
        random = new(seed);
        Person[] named = [.. ((string[])["Maple", "Robin", "Zoe"])[..random.Next(2, 4)].Select(static name => new Person(name))];
        people.AddRange(named);
        int shared = random.Next(1, 4);
        for (int i = 0; i < shared; i++)
        {
            var computer = AddComputer($"computer {i}");
            if (random.Next(2) == 0)
                Visit(computer.Nameless, computer, isOnline: true);
        }
        // The server's owner makes a backup, and later restores it.
        int backedUp = random.Next(1, Visits - 2),
            restored = random.Next(backedUp + 1, Visits);
        string backup = Path.Combine(folder, "backup.db");
        int[] uploadedByThen = [];
        for (; visits < Visits; visits++)
        {
            if (visits == backedUp)
                RestartServer("the server is backed up", () =>
                {
                    File.Copy(DatabaseFile, backup);
                    uploadedByThen = [.. uploaded];
                });
            if (visits == restored)
                RestartServer("the server is restored", () =>
                {
                    DeleteDatabase();
                    File.Copy(backup, DatabaseFile);
                    uploaded.IntersectWith(uploadedByThen);
                    Lose([.. onlyOnServer]);
                });
            var computer = computers[random.Next(shared)];
            if (computer.Game == null && random.Next(15) == 0)
                SetUpAnew(computer);
            Visit(random.Next(4) == 0 ? computer.Nameless : named[random.Next(named.Length)], computer, isOnline: random.Next(3) > 0);
        }
        // Each friend visits every computer once more, because a version of their game may wait there.
        foreach (var person in named)
        {
            foreach (var computer in computers[..shared])
                Visit(person, computer, isOnline: true);
            var next = AddComputer($"{person.Name}'s new computer");
            Start(next);
            SignIn(person, next, person.Name);
            CheckGame(person);
        }
        foreach (var computer in computers[..shared])
        {
            Visit(computer.Nameless, computer, isOnline: true);
            Come(computer.Nameless, computer, isOnline: true);
            CheckGame(computer.Nameless);
        }
    }

    public override void Dispose()
    {
        foreach (var computer in computers)
            computer.Game?.Dispose();
        stranger?.Dispose();
        base.Dispose();
    }

    void RestartServer(string reason, Action meanwhile)
    {
        foreach (var computer in computers.Where(static computer => computer.Game != null))
            Leave(computer);
        story.Tell(reason);
        Restart(meanwhile);
    }

    void CheckGame(Person player)
    {
        int[] lost = [.. player.Wins.Except(Wins()).Except(givenUp).Except(mayBeMissing)];
        Check(lost.Length == 0, $"{player.Name} has lost {Text(lost)}");
        CheckOwner(player);
    }

    void CheckOwner(Person player)
    {
        int[] others = [.. Wins().Except(player.Wins).Except(givenUp)];
        Check(others.Length == 0, $"{player.Name} has {Text(others)} of others");
    }

    Computer AddComputer(string name)
    {
        computers.Add(new(name, Path.Combine(folder, name)));
        people.Add(computers[^1].Nameless);
        return computers[^1];
    }

    void Come(Person person, Computer computer, bool isOnline)
    {
        computer.Connection.IsCut = !isOnline;
        bool isAway = visits < Visits && random.Next(3) == 0 && !computer.HasForgottenPlayer;
        if (computer.Game != null && computer.IsAway != isAway)
            Leave(computer);
        computer.IsAway = isAway;
        clock.Now += random.Next(4) > 0 ? TimeSpan.FromHours(random.Next(1, 24)) : TimeSpan.FromDays(random.Next(1, 100));
        if (computer.Game == null)
            Start(computer);
        computer.Game!.App.MakeCurrent();
        if (!App.Current.IsVisible)
            computer.Game.Idle(TimeSpan.FromHours(1)).Restore();
        if (visits == Visits)
            SetDisk(computer, isFull: false);
        else if (random.Next(computer.Disk.IsFull ? 3 : 12) == 0)
            SetDisk(computer, !computer.Disk.IsFull);
        computer.ClockError = TimeSpan.FromDays(random.Next(8) == 0 ? random.Next(-1000, 1000) : 0);
        computer.Game.Skip(clock.Now + computer.ClockError - App.Clock.WallClock).Press(Key.Left);
        CloseWindows(computer);
        story.Tell($"{person.Name} comes to {computer.Name}{(isAway ? " to visit the stranger's server" : "")}{(isOnline ? "" : ", which is offline")}");
        Run(person, computer);
    }

    void Visit(Person person, Computer computer, bool isOnline)
    {
        Come(person, computer, isOnline);
        // Only players who have signed in at the stranger's server can be signed out there.
        if (GameServer.SignedInUser is { } user && user.Name != person.Name)
            SignOut(person, computer);
        if (person != computer.Nameless && GameServer.SignedInUser == null)
        {
            // The person may play before they sign in, and may even leave without a name.
            if (random.Next(3) == 0)
            {
                Play(person, computer);
                if (random.Next(3) == 0 && visits < Visits)
                    return;
            }
            if (isOnline && random.Next(8) == 0 && FindOwner(Wins()) != person)
                SignIn(person, computer, person.Name + "e");
            SignIn(person, computer, person.Name);
        }
        for (int i = random.Next(1, 4); i > 0; i--)
        {
            // The person may play on later, also at the stranger's server without signing in there.
            if (random.Next(3) == 0)
                Come(person, computer, isOnline);
            if (visits < Visits && random.Next(4) == 0 && FindOwner(Wins()) == person)
                StartOver(person, computer);
            else
                Play(person, computer);
        }
        // The connection may return while the person is still playing.
        if (!isOnline && random.Next(3) == 0)
        {
            computer.Connection.IsCut = false;
            Run(person, computer);
        }
        // Not while the person has a game here without a name, because they may be signed in after they have left.
        if (visits < Visits && random.Next(4) == 0 && !person.Wins.Intersect(computer.NamelessWins).Any())
        {
            LeaveWindowOpen(person, computer);
            return;
        }
        if (GameServer.SignedInUser != null && random.Next(3) == 0)
            SignOut(person, computer);
        // If somebody signs in to the game without a name later, the backup has a copy of it, which is another player's. So it must not be theirs yet.
        if (!computer.Disk.IsFull && computer.Guest.User == null && (FindOwner(Wins()) ?? computer.Nameless) == computer.Nameless && random.Next(3) == 0)
            computer.Backup = (CopyAfterKill(computer.Data), computer.Wins.Length);
        if (random.Next(3) > 0)
            Leave(computer);
        else if (random.Next(2) == 0)
            computer.Game!.Minimise();
    }

    void Play(Person player, Computer computer)
    {
        // A game that nobody has played belongs to the player whose name it has. Without a name, it belongs to the first who plays it, unless they have a game
        // already.
        var owner = FindOwner(Wins())
            ?? people.Find(person => person.Name == computer.Guest.User?.Name)
            ?? (player.Wins.Length == 0 ? player : computer.Nameless);
        if (computer.IsAway || computer.Connection.IsCut)
            mayBeMissing.UnionWith(onlyOnServer.Intersect(owner.Wins).Except(Wins()));
        int win = earned.Count;
        string? name = computer.Guest.User?.Name;
        Earn(computer.Game!, $"{player.Name}, in {owner.Name}'s game,");
        if (earned.Count > win)
        {
            (owner.Wins, computer.Wins) = ([.. owner.Wins, win], [.. computer.Wins, win]);
            if (name == null)
            {
                computer.NamelessWins.Add(win);
                computer.HasForgottenPlayer |= computer.Disk.IsFull;
            }
            // The game may be a version that its player has given up for another one, or that of a mistyped name, which nobody finds again.
            if (owner.Wins.Intersect(Wins()).Any(givenUp.Contains) || (name != null && !people.Exists(person => person.Name == name)))
                givenUp.Add(win);
        }
        Run(player, computer);
    }

    // The wins are nobody's from then on. They come back if another computer or server still has them.
    void StartOver(Person person, Computer computer)
    {
        int[] wins = [.. Wins().Union(onlyOnServer.Intersect(person.Wins))];
        story.Tell($"{person.Name} wants to start over, and to give up {Text(wins)}");
        var (game, connection) = (computer.Game!, computer.Connection);
        connection.Loses = random.Next(4) == 0 ? "data.remove" : "nothing";
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1).Tap("Confirm").Type("confirm").Tap("DataRemovePopup.Remove");
        if (connection.IsCut || connection.Loses != "nothing")
        {
            // The message may take the place of the one that the disk is full, which has another button.
            game.WaitFor(() => game.Find("Accept")?.GetAllInChildren<Label>()[0].Text == Language.Get(PopupMessage.CheckConnection.ButtonKey)).Step(1);
            connection.Loses = "nothing";
            if (random.Next(2) == 0)
            {
                story.Tell("there is no answer");
                // If only the answer was lost, the home server has deleted the game.
                if (!connection.IsCut && !computer.IsAway)
                {
                    uploaded.ExceptWith(wins);
                    Lose([.. onlyOnServer.Intersect(wins)]);
                }
                CloseWindows(computer);
                return;
            }
            connection.IsCut = false;
            game.Tap("Accept");
        }
        givenUp.UnionWith(wins);
        person.Wins = [.. person.Wins.Except(wins)];
        DisturbAtRandom(person, computer);
        Run(person, computer);
    }

    void SignIn(Person person, Computer computer, string name)
    {
        string? nameless = null;
        // Without a connection, only players who have a game here can sign in. With a full disk, nobody can leave a game that has changed.
        for (int tries = 0; GameServer.SignedInUser?.Name != name && (tries == 0 || !(computer.Connection.IsCut || computer.Disk.IsFull)); tries++)
        {
            Check(tries < 10, $"{person.Name} cannot sign in");
            if (GameServer.SignedInUser != null)
                SignOut(person, computer);
            if (GameServer.SignedInUser != null)
                return;
            story.Tell($"{person.Name} signs as {name}");
            nameless = computer.Guest.User == null ? App.Current.Settings.Player : null;
            UIMainController.Open<UIGuestBookPopup>();
            // The name that is filled in is selected, so typing replaces it.
            computer.Game!.Step(1).Type(name).Press(Key.Tab).Type("open sesame").Press(Key.Enter);
            DisturbAtRandom(person, computer);
            Run(person, computer);
        }
        UIMainController.Instance.CloseAllWindowByEscape();
        computer.Game!.Step(1);
        // Whoever stops waiting for an answer is told that there was none.
        CloseWindows(computer);
        computer.HasForgottenPlayer |= computer.Disk.IsFull && GameServer.SignedInUser != null;
        if (GameServer.SignedInUser?.Name != person.Name)
            return;
        int[] left = [.. person.Wins.Intersect(computer.NamelessWins)];
        // The game without a name is now theirs.
        if (App.Current.Settings.Player == nameless)
            computer.NamelessWins.Clear();
        // The game was killed when only the server knew its name. It has become a copy without a name, and these wins are in two games.
        else if (Wins().Intersect(left).Any())
            givenUp.UnionWith(left);
        // Whoever has a game of their own leaves the one that they have played here without a name. Some of its wins may be only on the home server.
        else
            (person.Wins, computer.Nameless.Wins) = ([.. person.Wins.Except(left)], [.. computer.Nameless.Wins, .. left]);
        CheckOwner(person);
    }

    void SignOut(Person person, Computer computer)
    {
        int[] before = Wins();
        for (int tries = 0; GameServer.SignedInUser != null; tries++)
        {
            if (tries > 0 && computer.Disk.IsFull)
                return;
            Check(tries < 10, $"{person.Name} cannot sign out");
            story.Tell($"{GameServer.SignedInUser!.Name} is signed out");
            UIMainController.Open<UIGuestBookPopup>();
            computer.Game!.Step(1).Tap("GuestBook.LogOut").Step(1).Tap("Button.Yes");
            DisturbAtRandom(person, computer);
            Run(person, computer);
        }
        // The game without a name may be that of a person who has not signed in yet.
        int[] wins = Wins();
        CheckOwner(FindOwner(wins) ?? computer.Nameless);
        // On a full disk, the game may only have forgotten the name, because it was killed.
        bool isStillOpen = !computer.Disk.IsFull && before.Intersect(wins).Except(givenUp).Any();
        Check(!isStillOpen, $"the game of a player who has signed out is still open, with {Text(wins)}");
    }

    // Begins to sign in, to sign out or to start over, and leaves before the game has answered, or without an answer to its question.
    void LeaveWindowOpen(Person person, Computer computer)
    {
        var game = computer.Game!;
        bool startsOver = random.Next(3) == 0;
        if (startsOver)
            UIMainController.Open<UIDataRemovePopup>();
        else
            UIMainController.Open<UIGuestBookPopup>();
        game.Step(1);
        if (startsOver)
            game.Tap("Confirm").Type("confirm");
        else if (GameServer.SignedInUser != null)
            game.Tap("GuestBook.LogOut");
        else
            game.Type(person.Name).Press(Key.Tab).Type("open sesame").Press(Key.Enter);
        game.Step(random.Next(100) / 50f);
        story.Tell($"{person.Name} leaves {computer.Name} with an open window: {FrontWindow}");
    }

    static void CloseWindows(Computer computer)
    {
        for (int i = 0; i < 5 && FrontWindow != "GameUI"; i++)
            computer.Game!.Press(Key.Escape).Step(.5f);
    }

    // The disk gets full, the program is killed, responses are lost or the player closes all windows before the game has done what they want.
    void DisturbAtRandom(Person person, Computer computer)
    {
        if (random.Next(20) == 0 && visits < Visits)
            SetDisk(computer, isFull: true);
        switch (random.Next(6))
        {
            case 0:
                computer.Game!.Step(random.Next(100) / 50f);
                CloseWindows(computer);
                break;
            case 1:
                Run(person, computer, frames: random.Next(1, 100));
                Leave(computer, isKilled: true);
                Start(computer);
                break;
            case 2:
                computer.Connection.Loses = ((string[])["link.known", "link.service", "link.login.v3", "state.load", "state.save"])[random.Next(5)];
                story.Tell($"responses to {computer.Connection.Loses} are lost");
                Run(person, computer, frames: random.Next(1, 100));
                computer.Connection.Loses = "nothing";
                break;
        }
    }

    void Start(Computer computer)
    {
        // Another generator, because the next run in the same window begins a frame earlier or later if this computer is busy.
        var delays = new Random(random.Next());
        computer.Game = GameHost.StartOnMap(
            computer.Data,
            settings => settings with { Seed = random.Next(), StartTime = clock.Now + computer.ClockError },
            () =>
            {
                (Device.SocialNetwork, Disk.Current) = (computer.Guest, computer.Disk);
                var (before, delay) = (computer.Connection, delays.Next(4) == 0 ? delays.NextDouble() : 0);
                UseServer(
                    computer.Connection = new()
                    {
                        IsCut = before.IsCut,
                        Loses = before.Loses,
                        Delay = delay,
                    }
                );
                if (!computer.IsAway)
                    return;
                stranger ??= Hopreel.Server.RunningServer.Start(Path.Combine(folder, "stranger.db"), log: log.Add, clock: clock);
                computer.Connection.InnerHandler = new SocketsHttpHandler { Proxy = new WebProxy(stranger.Address) };
                ResourceManager.GetGeneralSettings().UseServer("http://stranger.example/");
            }
        );
    }

    // The computer has lost these wins. Those that the home server has under a name come back from there.
    void Lose(IEnumerable<int> wins)
    {
        foreach (int win in wins)
            (uploaded.Contains(win) ? onlyOnServer : mayBeMissing).Add(win);
    }

    // Leaves only what was flushed to the disk, which is everything until five seconds ago.
    void LosePower(Computer computer)
    {
        const int MaxWinsInFiveSeconds = 4;
        foreach (string backup in Directory.GetFiles(computer.Data, "*.last", SearchOption.AllDirectories))
            File.WriteAllBytes(Path.ChangeExtension(backup, null), []);
        Lose(computer.Wins.TakeLast(MaxWinsInFiveSeconds));
        story.Tell("the power fails");
    }

    // The computer begins with empty folders, or with what its last backup contains.
    void SetUpAnew(Computer computer)
    {
        var (data, wins) = computer.Backup;
        story.Tell($"{computer.Name} is set up anew{(data == null ? "" : $" from a backup with {Text(computer.Wins[..wins])}")}");
        (computer.Disk.IsFull, computer.IsAway) = (false, false);
        Lose(computer.Wins[wins..]);
        computer.Data = data == null ? Path.Combine(folder, $"{Guid.NewGuid()}") : CopyAfterKill(data);
        if (data == null)
            people.Add(computer.Nameless = new(computer.Nameless.Name));
    }

    void SetDisk(Computer computer, bool isFull)
    {
        if (computer.Disk.IsFull == isFull)
            return;
        story.Tell($"the disk of {computer.Name} {(isFull ? "is full" : "has space again")}");
        computer.Disk.IsFull = isFull;
        computer.FirstUnstored = earned.Count;
        // The game notices a full disk only when it saves. The message must not open while the person taps somewhere.
        if (isFull && StorageController.HasSave)
            StorageController.Instance.SaveAll();
        // The game tries to write its files every ten seconds.
        for (int seconds = 0; !isFull && seconds < 11; seconds++)
            computer.Game?.RunFrame(1);
    }

    void Leave(Computer computer, bool isKilled = false)
    {
        computer.Game!.App.MakeCurrent();
        story.Tell($"{computer.Name} {(isKilled ? "is killed" : "quits")}");
        // Before the game has read its save, it has nothing that is not on the disk.
        if (computer.Disk.IsFull && StorageController.HasSave)
            Lose(Wins().Where(win => win >= computer.FirstUnstored));
        if (isKilled)
            computer.Data = CopyAfterKill(computer.Data);
        if (isKilled && random.Next(2) == 0)
            LosePower(computer);
        computer.Game.Dispose();
        computer.Game = null;
    }

    // Runs the game for some frames, or until the server has had everything for two seconds. Answers all questions.
    void Run(Person person, Computer computer, int frames = 0)
    {
        const int CalmFrames = 40,
            OfflineFrames = 200,
            MaxFrames = 4000;
        var game = computer.Game!;
        if (frames == 0 && computer.Connection.IsCut)
            frames = OfflineFrames;
        for (int frame = 0, calm = 0; frames > 0 ? frame < frames : calm < CalmFrames; frame++)
        {
            Check(frame < MaxFrames, $"{computer.Name} never comes to rest: {UIMainController.Instance.GetAllActiveWindowNameId()}");
            game.RunFrame(Frame);
            clock.Now = App.Clock.WallClock - computer.ClockError;
            bool isBusy = ((string[])["WaitBackground", "FacebookSignIn", "SavesResolverWindow"]).Any(game.IsOpen);
            calm = UIGameWindow.IsMapVisible && GameServer.Instance.IsServerUpToDate && !isBusy ? calm + 1 : 0;
            GuestBookTests.WriteWordAgain(game);
            if (game.Window(FrontWindow)?.IsWindowCompletelyOpen() == true)
                Answer(person, computer);
        }
        // Nobody finds the game of a mistyped name again.
        bool hasPlayerOfName = people.Exists(static person => person.Name == GameServer.SignedInUser?.Name);
        if (UIGameWindow.IsMapVisible && !computer.IsAway && hasPlayerOfName && GameServer.Instance.IsServerUpToDate)
            uploaded.UnionWith(Wins());
    }

    // Answers the window in front, or closes it.
    void Answer(Person person, Computer computer)
    {
        var game = computer.Game!;
        switch (FrontWindow)
        {
            case "GameUI" or "WaitBackground" or "FacebookSignIn":
                break;
            case "AlertWindowPopup":
                game.Tap(GuestBookTests.FindAnswer(game, keepsOpenGame: FindOwner(Wins()) == person));
                break;
            case "SavesResolverWindow":
                Choose(person, computer);
                break;
            case "LostConnection":
                game.Press(Key.Escape).Step(1);
                // The guest book would take nobody while the disk is full.
                if (computer.Disk.IsFull && FrontWindow == "FacebookSignIn")
                    game.Press(Key.Escape);
                break;
            default:
                game.Press(Key.Escape);
                break;
        }
    }

    // Keeps a version of the person's own game. If both are somebody else's, that person must answer the question. A game without a name asks only after its
    // disk was full. Nobody can sign out there, so whoever finds the question answers it.
    void Choose(Person person, Computer computer)
    {
        var game = computer.Game!;
        int[][] wins = [.. App.Root.GetAllInChildren<SaveCard>().Select(static card => Wins(card.Save))];
        int[] own = [.. Enumerable.Range(0, 2).Where(i => (FindOwner(wins[i]) ?? FindOwner(wins[1 - i]) ?? person) == person)];
        bool isNameless = GameServer.SignedInUser == null && (mayBeMissing.Count > 0 || computer.FirstUnstored != null);
        if (own.Length == 0 && !isNameless)
        {
            // They can leave the other player's game only if the disk has space for it.
            SetDisk(computer, isFull: false);
            story.Tell($"{person.Name} finds the question of {GameServer.SignedInUser?.Name}");
            game.Tap("SignOut").Step(1);
            return;
        }
        int choice = own.Length == 0 ? random.Next(2) : own[random.Next(own.Length)];
        int[] kept = wins[choice],
            left = [.. wins[1 - choice].Except(kept)];
        story.Tell($"{person.Name} has {Text(wins[0])}, and {Text(wins[1])} elsewhere, and keeps {Text(kept)}");
        game.Tap($"SavesResolver.{(choice == 0 ? "Here" : "There")}.Choose").Step(1);
        // The game begins anew if the person has just deleted it.
        if (game.Find("Button.Yes") is not { } yes)
            return;
        game.Tap(yes).Step(1);
        int[] others = [.. left.Except(person.Wins).Except(givenUp).Except(mayBeMissing)];
        Check(isNameless || others.Length == 0, $"{person.Name} must give up {Text(others)} of others");
        givenUp.UnionWith(left);
        givenUp.ExceptWith(person.Wins.Intersect(kept));
        if (computer.Disk.IsFull)
            Lose(kept);
        // Somebody may have left the guest book open behind the question.
        CloseWindows(computer);
    }

    // Questions and messages stay in front of windows that open later.
    static string FrontWindow
    {
        get
        {
            string[] open = UIMainController.Instance.GetAllActiveWindowNameId().Split('|');
            return Array.Find(open, static name => name is "AlertWindowPopup" or "SavesResolverWindow" or "LostConnection") ?? open[0];
        }
    }

    Person? FindOwner(int[] wins) => people.Find(person => person.Wins.Intersect(wins).Any());

    sealed class Person(string name)
    {
        public string Name => name;

        /// <summary>The wins in the person's game.</summary>
        public int[] Wins { get; set; } = [];
    }

    sealed class Computer(string name, string data)
    {
        public string Name => name;

        public string Data { get; set; } = data;

        /// <summary>The player of the game without a name.</summary>
        public Person Nameless { get; set; } = new($"the nameless player of {name}");

        /// <summary>What was won on this computer.</summary>
        public int[] Wins { get; set; } = [];

        /// <summary>What was won in the game that has no name yet, also by people who have signed in to another one since.</summary>
        public List<int> NamelessWins { get; } = [];

        /// <summary>A copy of the data folder, and the number of wins on this computer by then.</summary>
        public (string? Data, int Wins) Backup { get; set; }

        public GameHost? Game { get; set; }

        /// <summary>How far the computer's clock is ahead of the right time. Negative if it is behind.</summary>
        public TimeSpan ClockError { get; set; }

        public FaultyDisk Disk { get; } = new();

        /// <summary>The first win that may not be on the disk, if it is full. Null if it never was.</summary>
        public int? FirstUnstored { get; set; }

        /// <summary>
        /// Whether somebody has signed in or played without a name while the disk was full, so that the next start does not know them. If another player then
        /// signed in at the stranger's server first, both would be one player at home.
        /// </summary>
        public bool HasForgottenPlayer { get; set; }

        /// <summary>Whether the game uses the stranger's server.</summary>
        public bool IsAway { get; set; }

        public Guest Guest { get; } = new();

        public ResponseLosingConnection Connection { get; set; } = new();
    }
}
