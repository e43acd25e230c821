using System.Net;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Tests.Engine.Storage;

namespace Hopreel.Tests.Game.Net;

/// <summary>
/// Random test of one player on two computers and two game servers, their own and a friend's, mostly signed in with the same guest book name.
/// Connections break, games are killed, data folders are copied, clocks are wrong, and servers lose their data or go back to a backup. Up to months pass
/// between two visits. The player can always log in, and has everything they earned, bought or were given exactly once, until they give it up themselves.
/// Long runs: <c>dotnet run --project tests -- homes 1 300</c>.
/// </summary>
public sealed class TwoHomesTests : WinsTest
{
    const int Home = 0,
        Friend = 1,
        BuiltIn = 2,
        Visits = 10,
        GiftForSigning = 5000,
        PurchasedCoins = 10;

    static int lives;

    /// <summary>A loopback address of its own for each run, if the system has several, so that no other run takes the port of a restarting server.</summary>
    readonly IPAddress ownAddress =
        OperatingSystem.IsLinux() && Interlocked.Increment(ref lives) is var life ? new([127, 1, (byte)(life >> 8), (byte)life]) : IPAddress.Loopback;

    /// <summary>The server at home, that of the friend, and those that are built into the game on the two computers.</summary>
    readonly Hopreel.Server.RunningServer[] servers = new Hopreel.Server.RunningServer[4];

    /// <summary>The host names of the servers at home and at the friend's.</summary>
    readonly string[] hosts = ["home.example", "friend.example"];

    readonly GameHost?[] games = new GameHost?[2];
    readonly string[] data = new string[2];
    readonly FaultyDisk[] disks = [new(), new()];
    readonly string[] databases = new string[4];

    /// <summary>For each server, the latest backup of its database. Null if there is none.</summary>
    readonly byte[]?[] backups = new byte[2][];

    /// <summary>For each computer, how far its clock is ahead of the right time. Negative if it is behind.</summary>
    readonly TimeSpan[] clockErrors = new TimeSpan[2];

    /// <summary>For each computer, whether its disk has been full since its game started, so that the latest wins may not be on it.</summary>
    readonly bool[] wasFull = new bool[2];

    /// <summary>For each purchase, by its transaction in the store, its index in the list of all wins.</summary>
    readonly Dictionary<string, int> purchases = [];

    /// <summary>Wins that the player has given up, by choosing another save or by replacing a data folder.</summary>
    readonly HashSet<int> givenUp = [];

    /// <summary>For each computer, the wins in its save when the game last ended.</summary>
    readonly int[][] left =
    [
        [],
        [],
    ];

    /// <summary>For each computer, the wins in the save that the player last chose there.</summary>
    readonly int[][] chosen =
    [
        [],
        [],
    ];

    string accident = "";
    int giftCount;

    /// <summary>The number of gifts before the player last gave up a save. Servers do not always give the gifts again that such a save had.</summary>
    int uncertainGifts;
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
        Parallel.For(1, 25, static seed =>
        {
            using var life = new TwoHomesTests();
            life.Live(seed);
        });
    }

    internal void Live(int seed)
    {
        random = new(seed);
        gainsLevels = random.Next(3) == 0;
        for (int i = 0; i < 2; i++)
            data[i] = Directory.CreateDirectory(Path.Combine(folder, $"computer {i}")).FullName;
        for (int i = 0; i < servers.Length; i++)
            Open(i);
        for (int visit = 0; visit < Visits; visit++)
            Visit(random.Next(2));
        foreach (int place in (int[])[Friend, Home])
            Settle(place);
        int[] lost = [.. FindLost(Enumerable.Range(0, earned.Count), left[0]).Except(givenUp)];
        Check(lost.Length == 0, $"lost wins: {Text(lost)}");
    }

    public override void Dispose()
    {
        foreach (var game in games)
            game?.Dispose();
        foreach (var server in servers)
            server?.Dispose();
        base.Dispose();
    }

    // Starts a server with a backup, or else with an empty database.
    void Open(int server, int port = 0, byte[]? backup = null)
    {
        databases[server] = Path.Combine(folder, $"{Guid.NewGuid()}.db");
        if (backup != null)
            File.WriteAllBytes(databases[server], backup);
        servers[server] = Hopreel.Server.RunningServer.Start(databases[server], port, ownAddress, log.Add, clock);
    }

    void Visit(int computer)
    {
        PassTime();
        if (random.Next(8) == 0)
            ChangeClock(computer);
        if (random.Next(10) == 0)
        {
            disks[computer].IsFull = !disks[computer].IsFull;
            wasFull[computer] |= games[computer] != null;
            accident += $"The disk of computer {computer} {(disks[computer].IsFull ? "is full" : "has space again")}. ";
        }
        // The game on the other computer goes on alone, unless it is minimised.
        if (games[1 - computer] is { App.IsVisible: true })
        {
            CatchUp(1 - computer);
            Play(1 - computer, frames: random.Next(60), isAlone: true);
        }
        if (games[computer] is { } open)
        {
            CatchUp(computer);
            open.Restore().Press(Key.Left);
        }
        else
        {
            if (random.Next(12) == 0)
                LoseSecrets(computer);
            if (random.Next(12) == 0 && games[1 - computer] == null)
                CopyTo(computer);
            Start(computer, ((int[])[Home, Home, Friend, BuiltIn + computer])[random.Next(4)], new(random.Next()) { IsDead = random.Next(4) == 0 });
        }
        for (int i = random.Next(1, 4); i > 0; i--)
        {
            if (random.Next(3) > 0)
                Earn(games[computer]!, $"computer {computer}");
            if (gainsLevels && random.Next(3) == 0)
                StorageController.Progress.HighestLevel++;
            if (random.Next(4) == 0)
                Buy(computer);
            if (random.Next(4) == 0)
                Sign(computer, isIn: random.Next(4) > 0);
            if (random.Next(100) == 0)
                StartOver(computer);
            Play(computer, frames: random.Next(50));
        }
        if (random.Next(2) == 0)
            Give(random.Next(2));
        switch (random.Next(12))
        {
            case 0 or 10 or 11:
                StopServer(random.Next(2));
                break;
            case 1 or 2:
                Leave(computer, isKilled: true);
                break;
            case 3:
                story.Tell($"computer {computer} is minimised");
                games[computer]!.Minimise();
                break;
            case > 4:
                Leave(computer);
                break;
        }
    }

    // Plays on both computers in turn until they have the same save. Starts each game at least twice, because the player signs in after the
    // first start.
    void Settle(int place)
    {
        isSettling = true;
        foreach (var disk in disks)
            disk.IsFull = false;
        for (int round = 0; round < 4 || !left[0].SequenceEqual(left[1]); round++)
        {
            Check(round < 10, $"the computers have different saves: {Text(left[0])}, and {Text(left[1])}");
            int computer = round % 2;
            if (games[computer] != null)
                Leave(computer);
            PassTime();
            int[] missing = [],
                waiting = ListGifts(place, "number > taken"),
                received = ListGifts(place, "number <= taken");
            Start(computer, place, new() { IsWell = true });
            Sign(computer, isIn: true);
            try
            {
                games[computer]!.WaitFor(() =>
                {
                    Play(computer, frames: 1);
                    missing = [.. waiting.Concat(received.Where(gift => gift >= uncertainGifts)).Except(Gifts())];
                    return GameServer.Instance.IsServerUpToDate && missing.Length == 0;
                });
            }
            catch (TimeoutException e)
            {
                Check(false, $"the player cannot log in, or does not get gifts {Text(missing)}: {e.Message}");
            }
            // The player plays on with their gifts. Otherwise, this save would not replace the other computer's, which may never get the gifts.
            if (round == 0)
                Earn(games[computer]!, $"computer {computer}");
            Leave(computer);
        }
    }

    void Start(int computer, int place, FaultyConnection connection)
    {
        // The server at home runs on the first computer. The game treats servers on other computers differently, because their operators could misuse logins.
        bool isRemote = place < BuiltIn && (computer, place) != (0, Home);
        address =
            place >= BuiltIn ? ""
            : isRemote ? $"http://{hosts[place]}/"
            : servers[place].Address;
        if (isRemote)
            connection.InnerHandler = new SocketsHttpHandler { Proxy = new WebProxy(servers[place].Address) };
        games[computer] = GameHost.StartOnMap(
            data[computer],
            settings => settings with { Seed = random.Next(), StartTime = clock.Now + clockErrors[computer] },
            () =>
            {
                (Device.SocialNetwork, Disk.Current) = (new Guest(), disks[computer]);
                UseServer(connection);
                if (place >= BuiltIn)
                    GameServer.StartOwnServer = () => servers[place].Address;
                ResourceManager.GetSettings<StoreProductsData>().ProductsData = [CreateProduct("consumable"), CreateProduct("nonconsumable")];
                story.Tell(
                    $"{accident}computer {computer} starts {(place == Home ? "at home" : place == Friend ? "at a friend's" : "with its own server")}{(connection.IsDead ? ", offline" : "")}"
                );
            }
        );
        accident = "";
        CheckCoins();
        // The latest wins may have been only in the memory.
        if (wasFull[computer])
            GiveUp(left[computer].Except(Gains()));
        wasFull[computer] = false;
    }

    // Lets the time that has passed since the last visit also pass for a game that was left open.
    void CatchUp(int computer)
    {
        var game = games[computer]!;
        game.App.MakeCurrent();
        var passed = clock.Now + clockErrors[computer] - App.Clock.WallClock;
        if (game.App.IsVisible)
            game.Skip(passed);
        else
            game.Idle(passed);
    }

    // Deletes the player's game and begins a new one, if the server answers. The old one comes back if the other computer or a server still has it.
    void StartOver(int computer)
    {
        const int MaxFrames = 300;
        if (!UIMainController.Instance.IsHomeInFront)
            return;
        var game = games[computer]!;
        UIMainController.Open<UIDataRemovePopup>();
        game.Step(1);
        if (FrontWindow != "DataRemovePopup")
            return;
        story.Tell($"computer {computer} starts over, and gives up {Text(Gains())}");
        GiveUp(Gains());
        chosen[computer] = [];
        var run = game.App;
        game.Tap("Confirm").Type("confirm").Tap("DataRemovePopup.Remove");
        for (int i = 0; i < MaxFrames && game.App == run && !game.IsOpen("LostConnection"); i++)
            game.RunFrame(Frame);
        game.Step(2);
    }

    // Returns the wins and purchases in a save. Purchases are added to the list of all wins when a save first has them.
    int[] Gains(SaveUserData? save = null)
    {
        save ??= StorageController.Instance.data;
        foreach (string transaction in save.Part<IAPData>().transactions)
            if (purchases.TryAdd(transaction, earned.Count))
            {
                story.Tell($"purchase {earned.Count}");
                earned.Add(PurchasedCoins);
            }
        return [.. Wins(save), .. save.Part<IAPData>().transactions.Select(transaction => purchases[transaction])];
    }

    // Returns what a save lacks although the player has not given it up.
    IEnumerable<int> FindLost(IEnumerable<int> wins, int[] has) => wins.Except(has).Where(win => !gainsLevels || purchases.ContainsValue(win));

    // Returns the gifts in a save. Each has a digit of its own in the number of trophies to base 4, which shows how often the gift has come.
    List<int> Gifts(SaveUserData? save = null)
    {
        int trophies = (save ?? StorageController.Instance.data).progressData.GetCurrencyWithPending(SoftCurrencyType.Troys);
        ILookup<int, int> times = Enumerable.Range(0, giftCount).ToLookup(gift => trophies >> 2 * gift & 3);
        Check(!times[2].Any() && !times[3].Any(), $"gifts {Text([.. times[2], .. times[3]])} have come more than once");
        return [.. times[1]];
    }

    // The operator of a server gives the player a gift.
    void Give(int server)
    {
        string gift = $$"""[{"id":"Troys","amount":{{1 << 2 * giftCount}}}]""";
        RunSql(
            $"INSERT INTO grant (player, number, source, gifts) SELECT player, {clock.Now.ToUnixTimeMilliseconds() + giftCount}, '{giftCount}', '{gift}' FROM identity WHERE player IS NOT NULL",
            databases[server]
        );
        story.Tell($"{(server == Home ? "home" : "the friend's server")} gives gift {giftCount++}");
    }

    // Lists the gifts that a server has for the player and that fulfil a condition.
    int[] ListGifts(int server, string condition) =>
        Parse(
            RunSql(
                $"SELECT group_concat(source, ' ') FROM grant JOIN player ON tag = grant.player WHERE tag IN (SELECT player FROM identity) AND {condition}",
                databases[server]
            ) as string
        );

    void GiveUp(IEnumerable<int> wins)
    {
        givenUp.UnionWith(wins);
        uncertainGifts = giftCount;
    }

    // Buys something in the shop, if it is open. The player keeps one of the products for good.
    void Buy(int computer)
    {
        var products = IapController.Instance.ProductsStorage.BankProducts;
        var product = products[random.Next(products.Count)];
        if (product.IsOwned || !UIMainController.Instance.IsHomeInFront)
            return;
        story.Tell($"computer {computer} buys {product.Key}");
        IapController.Instance.BuyProductID(product);
        Play(computer, frames: 20);
        if (FrontWindow == "StoreSheet")
            games[computer]!.Tap("Store.Buy");
    }

    void Leave(int computer, bool isKilled = false)
    {
        games[computer]!.App.MakeCurrent();
        story.Tell($"computer {computer} {(isKilled ? "is killed" : "quits")}");
        left[computer] = Gains();
        wasFull[computer] |= disks[computer].IsFull;
        if (isKilled)
            data[computer] = CopyAfterKill(data[computer]);
        games[computer]!.Dispose();
        games[computer] = null;
    }

    void Sign(int computer, bool isIn)
    {
        story.Tell($"computer {computer} signs {(isIn ? "in" : "out")}");
        if (isIn)
            GameServer.SignIn(Guest.Find("Maple"));
        else
            Guest.LogOut();
    }

    // Stops a server, and starts it again, sometimes with another host name. Its operator makes a backup meanwhile, or has lost the data and restores the last
    // backup.
    void StopServer(int server)
    {
        int port = new Uri(servers[server].Address).Port;
        servers[server].Dispose();
        bool isLost = random.Next(2) == 0;
        string change =
            !isLost ? "is backed up"
            : backups[server] == null ? "loses its data"
            : "is restored from its backup";
        story.Tell($"the server {(server == Home ? "at home" : "at the friend's")} {change}");
        if (!isLost)
            backups[server] = File.ReadAllBytes(databases[server]);
        Open(server, port, backups[server]);
        if (random.Next(3) > 0)
            return;
        hosts[server] = $"{Guid.NewGuid()}.example";
        story.Tell("the server has a new address");
    }

    // Lets some hours pass, or up to three months.
    void PassTime() => clock.Now += TimeSpan.FromHours(Math.Pow(2000, random.NextDouble()));

    // Makes a computer's clock right, or wrong by up to five years.
    void ChangeClock(int computer)
    {
        double hours = random.Next(-1, 2) * Math.Pow(40000, random.NextDouble());
        clockErrors[computer] = TimeSpan.FromHours(hours);
        accident += $"The clock of computer {computer} is wrong by {hours:0} hours. ";
    }

    void LoseSecrets(int computer)
    {
        foreach (string file in Directory.GetFiles(data[computer], "protected*"))
            File.Delete(file);
        accident += $"computer {computer} has lost its secrets. ";
    }

    // Replaces the computer's data folder by a copy of the other's. Wins that only the replaced one had are given up.
    void CopyTo(int computer)
    {
        GiveUp(left[computer].Except(left[1 - computer]));
        data[computer] = CopyAfterKill(data[1 - computer]);
        accident += $"computer {computer} has a copy of the other's folder. ";
    }

    // Runs the game for some frames. If the question opens which save to keep, answers it at random or leaves it open. Once isSettling is
    // set, always chooses the other save.
    void Play(int computer, int frames, bool isAlone = false)
    {
        var game = games[computer]!;
        for (int i = 0; i < frames; i++)
        {
            int[] before = Gains();
            game.App.Step(Frame);
            clock.Now = App.Clock.WallClock - clockErrors[computer];
            if (isAlone)
                continue;
            // The player closes messages and gift boxes.
            if (i % 10 == 0 && FrontWindow is not ("GameUI" or "SavesResolverWindow" or "StoreSheet" or "WaitBackground"))
                game.Press(Key.Escape);
            int[] now = Gains();
            // The chosen save arrives only once the replaced one is safe on the server. By then, it may contain more wins than when it was chosen.
            Check(!FindLost(before, now).Any() || !FindLost(chosen[computer], now).Any(), $"{Text(before)} became {Text(now)} without a question");
            if (FrontWindow != "SavesResolverWindow")
                continue;
            // The player may leave the question open and play on the other computer meanwhile.
            if (!isSettling && random.Next(3) == 0)
                return;
            game.Step(1);
            if (FrontWindow != "SavesResolverWindow")
                continue;
            var cards = App.Root.GetAllInChildren<SaveCard>();
            string answer = !isSettling && random.Next(2) == 0 ? "Here" : "There";
            SaveUserData here = cards[0].Save,
                there = cards[1].Save;
            var (kept, lost) = answer == "Here" ? (here, there) : (there, here);
            story.Tell($"computer {computer} has {Text(Gains(here))}, and {Text(Gains(there))} elsewhere: {answer}");
            chosen[computer] = Gains(kept);
            // This choice may contradict an earlier one on the other computer.
            if (chosen[1 - computer].Except(chosen[computer]).Any())
                chosen[1 - computer] = [];
            GiveUp(Gains(lost).Except(chosen[computer]));
            game.Tap($"SavesResolver.{answer}.Choose").Step(1).Tap("Button.Yes").Step(2);
            CheckCoins();
        }
    }

    static IAPProduct CreateProduct(string type) =>
        FieldJson.Read<IAPProduct>(
            $$"""
            { "productKey": "{{type}}", "gpProductId": "{{type}}", "productType": "{{type}}", "price": 1, "rewards": [{ "id": "Coins", "amount": {{PurchasedCoins}} }] }
            """
        );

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
}
