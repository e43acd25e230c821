using System.Net;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Server;
using Hopreel.Tests.Engine.Storage;

namespace Hopreel.Tests.Game.Net;

/// <summary>
/// Random test of one player on two computers and two game servers, their own and a friend's, mostly signed in with the same guest book name. Connections
/// break, games are killed, data folders are copied, disks are full, clocks are wrong, and servers lose their data or go back to a backup. Up to months pass
/// between two visits. The player can always log in, and has everything they earned or bought exactly once, until they give it up themselves. Gifts that wait
/// for them arrive, and none comes twice.
/// Long runs: <c>dotnet run --project tests -- homes 1 300</c>.
/// </summary>
public sealed partial class TwoHomesTests : WinsTest
{
    const int Visits = 10,
        GiftForSigning = 5000,
        PurchasedCoins = 10;

    static int lives;

    /// <summary>A loopback address of its own for each run, if the system has several, so that no other run takes the port of a restarting server.</summary>
    readonly IPAddress ownAddress =
        OperatingSystem.IsLinux() && Interlocked.Increment(ref lives) is var life ? new([127, 1, (byte)(life >> 8), (byte)life]) : IPAddress.Loopback;

    readonly GameServerOfTest home = new("the server at home"),
        friend = new("the friend's server");

    readonly Computer[] computers = [new("computer 0"), new("computer 1")];

    /// <summary>For each purchase, by its transaction in the store, its index in the list of all wins.</summary>
    readonly Dictionary<string, int> purchases = [];

    /// <summary>Wins that the player has given up, by choosing another save, starting over or replacing a data folder.</summary>
    readonly HashSet<int> givenUp = [];

    bool isSettling;

    /// <summary>
    /// Whether the player gains levels. The game then replaces a save without a question if the other one has a higher level and about as many coins. So the
    /// player may lose wins, but still no purchases.
    /// </summary>
    bool gainsLevels;

    static string FrontWindow => UIMainController.Instance.GetAllActiveWindowNameId().Split('|')[0];

    [Fact]
    public void Random_play_on_two_computers_and_two_servers_loses_no_progress_and_never_blocks_login()
    {
        Parallel.For(1, 21, static seed =>
        {
            using var life = new TwoHomesTests();
            life.Live(seed);
        });
    }

    internal void Live(int seed)
    {
        random = new(seed);
        gainsLevels = random.Next(3) == 0;
        foreach (var computer in computers)
            computer.Data = Directory.CreateDirectory(Path.Combine(folder, computer.Name)).FullName;
        Open(home);
        Open(friend);
        for (int visit = 0; visit < Visits; visit++)
            Visit(computers[random.Next(2)]);
        foreach (var server in (GameServerOfTest[])[friend, home])
            Settle(server);
        int[] lost = [.. FindLost(Enumerable.Range(0, earned.Count), computers[0].Left).Except(givenUp)];
        Check(lost.Length == 0, $"lost wins: {Text(lost)}");
    }

    public override void Dispose()
    {
        foreach (var computer in computers)
            computer.Game?.Dispose();
        foreach (var server in (GameServerOfTest[])[home, friend, .. computers.Select(static computer => computer.BuiltIn)])
            server.Running?.Dispose();
        base.Dispose();
    }

    void Visit(Computer computer)
    {
        PassTime();
        if (random.Next(8) == 0)
            ChangeClock(computer);
        if (random.Next(10) == 0)
            FillOrEmptyDisk(computer);
        var other = Other(computer);
        // The game on the other computer goes on alone, unless it is minimised.
        if (other.Game is { App.IsVisible: true })
        {
            CatchUp(other);
            Play(other, frames: random.Next(60), isAlone: true);
        }
        if (computer.Game != null)
        {
            CatchUp(computer);
            computer.Game.Restore().Press(Key.Left);
        }
        else
        {
            if (random.Next(12) == 0)
                LoseSecrets(computer);
            if (random.Next(12) == 0 && other.Game == null)
                CopyTo(computer);
            var server = ((GameServerOfTest[])[home, home, friend, computer.BuiltIn])[random.Next(4)];
            Start(computer, server, new(random.Next()) { IsDead = random.Next(4) == 0 });
        }
        for (int i = random.Next(1, 4); i > 0; i--)
        {
            if (random.Next(3) > 0)
                Earn(computer.Game!, computer.Name);
            if (gainsLevels && random.Next(3) == 0)
                StorageController.Progress.HighestLevel++;
            if (random.Next(4) == 0)
                Buy(computer);
            if (random.Next(2) == 0)
                Sign(computer, isIn: random.Next(10) > 0);
            if (random.Next(2) == 0)
                OpenLetters(computer);
            if (random.Next(100) == 0)
                StartOver(computer);
            Play(computer, frames: random.Next(50));
        }
        if (random.Next(2) == 0)
            Give(random.Next(2) == 0 ? home : friend);
        switch (random.Next(12))
        {
            case < 3:
                Restart(random.Next(2) == 0 ? home : friend);
                break;
            case < 5:
                Leave(computer, isKilled: true);
                break;
            case 5:
                story.Tell($"{computer.Name} is minimised");
                computer.Game!.Minimise();
                break;
            case > 6:
                Leave(computer);
                break;
        }
    }

    // Plays on both computers in turn until they have the same save. Starts each game at least twice, because the player signs in after the
    // first start.
    void Settle(GameServerOfTest server)
    {
        isSettling = true;
        for (int round = 0; round < 4 || !computers[0].Left.SequenceEqual(computers[1].Left); round++)
        {
            Check(round < 10, $"the computers have different saves: {Text(computers[0].Left)}, and {Text(computers[1].Left)}");
            var computer = computers[round % 2];
            computer.Disk.IsFull = false;
            if (computer.Game != null)
                Leave(computer);
            PassTime();
            int[] missing = [],
                expected = ListWaitingGifts(server);
            Start(computer, server, new() { IsWell = true });
            Sign(computer, isIn: true);
            try
            {
                computer.Game!.WaitFor(() =>
                {
                    Play(computer, frames: 1);
                    missing = [.. expected.Except(Gifts())];
                    return GameServer.Instance.IsServerUpToDate && missing.Length == 0;
                });
            }
            catch (TimeoutException e)
            {
                Check(false, $"the player cannot log in, or does not get gifts {Text(missing)}: {e.Message}");
            }
            Leave(computer);
        }
    }

    void Start(Computer computer, GameServerOfTest server, FaultyConnection connection)
    {
        computer.Server = server;
        if (server.Running == null)
            Open(server);
        // The server at home runs on the first computer. The game treats servers on other computers differently, because their operators could misuse logins.
        bool isBuiltIn = server == computer.BuiltIn,
            isRemote = !isBuiltIn && (computer != computers[0] || server != home);
        if (isRemote)
            connection.InnerHandler = new SocketsHttpHandler { Proxy = new WebProxy(server.Running!.Address) };
        address =
            isBuiltIn ? ""
            : isRemote ? $"http://{server.Host}/"
            : server.Running!.Address;
        computer.Game = GameHost.StartOnMap(
            computer.Data,
            settings => settings with { Seed = random.Next(), StartTime = clock.Now + computer.ClockError },
            () =>
            {
                (Device.SocialNetwork, Disk.Current) = (new Guest(), computer.Disk);
                UseServer(connection);
                if (isBuiltIn)
                    ResourceManager.GetGeneralSettings().ownServerAddress = server.Running!.Address;
                ResourceManager.GetSettings<StoreProductsData>().ProductsData = [CreateProduct("consumable"), CreateProduct("nonconsumable")];
                story.Tell($"{computer.Name} starts with {server.Name}{(connection.IsDead ? ", offline" : "")}");
            }
        );
        CheckCoins();
        // The latest wins may have been only in the memory.
        if (computer.WasFull)
            givenUp.UnionWith(computer.Left.Except(Gains()));
        computer.WasFull = false;
    }

    // Lets the time that has passed since the last visit also pass for a game that was left open.
    void CatchUp(Computer computer)
    {
        var game = computer.Game!;
        game.App.MakeCurrent();
        var passed = clock.Now + computer.ClockError - App.Clock.WallClock;
        if (game.App.IsVisible)
            game.Skip(passed);
        else
            game.Idle(passed);
    }

    void Leave(Computer computer, bool isKilled = false)
    {
        computer.Game!.App.MakeCurrent();
        story.Tell($"{computer.Name} {(isKilled ? "is killed" : "quits")}");
        computer.Left = Gains();
        computer.WasFull |= computer.Disk.IsFull;
        if (isKilled)
            computer.Data = CopyAfterKill(computer.Data);
        computer.Game.Dispose();
        computer.Game = null;
    }

    void Sign(Computer computer, bool isIn)
    {
        story.Tell($"{computer.Name} signs {(isIn ? "in" : "out")}");
        if (isIn)
            GameServer.SignIn(Guest.Find("Maple"));
        else
            Guest.LogOut();
    }

    // Buys something in the shop, if it is open. The player keeps one of the products for good.
    void Buy(Computer computer)
    {
        var products = IapController.Instance.ProductsStorage.BankProducts;
        var product = products[random.Next(products.Count)];
        if (product.IsOwned || !UIMainController.Instance.IsHomeInFront)
            return;
        story.Tell($"{computer.Name} buys {product.Key}");
        IapController.Instance.BuyProductID(product);
        Play(computer, frames: 20);
        if (FrontWindow == "StoreSheet")
            computer.Game!.Tap("Store.Buy");
    }

    static IAPProduct CreateProduct(string type) =>
        FieldJson.Read<IAPProduct>(
            $$"""
            { "productKey": "{{type}}", "gpProductId": "{{type}}", "productType": "{{type}}", "price": 1, "rewards": [{ "id": "Coins", "amount": {{PurchasedCoins}} }] }
            """
        );

    // Deletes the player's game and begins a new one, if the server answers. The old one comes back if the other computer or a server still has it.
    void StartOver(Computer computer)
    {
        const int MaxFrames = 300;
        if (!UIMainController.Instance.IsHomeInFront)
            return;
        var game = computer.Game!;
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1);
        if (FrontWindow != "DataRemovePopup")
            return;
        story.Tell($"{computer.Name} starts over, and gives up {Text(Gains())}");
        givenUp.UnionWith(Gains());
        computer.Chosen = [];
        var run = game.App;
        game.Tap("Confirm").Type("confirm").Tap("DataRemovePopup.Remove");
        for (int i = 0; i < MaxFrames && game.App == run && !game.IsOpen("LostConnection"); i++)
            game.RunFrame(Frame);
        game.Step(2);
    }

    // Starts a server with a backup, or else with an empty database.
    void Open(GameServerOfTest server, int port = 0, byte[]? backup = null)
    {
        server.Database = Path.Combine(folder, $"{Guid.NewGuid()}.db");
        if (backup != null)
            File.WriteAllBytes(server.Database, backup);
        server.Running = RunningServer.Start(server.Database, port, ownAddress, log.Add, clock);
        // Keeps neighbours (simulated players) from becoming the player's friends. The server chooses them at random, so a run with their letters could not be
        // repeated.
        RunSql("CREATE TRIGGER IF NOT EXISTS no_friends BEFORE INSERT ON follow BEGIN SELECT raise(IGNORE); END", server.Database);
    }

    // Stops a server, and starts it again, sometimes with another host name. Its operator makes a backup meanwhile, or has lost the data and restores the last
    // backup.
    void Restart(GameServerOfTest server)
    {
        int port = new Uri(server.Running!.Address).Port;
        server.Running.Dispose();
        bool isLost = random.Next(2) == 0;
        string change =
            !isLost ? "is backed up"
            : server.Backup == null ? "loses its data"
            : "is restored from its backup";
        if (!isLost)
            server.Backup = File.ReadAllBytes(server.Database);
        Open(server, port, server.Backup);
        bool moves = random.Next(3) == 0;
        if (moves)
            server.Host = $"{Guid.NewGuid()}.example";
        story.Tell($"{server.Name} {change}{(moves ? " and gets another address" : "")}");
    }

    // Lets some hours pass, or up to three months.
    void PassTime() => clock.Now += TimeSpan.FromHours(Math.Pow(2000, random.NextDouble()));

    // Makes a computer's clock right, or wrong by up to five years.
    void ChangeClock(Computer computer)
    {
        double hours = random.Next(-1, 2) * Math.Pow(40000, random.NextDouble());
        computer.ClockError = TimeSpan.FromHours(hours);
        story.Tell($"the clock of {computer.Name} is wrong by {hours:0} hours");
    }

    void FillOrEmptyDisk(Computer computer)
    {
        computer.Disk.IsFull = !computer.Disk.IsFull;
        computer.WasFull |= computer.Game != null;
        story.Tell($"the disk of {computer.Name} {(computer.Disk.IsFull ? "is full" : "has space again")}");
    }

    void LoseSecrets(Computer computer)
    {
        foreach (string file in Directory.GetFiles(computer.Data, "protected*"))
            File.Delete(file);
        story.Tell($"{computer.Name} has lost its secrets");
    }

    // Replaces the computer's data folder by a copy of the other's. Wins that only the replaced one had are given up.
    void CopyTo(Computer computer)
    {
        givenUp.UnionWith(computer.Left.Except(Other(computer).Left));
        computer.Data = CopyAfterKill(Other(computer).Data);
        story.Tell($"{computer.Name} has a copy of the other's folder");
    }

    // Runs the game for some frames. If the question opens which save to keep, answers it at random or leaves it open. Once isSettling is
    // set, always chooses the other save. If the game is alone, nobody answers.
    void Play(Computer computer, int frames, bool isAlone = false)
    {
        const string Question = "SavesResolverWindow";
        var game = computer.Game!;
        for (int i = 0; i < frames; i++)
        {
            int[] before = Gains();
            game.App.Step(Frame);
            clock.Now = App.Clock.WallClock - computer.ClockError;
            if (isAlone)
                continue;
            // The player closes messages and gift boxes.
            if (i % 10 == 0 && FrontWindow is not ("GameUI" or Question or "StoreSheet" or "WaitBackground"))
                game.Press(Key.Escape);
            int[] now = Gains();
            // The chosen save arrives only once the replaced one is safe on the server. By then, it may contain more wins than when it was chosen.
            Check(!FindLost(before, now).Any() || !FindLost(computer.Chosen, now).Any(), $"{Text(before)} became {Text(now)} without a question");
            if (FrontWindow != Question)
                continue;
            // The player may leave the question open and play on the other computer meanwhile.
            if (!isSettling && random.Next(3) == 0)
                return;
            game.Step(1);
            if (FrontWindow == Question)
                Answer(computer, keepsLocal: !isSettling && random.Next(2) == 0);
        }
    }

    void Answer(Computer computer, bool keepsLocal)
    {
        int[][] wins = [.. App.Root.GetAllInChildren<SaveCard>().Select(card => Gains(card.Save))];
        story.Tell($"{computer.Name} has {Text(wins[0])}, and {Text(wins[1])} elsewhere: {(keepsLocal ? "here" : "there")}");
        computer.Chosen = wins[keepsLocal ? 0 : 1];
        // This choice may contradict an earlier one on the other computer.
        if (Other(computer).Chosen.Except(computer.Chosen).Any())
            Other(computer).Chosen = [];
        givenUp.UnionWith(wins[0].Union(wins[1]).Except(computer.Chosen));
        computer.Game!.Tap($"SavesResolver.{(keepsLocal ? "Here" : "There")}.Choose").Step(1).Tap("Button.Yes").Step(2);
        CheckCoins();
    }

    // Returns the wins and purchases in a save. Purchases are added to the list of all wins when a save first has them.
    int[] Gains(SaveUserData? save = null)
    {
        save ??= StorageController.Instance.data;
        var transactions = save.Part<IAPData>().transactions;
        foreach (string transaction in transactions)
            if (purchases.TryAdd(transaction, earned.Count))
            {
                story.Tell($"purchase {earned.Count}");
                earned.Add(PurchasedCoins);
            }
        return [.. Wins(save), .. transactions.Select(transaction => purchases[transaction])];
    }

    // Returns which of these wins the player would miss in a save that has the others.
    IEnumerable<int> FindLost(IEnumerable<int> wins, int[] others) => wins.Except(others).Where(win => !gainsLevels || purchases.ContainsValue(win));

    void CheckCoins()
    {
        var progress = StorageController.Progress;
        int coins = 1000 + Gains().Sum(win => earned[win]) + (progress.EverLoginToFacebook ? GiftForSigning : 0);
        // The gift for signing in may not have been paid out yet.
        int has =
            GameHost.Game.GetCoins() + progress.PendingRewards.Where(static reward => reward.Goods == Goods.Coins).Sum(static reward => reward.AmountLeft);
        Check(has == coins, $"{has} coins instead of {coins}");
        Gifts();
    }

    Computer Other(Computer computer) => computers[computer == computers[0] ? 1 : 0];

    sealed class GameServerOfTest(string name)
    {
        public string Name => name;

        /// <summary>The host name by which other computers find the server.</summary>
        public string Host = $"{Guid.NewGuid()}.example";

        public string Database = "";

        /// <summary>The latest backup of the database. Null if there is none.</summary>
        public byte[]? Backup;

        public RunningServer? Running;
    }

    sealed class Computer(string name)
    {
        public string Name => name;

        /// <summary>The server that is built into the game.</summary>
        public GameServerOfTest BuiltIn { get; } = new("its own server");

        public FaultyDisk Disk { get; } = new();

        /// <summary>The data folder.</summary>
        public string Data = "";

        /// <summary>How far the clock is ahead of the right time. Negative if it is behind.</summary>
        public TimeSpan ClockError;

        /// <summary>Whether the disk has been full since the last start of the game, so that the latest wins may not be on it.</summary>
        public bool WasFull;

        /// <summary>The running game. Null if there is none.</summary>
        public GameHost? Game;

        /// <summary>The server that the game uses.</summary>
        public GameServerOfTest? Server;

        /// <summary>The gifts in all letters that the player has opened here.</summary>
        public HashSet<int> OpenedGifts { get; } = [];

        /// <summary>The wins in the save when the game last ended.</summary>
        public int[] Left = [];

        /// <summary>The wins in the save that the player last chose here.</summary>
        public int[] Chosen = [];
    }
}
