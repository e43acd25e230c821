/*
 * Plays the game in many short runs against a disk held in memory and a misbehaving store, both
 * defined here. Start builds a host with a new disk over the same files, so a run inherits what
 * the power loss before it left there. PlayUntilPowerLoss checks the balance, limits the remaining
 * disk operations, acts at random and cuts the power. The store's Paid outlives the runs, and
 * CheckBalance compares it with the transactions and coins of the save. Once enough is paid, the
 * store turns good, one run lets it finish and another reads the result.
 */
using Hopreel.Game;
using Hopreel.Game.Analytics;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Shop;

/// <summary>
/// Random test of purchases: the store answers late, twice, wrongly or not at all, the disk is full, the clock jumps, another save is loaded, and
/// the power fails between any two disk operations. Every paid purchase must be delivered exactly once.
/// </summary>
public sealed class PurchaseAttackTests : FolderTest
{
    /// <summary>
    /// The count is checked between runs, so the last run may take it past this number.
    /// </summary>
    const int Purchases = 500;

    /// <summary>
    /// Each amount serves as product key, as part of the store's id and as the reward, so a key in
    /// the story tells what was bought.
    /// </summary>
    static readonly int[] coins = [1, 20, 300];

    readonly Story story = new();
    /// <summary>
    /// Shared by the disks of all runs. IsSafe tells whether the content was flushed and so
    /// survives a power loss whole.
    /// </summary>
    readonly Dictionary<string, (byte[] Content, bool IsSafe)> files = [];
    FailingDisk disk = null!;
    Random random = null!;
    BadStore store = null!;
    int coinsAtFirst;

    static IapController Shop => IapController.Instance;

    static List<string> Given => StorageController.Part<IAPData>().transactions;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void Every_paid_purchase_is_delivered_once_despite_store_disk_and_power_failures(int seed)
    {
        random = new(seed);
        // The disk does not exist yet and is replaced at each start, so the store asks through a
        // function that reads the field anew.
        store = new(random, hasPower: () => disk.StepsLeft > 0, story.Tell);
        using (Start())
            coinsAtFirst = GameHost.Game.GetCoins();
        while (store.Paid.Count < Purchases)
            PlayUntilPowerLoss();

        // From here the store answers once, each time within .59. Connect's answer and the reports
        // that follow it come one after the other, at most 1.18 in all, which Step(3) covers.
        store.IsGood = true;
        using (var host = Start())
            host.Step(3);
        // A further start shows that the deliveries have reached the files and were not just in
        // memory.
        using (Start())
        {
            CheckBalance();
            // Sorted, because purchases are delivered in another order than they were paid. A
            // transaction given twice would make the lists differ.
            Assert.Equal(store.Paid.Keys.Order(), Given.Order());
            Assert.Empty(store.Unconfirmed);
        }
    }

    Host Start()
    {
        // The clock starts between 100 hours before and 99 hours after the usual time, so it may
        // run backwards from one run to the next.
        var host = new Host(
            () =>
            {
                Disk.Current = disk = new(files);
                HopreelGame.Register();
                // An empty scene for Adopt to switch to.
                App.Scenes.Register("Elsewhere", () => new SceneObject());
                ResourceManager.GetSettings<AnalyticsSettings>().disable = true;
                ResourceManager.GetGeneralSettings().DontEncryptLocalSaves = true;
                ResourceManager.GetSettings<StoreProductsData>().ProductsData =
                [
                    .. coins.Select(amount =>
                        FieldJson.Read<IAPProduct>(
                            $$"""{ "productKey": "{{amount}}", "gpProductId": "store.{{amount}}", "price": 1, "rewards": [{ "id": "Coins", "amount": {{amount}} }] }"""
                        )
                    ),
                ];
                // The store outlives the host. Without this, a purchase would also be raised to
                // the listeners of earlier runs.
                store.Forget();
                IapController.Store = store;
                GameController.EnsureCreated();
            },
            folder,
            settings => settings with { StartTime = settings.StartTime.AddHours(random.Next(-100, 100)) }
        );
        host.Step();
        Shop.TryInitializePaymentSystem();
        return host;
    }

    void PlayUntilPowerLoss()
    {
        using var host = Start();
        CheckBalance();
        // Taken before anything is bought in this run, so a save adopted later lacks the
        // transactions given since. They must neither be lost nor paid out twice.
        string copy = FieldJson.Write(StorageController.Instance.data);
        // From 0 to 299 operations. With 0 the power is off at once and the loop is skipped.
        disk.StepsLeft = random.Next(300);
        for (int i = 0; i < 40 && disk.StepsLeft > 0; i++)
        {
            DoSomething(host, copy);
            host.Step(random.Next(40) / 100f);
        }
        story.Tell("power loss");
        // Comes before the host is disposed, so nothing that the game writes while closing reaches
        // the files.
        disk.FailPower(random);
    }

    void DoSomething(Host host, string copy)
    {
        // Numbers 0 to 4 disturb the game and the other 15 of 20 buy something.
        switch (random.Next(20))
        {
            case 0:
                story.Tell("minimise");
                host.Minimise().Restore();
                break;
            case 1:
                story.Tell("sleep");
                host.Skip(TimeSpan.FromHours(random.Next(100)));
                break;
            case 2:
                story.Tell("disk full");
                disk.IsFull = !disk.IsFull;
                break;
            case 3:
                story.Tell("ask the store");
                Shop.TryInitializePaymentSystem();
                break;
            case 4:
                story.Tell("another save");
                Adopt(FieldJson.Read<SaveUserData>(copy));
                break;
            default:
                // The player does not wait for the previous purchase to end.
                UIMainController.Window<UIWaitBackground>().CloseWindow();
                var products = Shop.ProductsStorage.BankProducts;
                var product = products[random.Next(products.Count)];
                story.Tell(product.Key);
                Shop.BuyProductID(product);
                break;
        }
    }

    // Loads another save, as the game does with one from the game server.
    static void Adopt(SaveUserData save)
    {
        LocalStorage.Instance.SaveUserProgress(save);
        StorageController.Instance.ReadAll();
        GameHost.Game.SoftReset();
        App.After(.1f, () => App.Scenes.Load("Elsewhere"));
    }

    void CheckBalance()
    {
        // A paid purchase that the store still holds unconfirmed may be reported again and is not
        // lost. If 0, 1 and 2 are paid, 0 is given and 2 is unconfirmed, then 1 is lost.
        string lost = string.Join(", ", store.Paid.Keys.Except(Given).Except(store.Unconfirmed.Select(purchase => purchase.transaction)));
        int coins = coinsAtFirst + Given.Sum(transaction => store.Paid[transaction]);
        // Duplicates need their own check: a transaction given twice raises the expected sum as
        // well as the balance, so the coins would still agree.
        Assert.True(
            lost == "" && coins == GameHost.Game.GetCoins() && Given.Distinct().Count() == Given.Count,
            $"{GameHost.Game.GetCoins()} coins instead of {coins}, lost purchases: {lost}\n{story}"
        );
    }

    /// <summary>Keeps files in memory. After a set number of operations the power fails, and files that were not flushed may be truncated.</summary>
    sealed class FailingDisk(Dictionary<string, (byte[] Content, bool IsSafe)> files) : Disk
    {
        /// <summary>
        /// Counts writes, moves and deletions, but not reads. The initial value leaves the power on
        /// in practice until a test lowers it.
        /// </summary>
        public int StepsLeft = int.MaxValue;
        public bool IsFull;

        public void FailPower(Random random)
        {
            lock (files)
            {
                StepsLeft = 0;
                // Half of the unflushed files lose their end: 10 bytes shrink to between 0 and 9.
                // The others stay unsafe and may be cut at a later power loss. Just values of
                // existing keys are replaced, so the enumeration can go on.
                foreach (var (path, file) in files)
                    if (!file.IsSafe && random.Next(2) == 0)
                        files[path] = (file.Content[..random.Next(file.Content.Length)], true);
            }
        }

        public override byte[]? Read(string path)
        {
            // A missing path yields the default pair, whose content is null.
            lock (files)
                return files.GetValueOrDefault(path).Content;
        }

        public override void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
        {
            lock (files)
            {
                // A full disk throws before a step is counted and leaves the old content in place.
                // Without power, in contrast, a write is dropped silently.
                if (IsFull)
                    throw new IOException("No space left on device");
                if (StepsLeft-- > 0)
                    files[path] = (content.ToArray(), flush);
            }
        }

        public override void Move(string path, string place)
        {
            lock (files)
            {
                // The flag moves along with the content, so an unflushed file that replaces a good
                // one can still be truncated afterwards.
                if (StepsLeft-- > 0 && files.Remove(path, out var file))
                    files[place] = file;
            }
        }

        public override void Delete(string path)
        {
            lock (files)
                if (StepsLeft-- > 0)
                    files.Remove(path);
        }
    }

    /// <summary>A store that may decline a purchase although it has taken the money, and calls back at random: late, twice or never.</summary>
    sealed class BadStore(Random random, Func<bool> hasPower, Action<string> tell) : IStore
    {
        public bool IsGood;

        /// <summary>The coins of each paid purchase, by its transaction.</summary>
        public readonly Dictionary<string, int> Paid = [];
        public readonly List<StorePurchase> Unconfirmed = [];

        public event Action<StorePurchase>? Purchased;

        /// <summary>Drops the listeners of a run that has ended.</summary>
        public void Forget() => Purchased = null;

        /// <summary>
        /// Both levels go through Answer. A bad store may thus report a purchase up to four times
        /// for one call, or not at all.
        /// </summary>
        public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer) =>
            Answer(() =>
            {
                answer(products);
                foreach (var purchase in Unconfirmed.OrderBy(_ => random.Next()).ToArray())
                    Answer(() => Purchased.Raise(purchase));
            });

        public void Buy(string productId, string note, Action<StoreFailure> fail)
        {
            if (!hasPower())
                return;
            // This does not return, so a purchase may be declined and yet be paid below.
            if (random.Next(3) == 0)
                Answer(() => fail(StoreFailure.Declined));
            if (random.Next(4) == 0)
                return;
            tell($"paid: {Paid.Count}");
            var purchase = new StorePurchase
            {
                transaction = $"{Paid.Count}",
                productId = productId,
                note = random.Next(5) == 0 ? "" : note,
            };
            // Reads the note as it was passed in, because the one in the purchase may have been
            // blanked.
            Paid[purchase.transaction] = FieldJson.Read<IAPProduct>(note).CoinsReward;
            Unconfirmed.Add(purchase);
            Answer(() => Purchased.Raise(purchase));
        }

        public void Confirm(string transaction)
        {
            tell($"given: {transaction}");
            // A bad store ignores one confirmation in four. It then reports the purchase again at
            // a later Connect, although the game has delivered it.
            if (hasPower() && (IsGood || random.Next(4) > 0))
                Unconfirmed.RemoveAll(purchase => purchase.transaction == transaction);
        }

        // Calls back once if the store is good, and otherwise never, once or twice.
        void Answer(Action answer)
        {
            // Each call gets its own delay of up to .59, so answers may overtake one another.
            for (int times = IsGood ? 1 : random.Next(3); times > 0; times--)
                App.After(random.Next(60) / 100f, answer);
        }
    }
}
