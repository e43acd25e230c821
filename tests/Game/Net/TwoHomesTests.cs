using System.Net;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Net;

/// <summary>
/// Somebody plays on two computers, at home and at a friend's game server, mostly signed in as the same guest. Lines break, games are killed,
/// folders are copied, and servers lose their records. He always gets in, and what he has earned is his, once, until he gives it up himself.
/// Long runs: <c>dotnet run --project tests -- homes 1 300</c>.
/// </summary>
public sealed class TwoHomesTests : OnlineGameTest
{
    const string Earned = "earned";
    const int Home = 0, Friend = 1, Nowhere = 2, Visits = 10, PresentForSigning = 5000;

    /// <summary>Long ones: nobody looks at the pictures.</summary>
    const float Frame = .05f;

    static int lives;

    /// <summary>Another one for each life, where a system has them: so nobody takes the port of a server that begins anew.</summary>
    readonly IPAddress ownAddress = OperatingSystem.IsLinux() && Interlocked.Increment(ref lives) is var life ? new([127, 1, (byte)(life >> 8), (byte)life]) : IPAddress.Loopback;

    readonly Story story = new();
    readonly Hopreel.Server.RunningServer[] servers = new Hopreel.Server.RunningServer[2];
    readonly GameHost?[] games = new GameHost?[2];
    readonly string[] data = new string[2];
    readonly Guest[] guests = [new(), new()];

    /// <summary>The coins that he has earned each time. His saves say which times they know.</summary>
    readonly List<int> earned = [];
    readonly HashSet<int> givenUp = [];

    /// <summary>What each computer had when it was left, and what he has last chosen there.</summary>
    readonly int[][] left = [[], []], chosen = [[], []];

    Random random = null!;
    string accident = "";
    bool isSettling;

    [Fact]
    public void Whatever_happens_he_gets_in_and_keeps_what_he_has_earned() => Parallel.For(1, 25, static seed =>
    {
        using var life = new TwoHomesTests();
        life.Live(seed);
    });

    internal void Live(int seed)
    {
        random = new(seed);
        for (int i = 0; i < 2; i++)
        {
            data[i] = Directory.CreateDirectory(Path.Combine(folder, $"computer {i}")).FullName;
            servers[i] = Open(port: 0);
        }
        for (int visit = 0; visit < Visits; visit++) Visit(random.Next(2));
        foreach (int place in (int[])[Friend, Home]) Settle(place);
    }

    public override void Dispose()
    {
        foreach (var game in games) game?.Dispose();
        foreach (var server in servers) server?.Dispose();
        base.Dispose();
    }

    Hopreel.Server.RunningServer Open(int port) => Hopreel.Server.RunningServer.Start(Path.Combine(folder, $"{Guid.NewGuid()}.db"), port, ownAddress, log.Add, clock);

    void Visit(int computer)
    {
        if (games[computer] == null)
        {
            if (random.Next(12) == 0) LoseSecrets(computer);
            if (random.Next(12) == 0 && games[1 - computer] == null) CopyTo(computer);
            Start(computer, ((int[])[Home, Home, Friend, Nowhere])[random.Next(4)], new(random.Next()));
        }
        games[computer]!.App.Enter();
        for (int i = random.Next(1, 4); i > 0; i--)
        {
            if (random.Next(3) > 0) Earn(computer);
            if (random.Next(4) == 0) Sign(computer, isIn: random.Next(4) > 0);
            Play(computer, frames: random.Next(50));
        }
        switch (random.Next(10))
        {
            case 0: Lose(random.Next(2)); break;
            case 1 or 2: Leave(computer, isKilled: true); break;
            case < 8: Leave(computer); break;
        }
    }

    // In the end both computers have the same game, without another question.
    void Settle(int place)
    {
        isSettling = true;
        for (int round = 0; round < 3 || !left[0].SequenceEqual(left[1]); round++)
        {
            Check(round < 8, $"the computers do not agree: {Text(left[0])}, and {Text(left[1])}");
            int computer = round % 2;
            if (games[computer] != null) Leave(computer);
            Start(computer, place, new() { IsWell = true });
            Sign(computer, isIn: true);
            try
            {
                games[computer]!.WaitFor(() =>
                {
                    Play(computer, frames: 1);
                    return GameServer.Instance!.KnowsAll;
                });
            }
            catch (TimeoutException) { Check(false, "he is locked out"); }
            Leave(computer);
        }
        int[] lost = [.. Enumerable.Range(0, earned.Count).Except(left[0]).Except(givenUp)];
        Check(lost.Length == 0, $"lost: {Text(lost)}");
    }

    void Start(int computer, int place, TroubledLine line)
    {
        address = place == Nowhere ? "http://localhost:1/" : servers[place].Address;
        games[computer] = GameHost.StartOnMap(data[computer], settings => settings with { Seed = random.Next() }, () =>
        {
            Device.SocialNetwork = guests[computer];
            UseServer(line);
            story.Tell($"{accident}computer {computer} starts {(place == Home ? "at home" : place == Friend ? "at a friend's" : "offline")}");
        });
        accident = "";
        CheckCoins();
    }

    void Leave(int computer, bool isKilled = false)
    {
        games[computer]!.App.Enter();
        story.Tell($"computer {computer} {(isKilled ? "is killed" : "quits")}");
        left[computer] = Known();
        if (isKilled) data[computer] = LeftIn(data[computer]);
        games[computer]!.Dispose();
        games[computer] = null;
        clock.Now += TimeSpan.FromHours(1);
    }

    void Earn(int computer)
    {
        // While he goes on with his other game, nobody can play.
        if (games[computer]!.IsOpen("WaitBackground")) return;
        int coins = random.Next(2000, 9000);
        story.Tell($"computer {computer} earns {earned.Count}");
        GameHost.Game.SetUserInput(Earned, Text([.. Known(), earned.Count]));
        GameHost.Game.AddRewardCoins(coins);
        earned.Add(coins);
        games[computer]!.Step();
    }

    void Sign(int computer, bool isIn)
    {
        story.Tell($"computer {computer} signs {(isIn ? "in" : "out")}");
        guests[computer].User = isIn ? new("77", "of Maple", "Maple") : null;
    }

    void Lose(int server)
    {
        story.Tell($"{(server == Home ? "home" : "the friend")} loses its records");
        int port = new Uri(servers[server].Address).Port;
        servers[server].Dispose();
        servers[server] = Open(port);
    }

    void LoseSecrets(int computer)
    {
        foreach (string file in Directory.GetFiles(data[computer], "protected*")) File.Delete(file);
        accident += $"computer {computer} has lost its secrets. ";
    }

    // He takes his whole folder with him, and what was there is gone.
    void CopyTo(int computer)
    {
        givenUp.UnionWith(left[computer].Except(left[1 - computer]));
        data[computer] = LeftIn(data[1 - computer]);
        accident += $"computer {computer} has got the other's folder. ";
    }

    // Whatever he is asked, he answers one way or the other.
    void Play(int computer, int frames)
    {
        var game = games[computer]!;
        for (int i = 0; i < frames; i++)
        {
            int[] before = Known();
            game.StepWithOthers(Frame);
            if (game.Window("LateRewardsPopup")?.IsWindowCompletelyOpen() == true) game.Press(Key.Escape);
            int[] now = Known();
            // What he has chosen comes once the other game is safe, and with all that he has played there since.
            Check(!before.Except(now).Any() || !chosen[computer].Except(now).Any(), $"{Text(before)} became {Text(now)} without a question");
            if (!game.IsOpen("SavesResolverWindow")) continue;
            // He may think about it for long, and play at the other computer meanwhile.
            if (!isSettling && random.Next(3) == 0) return;
            var cards = App.Root.GetAllBelow<SaveCard>();
            game.Step(1);
            string answer = !isSettling && random.Next(2) == 0 ? "Here" : "There";
            int[] here = Known(cards[0].Save), there = Known(cards[1].Save);
            story.Tell($"computer {computer} has {Text(here)}, and {Text(there)} elsewhere: {answer}");
            chosen[computer] = answer == "Here" ? here : there;
            // It may be against what he has chosen at the other one before.
            if (chosen[1 - computer].Except(chosen[computer]).Any()) chosen[1 - computer] = [];
            givenUp.UnionWith(here.Union(there).Except(chosen[computer]));
            game.Tap($"SavesResolver.{answer}.Choose").Step(1).Tap("Button.Yes").Step(2);
            CheckCoins();
        }
    }

    static int[] Known() => Known(StorageController.Instance!.data);

    static int[] Known(SaveUserData save)
    {
        string text = save.userData.userInputs.Find(static input => input.key == Earned).name ?? "";
        return [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
    }

    static string Text(int[] times) => string.Join(' ', times);

    void CheckCoins()
    {
        var progress = StorageController.Progress;
        int coins = 1000 + Known().Sum(time => earned[time]) + (progress.EverLoginToFacebook ? PresentForSigning : 0);
        // The present may be on its way.
        int has = GameHost.Game.GetCoins() + progress.PendingRewards.Where(static reward => reward.Goods == Goods.Coins).Sum(static reward => reward.Left);
        Check(has == coins, $"{has} coins for {coins}");
    }

    void Check(bool holds, string problem) => Assert.True(holds, $"{problem}\n{story}");

    sealed class Guest : ISocialNetwork
    {
        public SocialUser? User { get; set; }

        public IReadOnlyList<string> Friends => [];

        public void Recognise(string name, string word, Action<SocialUser> whenDone) { }

        public void LogIn(SocialUser user) { }

        public void LogOut() { }
    }
}
