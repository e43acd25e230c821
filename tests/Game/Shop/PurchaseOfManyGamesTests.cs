using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Tests.Engine.Storage;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Shop;

/// <summary>A player goes on with another game of his, which his name in the network leads to. What he buys belongs to one of them.</summary>
public sealed class PurchaseOfManyGamesTests : OnlineGameTest
{
    readonly HandingStore store = new();
    readonly NetworkOfNames network = new();
    readonly TroubledDisk disk = new();
    LineThatLosesAnswers line = new();

    [Fact]
    public void What_was_bought_stays_in_its_game_and_what_is_his_for_good_comes_along()
    {
        using var game = Start(folder);
        SaveGamesOf("Ana", "Bob");
        string own = Proof;
        store.HandIn("sack");
        store.HandIn("key");
        game.Step(1).Press(Key.Escape).Step(5);
        foreach (string name in (string[])["Ana", "Bob"])
        {
            network.User = UserOf(name);
            GoOnThere(game);
            // The store may say it once more.
            store.HandIn("sack");
            game.WaitFor(() => GameServer.Instance!.KnowsAll);
        }
        Assert.Equal([["sack", "key"], ["key"], ["key"]], ((string[])[own, ProofOf("Ana"), ProofOf("Bob")]).Select(Bought));
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData("state.load", false)]
    [InlineData("state.load", true)]
    [InlineData("state.save", false)]
    [InlineData("state.save", true)]
    public void What_is_paid_while_he_chooses_comes_to_one_of_his_games(string during, bool isKilled)
    {
        var answers = new TaskCompletionSource();
        using var game = Start(folder);
        SaveGamesOf("Ana");
        string own = Proof;
        network.User = UserOf("Ana");
        if (during == "state.save")
        {
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            Choose(game);
        }
        line.Holds = (during, answers.Task);
        game.WaitFor(() => line.IsHolding);
        store.HandIn("sack");
        game.Step(1);
        using var next = isKilled ? Start(LeftIn(folder)) : game;
        answers.SetResult();
        GoOnThere(next);
        Assert.Equal(["sack"], ((string[])[own, ProofOf("Ana")]).SelectMany(Bought));
    }

    [Theory]
    [InlineData(20)]
    [InlineData(50000)]
    [InlineData(50000, true)]
    public void What_was_bought_here_while_his_game_went_on_elsewhere_comes_along_to_another_unless_the_store_brings_it(int coinsElsewhere, bool followsSaves = false)
    {
        string own;
        store.FollowsSaves = followsSaves;
        using (var game = Start(folder))
        {
            SaveGamesOf("Ana");
            own = Proof;
            SaveElsewhere(coinsElsewhere);
            line.IsCut = true;
            store.HandIn("sack");
            game.Step(1).Close();
        }
        network.User = UserOf("Ana");
        line = new();
        using var next = Start(folder);
        GoOnThere(next);
        Assert.Equal([[], followsSaves ? [] : ["sack"]], ((string[])[own, ProofOf("Ana")]).Select(Bought));
        Assert.Equal(followsSaves ? 1000 : 1500, GameHost.Owned(SoftCurrencyType.Coins));
    }

    [Fact]
    public void What_a_full_disk_had_no_room_for_stays_in_the_game_that_he_leaves()
    {
        string own;
        using (var game = Start(folder))
        {
            SaveGamesOf("Ana");
            own = Proof;
            network.User = UserOf("Ana");
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            disk.IsFull = true;
            store.HandIn("sack");
            // He is told of it.
            game.Step(1).Press(Key.Escape).Step(1);
            GoOnThere(game);
            disk.IsFull = false;
            game.Close();
        }
        line = new();
        using var next = Start(folder);
        next.Step(1);
        GoOnThere(next);
        Assert.Equal([["sack"], []], ((string[])[own, ProofOf("Ana")]).Select(Bought));
    }

    static void Choose(GameHost game) => game.Step(1).Tap("SavesResolver.There.Choose").Step(1).Tap("Button.Yes");

    static SocialUser UserOf(string name) => new($"{(int)name[0]}", $"of {name}", name);

    static string ProofOf(string name) => $$""","facebookid":"{{UserOf(name).Id}}","facebooktoken":"{{UserOf(name).Token}}" """;

    GameHost Start(string data)
    {
        var game = GameHost.StartOnMap(data, prepare: () =>
        {
            Disk.Current = disk;
            UseServer(line);
            store.Forget();
            (Device.SocialNetwork, IapController.Store) = (network, store);
            ResourceManager.GetSettings<StoreProductsData>().ProductsData =
            [
                FieldJson.Read<IAPProduct>("""{ "productKey": "sack", "gpProductId": "sack", "price": 1, "rewards": [{ "id": "Coins", "amount": 500 }] }"""),
                FieldJson.Read<IAPProduct>("""{ "productKey": "key", "gpProductId": "key", "price": 1, "rewards": [{ "id": "Keys" }], "productType": "nonconsumable" }"""),
            ];
        });
        // As in all his games: he would miss any of them.
        StorageController.Progress.HighestLevel = 2;
        StorageController.Instance!.SaveAll();
        if (network.User == null) game.WaitFor(() => GameServer.Instance!.KnowsAll);
        return game;
    }

    void SaveGamesOf(params string[] names)
    {
        foreach (string name in names)
        {
            var save = SaveUserData.CreateInitial();
            save.progressData.HighestLevel = 2;
            // They have had their present for signing.
            save.progressData.EverLoginToFacebook = true;
            Post("state.save", $$"""{"state":{{save}}}""", LogIn($"tablet of {name}", ProofOf(name)).Result.Session).Wait();
        }
    }

    // However often he is asked.
    void GoOnThere(GameHost game)
    {
        string tag = LogIn("another", ProofOf(network.User!.Name)).Result.Tag;
        game.WaitFor(() =>
        {
            if (game.IsOpen("SavesResolverWindow")) Choose(game);
            else if (!UIMainController.Instance.IsHomeInFront && !game.IsOpen("WaitBackground")) game.Press(Key.Escape);
            return AppUtils.GetUserTag() == tag && GameServer.Instance!.KnowsAll;
        });
    }

    List<string> Bought(string proof)
    {
        var copy = Post("state.load", login: LogIn("another", proof).Result.Session).Result["data"]!["state"]!;
        return FieldJson.Read<SaveUserData>(copy.ToJsonString()).Part<IAPData>().transactions;
    }

    sealed class NetworkOfNames : ISocialNetwork
    {
        public SocialUser? User { get; set; }

        public IReadOnlyList<string> Friends => [];

        public void Recognise(string name, string word, Action<SocialUser> whenDone) { }

        public void LogIn(SocialUser user) { }

        public void LogOut() { }
    }

    /// <summary>Hands in what a test says, and keeps what is not confirmed.</summary>
    sealed class HandingStore : IStore
    {
        readonly List<StorePurchase> kept = [];

        public event Action<StorePurchase>? Purchased;

        public bool FollowsSaves { get; set; }

        /// <summary>Who listened is gone.</summary>
        public void Forget() => Purchased = null;

        public void HandIn(string product)
        {
            kept.Add(new() { transaction = product, productId = product, isOwned = product == "key" });
            Purchased.Raise(kept[^1]);
        }

        public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer) => App.After(.3f, () =>
        {
            answer(products);
            foreach (var purchase in kept.ToArray()) Purchased.Raise(purchase);
        });

        public void Buy(string productId, string note, Action<StoreFailure> fail) { }

        public void Confirm(string transaction) => kept.RemoveAll(purchase => purchase.transaction == transaction && !purchase.isOwned);
    }
}
