using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Network;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Net;

/// <summary>
/// Random test of friends who share computers. Each signs the guest book with a name of their own, sometimes mistypes it, and believes every word on the
/// screen. On every computer, their name leads to their own game, with everything that was won in it and nothing else.
/// Long runs: <c>dotnet run --project tests -- household 1 300</c>.
/// </summary>
public sealed class HouseholdTests : WinsTest
{
    const int Visits = 12;

    readonly List<Computer> computers = [];
    Person[] people = [];

    [Fact]
    public void Friends_who_share_computers_find_their_own_games_under_their_names()
    {
        Parallel.For(1, 9, static seed =>
        {
            using var life = new HouseholdTests();
            life.Live(seed);
        });
    }

    internal void Live(int seed)
    {
        random = new(seed);
        people = [.. ((string[])["Maple", "Robin", "Zoe"])[..random.Next(2, 4)].Select(static name => new Person(name))];
        int shared = random.Next(1, 3);
        for (int i = 0; i < shared; i++)
            AddComputer($"computer {i}");
        for (int visit = 0; visit < Visits; visit++)
            Visit(people[random.Next(people.Length)], computers[random.Next(shared)]);
        foreach (var person in people)
            Visit(person, AddComputer($"{person.Name}'s new computer"));
    }

    public override void Dispose()
    {
        foreach (var computer in computers)
            computer.Game?.Dispose();
        base.Dispose();
    }

    Computer AddComputer(string name)
    {
        computers.Add(new(name, Path.Combine(folder, name)));
        return computers[^1];
    }

    void Visit(Person person, Computer computer)
    {
        if (computer.Game == null)
            Start(computer);
        else
            computer.Game.Skip(TimeSpan.FromHours(1)).Press(Key.Left);
        story.Tell($"{person.Name} comes to {computer.Name}");
        Run(person, computer);
        // Whoever plays without signing in carries on with the game of the last player. A new player begins their own like that.
        if (computer.Guest.User == null && random.Next(3) == 0 && (FindOwner(Wins()) ?? (person.Wins.Length == 0 ? person : null)) is { } owner)
            Play(owner, person, computer);
        if (random.Next(8) == 0 && computer.Guest.User?.Name != person.Name)
            SignIn(person, computer, person.Name + "e");
        if (computer.Guest.User?.Name != person.Name)
            SignIn(person, computer, person.Name);
        for (int i = random.Next(1, 4); i > 0; i--)
            Play(person, person, computer);
        if (random.Next(3) == 0)
            SignOut(computer);
        if (random.Next(3) > 0)
            Leave(computer);
    }

    void Play(Person owner, Person player, Computer computer)
    {
        Earn(computer.Game!, $"{player.Name}, in {owner.Name}'s game,");
        owner.Wins = [.. owner.Wins, earned.Count - 1];
        Run(player, computer);
    }

    void SignIn(Person person, Computer computer, string name)
    {
        while (computer.Guest.User?.Name != name)
        {
            if (computer.Guest.User != null)
                SignOut(computer);
            story.Tell($"{person.Name} signs as {name}");
            UIMainController.Open<UIGuestBookPopup>();
            // The name that is filled in is selected, so typing replaces it.
            computer.Game!.Step(1).Type(name).Press(Key.Tab).Type("open sesame").Press(Key.Enter);
            if (random.Next(4) == 0)
            {
                Run(person, computer, frames: random.Next(100));
                Leave(computer, isKilled: true);
                Start(computer);
            }
            Run(person, computer);
        }
        Check(name != person.Name || Wins().SequenceEqual(person.Wins), $"{person.Name} has {Text(Wins())} instead of {Text(person.Wins)}");
    }

    void SignOut(Computer computer)
    {
        story.Tell($"{computer.Guest.User!.Name} is signed out");
        UIMainController.Open<UIGuestBookPopup>();
        computer.Game!.Step(1).Tap("GuestBook.LogOut").Step(1).Tap("Button.Yes").Step(1);
        UIMainController.Instance.CloseAllWindowByEscape();
        computer.Game.Step(1);
    }

    void Start(Computer computer) =>
        computer.Game = GameHost.StartOnMap(
            computer.Data,
            settings => settings with { Seed = random.Next() },
            () =>
            {
                Device.SocialNetwork = computer.Guest;
                UseServer();
            }
        );

    void Leave(Computer computer, bool isKilled = false)
    {
        story.Tell($"{computer.Name} {(isKilled ? "is killed" : "quits")}");
        if (isKilled)
            computer.Data = CopyAfterKill(computer.Data);
        computer.Game!.Dispose();
        computer.Game = null;
        clock.Now += TimeSpan.FromHours(1);
    }

    // Runs the game for some frames, or until the server has had everything for two seconds. Answers all questions.
    void Run(Person person, Computer computer, int frames = 0)
    {
        const int CalmFrames = 40,
            MaxFrames = 4000;
        var game = computer.Game!;
        for (int frame = 0, calm = 0; frames > 0 ? frame < frames : calm < CalmFrames; frame++)
        {
            Check(frame < MaxFrames, $"{computer.Name} never comes to rest: {UIMainController.Instance.GetAllActiveWindowNameId()}");
            game.App.Step(Frame);
            bool isBusy = ((string[])["WaitBackground", "FacebookSignIn", "SavesResolverWindow"]).Any(game.IsOpen);
            calm = GameServer.Instance.IsServerUpToDate && UIGameWindow.IsMapVisible && !isBusy ? calm + 1 : 0;
            if (game.Window("LateRewardsPopup")?.IsWindowCompletelyOpen() == true)
                game.Press(Key.Escape);
            if (game.Window("AlertWindowPopup")?.IsWindowCompletelyOpen() == true)
                game.Tap("Button.Yes");
            else if (game.Window("SavesResolverWindow")?.IsWindowCompletelyOpen() == true)
                Choose(person, game);
        }
    }

    // Keeps the person's own game, or the new one if neither is theirs.
    void Choose(Person person, GameHost game)
    {
        int[][] wins = [.. App.Root.GetAllInChildren<SaveCard>().Select(static card => Wins(card.Save))];
        int choice = Array.FindIndex(wins, wins => FindOwner(wins) == person);
        if (choice < 0)
            choice = Array.FindIndex(wins, static wins => wins.Length == 0);
        Check(choice >= 0, $"{person.Name} can only choose between the games of others: {Text(wins[0])}, and {Text(wins[1])}");
        game.Tap($"SavesResolver.{(choice == 0 ? "Here" : "There")}.Choose").Step(1);
        bool isLost = game.Window("AlertWindowPopup")!.GetAllInChildren<Label>().Any(static label => label.Text.Contains("gone for good"));
        story.Tell($"{person.Name} has {Text(wins[0])}, and {Text(wins[1])} elsewhere, and keeps {Text(wins[choice])}{(isLost ? " for good" : "")}");
        Check(!isLost || wins[1 - choice].Length == 0, $"{person.Name} reads that {Text(wins[1 - choice])} would be gone");
        game.Tap("Button.Yes").Step(1);
    }

    Person? FindOwner(int[] wins) => Array.Find(people, person => person.Wins.Intersect(wins).Any());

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

        public GameHost? Game { get; set; }

        public Guest Guest { get; } = new();
    }
}
