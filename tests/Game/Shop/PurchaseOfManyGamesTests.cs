/*
 * Runs the game against a test server on which several saves exist, and checks in which of them a
 * purchase ends up. The store, the network and the disk are fields that outlive a host, so a test
 * can start the game twice as on one computer. Tests create saves on the server with SaveGamesOf,
 * set network.User to sign somebody in, report purchases through the store and let SwitchSave
 * answer the game's questions. Bought then reads the transactions from the server's copy of a
 * save, not from the running game.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Tests.Engine.Storage;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Shop;

/// <summary>A player signs in to the social network and so switches to another of their saves. Each purchase must end up in the right save.</summary>
public sealed class PurchaseOfManyGamesTests : OnlineGameTest
{
    readonly FakeStore store = new();
    readonly FakeNetwork network = new();
    readonly FaultyDisk disk = new();
    /// <summary>
    /// Not readonly, because a test replaces it before a second start to get rid of a connection
    /// that is cut.
    /// </summary>
    ResponseLosingConnection connection = new();

    [Fact]
    public void Consumable_purchases_stay_in_their_save_and_permanent_ones_are_in_all_saves()
    {
        using var game = Start(folder);
        SaveGamesOf("Ana", "Bob");
        // Noted before the switch, so that the save which the player leaves can still be read at
        // the end.
        string own = LoginFields;
        store.Report("sack");
        store.Report("key");
        game.Step(1).Press(Key.Escape).Step(5);
        foreach (string name in (string[])["Ana", "Bob"])
        {
            network.User = UserOf(name);
            SwitchSave(game);
            // The store may report a purchase again.
            store.Report("sack");
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        }
        // The rows are the player's own save, Ana's and Bob's. The sack reported again has the
        // same transaction, so it must not appear in a second row. The key is owned, and the store
        // reports it at each connection.
        Assert.Equal(
            [
                ["sack", "key"],
                ["key"],
                ["key"],
            ],
            ((string[])[own, ProofOf("Ana"), ProofOf("Bob")]).Select(Bought)
        );
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData("state.load", false)]
    [InlineData("state.load", true)]
    [InlineData("state.save", false)]
    [InlineData("state.save", true)]
    public void A_purchase_paid_while_the_player_chooses_a_save_is_delivered_to_exactly_one_save(string during, bool isKilled)
    {
        var answers = new TaskCompletionSource();
        using var game = Start(folder);
        SaveGamesOf("Ana");
        string own = LoginFields;
        network.User = UserOf("Ana");
        // The save is sent after the choice, so here the question must be answered before the
        // connection is told to hold. In the other case the game is still loading when it is held.
        if (during == "state.save")
        {
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            Choose(game);
        }
        connection.Holds = (during, answers.Task);
        game.WaitFor(() => connection.IsHolding);
        store.Report("sack");
        game.Step(1);
        // After a kill the game goes on from a copy of the folder while the old host still exists.
        // Otherwise both variables are the same host, which is then disposed twice.
        using var next = isKilled ? Start(CopyAfterKill(folder)) : game;
        // Released after the second start, so the answer comes too late for the game that was
        // killed.
        answers.SetResult();
        SwitchSave(next);
        // The lists of both saves are joined, so the sack may be in either of them, but not in
        // both or neither.
        Assert.Equal(["sack"], ((string[])[own, ProofOf("Ana")]).SelectMany(Bought));
    }

    /// <summary>
    /// The other computer's coins are once below and once above the 1000 that a new save has, so
    /// the outcome must not depend on which save is richer.
    /// </summary>
    [Theory, InlineData(20), InlineData(50000)]
    public void Purchases_missing_in_the_servers_copy_wait_on_this_computer_while_somebody_else_is_signed_in(int coinsElsewhere)
    {
        using (var game = Start(folder))
        {
            SaveGamesOf("Ana");
            UploadFromOtherComputer(coinsElsewhere);
            // From here on the purchases reach this computer's save but not the server.
            connection.IsCut = true;
            store.Report("sack");
            store.Report("purse");
            game.Step(1).Close();
        }
        network.User = UserOf("Ana");
        connection = new();
        using var next = Start(folder);
        SwitchSave(next);
        // Ana's save has its initial coins and no purchases, so nothing of the unnamed player has
        // leaked into it.
        Assert.Equal((1000, 0), (GameHost.Owned(SoftCurrencyType.Coins), Bought(ProofOf("Ana")).Count));
        network.User = null;
        GameServer.Instance.ContinueWithoutName();
        next.WaitFor(() => next.IsOpen("SavesResolverWindow"));
        // 1000 at first, 500 for the sack and 300 for the purse. The coins uploaded from elsewhere
        // are not among them.
        Assert.Equal(1800, GameHost.Owned(SoftCurrencyType.Coins));
    }

    [Fact]
    public void What_a_player_has_done_offline_waits_for_them_if_somebody_else_signs_in_on_that_computer()
    {
        using var game = Start(folder);
        SaveGamesOf("Ana", "Bob");
        network.User = UserOf("Ana");
        SwitchSave(game);
        connection.IsCut = true;
        store.Report("sack");
        game.Step(1);
        // Ana has also played at home.
        UploadFromOtherComputer(coins: 5000);

        network.User = UserOf("Bob");
        connection.IsCut = false;
        SwitchSave(game);
        // Bob has neither Ana's sack nor the coins from her other computer.
        Assert.Equal((1000, 0), (GameHost.Game.GetCoins(), Bought(ProofOf("Bob")).Count));

        network.User = UserOf("Ana");
        // Chooses the save of this computer. SwitchSave would not do here, because it takes the
        // other one and would give up what was bought offline.
        game.WaitFor(() => game.IsOpen("SavesResolverWindow")).Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate && Bought(ProofOf("Ana")).Contains("sack"));
        // 1000 and 500 for the sack. The 5000 belong to the save that was not chosen.
        Assert.Equal(1500, GameHost.Game.GetCoins());
    }

    [Fact]
    public void A_purchase_that_a_full_disk_could_not_save_stays_in_the_save_that_the_player_leaves()
    {
        string own;
        using (var game = Start(folder))
        {
            SaveGamesOf("Ana");
            own = LoginFields;
            network.User = UserOf("Ana");
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            // The question is already open, so the purchase arrives in the save that the player is
            // about to leave and cannot be written to it.
            disk.IsFull = true;
            store.Report("sack");
            // Closes the message about the full disk.
            game.Step(1).Press(Key.Escape).Step(1);
            // The switch happens while the disk is still full. Space is freed just before the game
            // closes.
            SwitchSave(game);
            disk.IsFull = false;
            game.Close();
        }
        connection = new();
        using var next = Start(folder);
        next.Step(1);
        // Ana is still signed in, so this waits until the second run has settled on her save. The
        // sack must by then have reached the server in the first one.
        SwitchSave(next);
        Assert.Equal(
            [
                ["sack"],
                [],
            ],
            ((string[])[own, ProofOf("Ana")]).Select(Bought)
        );
    }

    static void Choose(GameHost game) => game.Step(1).Tap("SavesResolver.There.Choose").Step(1).Tap("Button.Yes");

    /// <summary>
    /// The id is the code of the first letter, 65 for Ana and 66 for Bob, so names in one test must
    /// begin with different letters.
    /// </summary>
    static SocialUser UserOf(string name) => new($"{(int)name[0]}", $"of {name}", name);

    /// <summary>
    /// Starts with a comma because it continues the fields of a login. The space at the end keeps
    /// the last quotation mark apart from the delimiter of the string.
    /// </summary>
    static string ProofOf(string name) => $$""","facebookid":"{{UserOf(name).Id}}","facebooktoken":"{{UserOf(name).Token}}" """;

    GameHost Start(string data)
    {
        var game = GameHost.StartOnMap(data, prepare: () =>
        {
            Disk.Current = disk;
            UseServer(connection);
            store.Forget();
            (Device.SocialNetwork, IapController.Store) = (network, store);
            ResourceManager.GetSettings<StoreProductsData>().ProductsData =
            [
                FieldJson.Read<IAPProduct>("""{ "productKey": "sack", "gpProductId": "sack", "price": 1, "rewards": [{ "id": "Coins", "amount": 500 }] }"""),
                FieldJson.Read<IAPProduct>("""{ "productKey": "purse", "gpProductId": "purse", "price": 1, "rewards": [{ "id": "Coins", "amount": 300 }] }"""),
                FieldJson.Read<IAPProduct>(
                    """{ "productKey": "key", "gpProductId": "key", "price": 1, "rewards": [{ "id": "Keys" }], "productType": "nonconsumable" }"""
                ),
            ];
        });
        // All saves of these tests are at level 2, so that none is replaced without a question.
        StorageController.Progress.HighestLevel = 2;
        // Saved at once, so that the level is also in the files that the next start reads.
        StorageController.Instance.SaveAll();
        // With somebody signed in, the player may first have to choose a save, which is left to
        // the test.
        if (network.User == null)
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        return game;
    }

    void SaveGamesOf(params string[] names)
    {
        foreach (string name in names)
        {
            var save = SaveUserData.CreateInitial();
            save.progressData.HighestLevel = 2;
            // These saves have already received the gift for signing in.
            save.progressData.EverLoginToFacebook = true;
            // Logs in from a device of its own, so that the server holds the save before the game
            // under test signs in with that name. Waiting here keeps the order certain.
            Post("state.save", $$"""{"state":{{save}}}""", LogIn($"tablet of {name}", ProofOf(name)).Result.Session).Wait();
        }
    }

    // Switches to the save of the signed-in name, and confirms that as often as the player is asked.
    void SwitchSave(GameHost game)
    {
        // The server tells which tag belongs to the name. The loop ends when the game uses that
        // tag and has nothing left to upload. Requires a signed-in user.
        string tag = LogIn("another", ProofOf(network.User!.Name)).Result.Tag;
        game.WaitFor(() =>
        {
            // This runs repeatedly until the condition holds. It answers a question, closes any
            // other window that covers the home screen, and leaves the game alone while it shows
            // that it is waiting.
            if (game.IsOpen("SavesResolverWindow"))
                Choose(game);
            else if (!UIMainController.Instance.IsHomeInFront && !game.IsOpen("WaitBackground"))
                game.Press(Key.Escape);
            return AppUtils.GetUserTag() == tag && GameServer.Instance.IsServerUpToDate;
        });
    }

    List<string> Bought(string proof)
    {
        var copy = Post("state.load", login: LogIn("another", proof).Result.Session).Result["data"]!["state"]!;
        return FieldJson.Read<SaveUserData>(copy.ToJsonString()).Part<IAPData>().transactions;
    }

    /// <summary>
    /// Tests set User directly. The game's own attempts to log in or out change nothing.
    /// </summary>
    sealed class FakeNetwork : ISocialNetwork
    {
        public SocialUser? User { get; set; }

        public IReadOnlyList<string> Friends => [];

        public void FindAccount(string name, string word, Action<SocialUser> whenDone) { }

        public void LogIn(SocialUser user) { }

        public void LogOut() { }
    }

    /// <summary>A store that reports purchases when the test says so, and again at each start: permanent ones always, others until confirmed.</summary>
    sealed class FakeStore : IStore
    {
        readonly List<StorePurchase> purchases = [];

        public event Action<StorePurchase>? Purchased;

        /// <summary>Drops the listeners of a run that has ended.</summary>
        public void Forget() => Purchased = null;

        public void Report(string product)
        {
            // The transaction is the product's name, so a second report of a product counts as the
            // same purchase and not as a new one.
            purchases.Add(
                new()
                {
                    transaction = product,
                    productId = product,
                    isOwned = product == "key",
                }
            );
            Purchased.Raise(purchases[^1]);
        }

        public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer)
        {
            App.After(.3f, () =>
            {
                answer(products);
                // Iterates over a copy, because a listener may confirm a purchase at once, which
                // removes it from the list.
                foreach (var purchase in purchases.ToArray())
                    Purchased.Raise(purchase);
            });
        }

        public void Buy(string productId, string note, Action<StoreFailure> fail) { }

        /// <summary>
        /// Owned purchases stay, and Connect therefore reports them again.
        /// </summary>
        public void Confirm(string transaction) => purchases.RemoveAll(purchase => purchase.transaction == transaction && !purchase.isOwned);
    }
}
