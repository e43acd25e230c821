/*
 * Lets a player do random things for 120 rounds while the game's own server may still be waiting
 * to start. DoSomething picks an action, StartAgain imitates a crash by going on from a copy of
 * the files, and ComeToRest demands that the player can get back to the map. Wealth is the measure
 * for losses: it adds paid but undelivered goods to the balances and is compared before and after
 * a crash. The fields host, data, server and hours describe the current run and are replaced or
 * moved on by each restart.
 */
using Hopreel.Game.Ads;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game;

/// <summary>
/// Many things happen at once: the player buys something while a bundle arrives and the language changes, chooses another save during an act, and both
/// the game server and the game crash.
/// </summary>
public sealed class SimultaneousEventsTests : OnlineGameTest
{
    static readonly SoftCurrencyType[] currencies = [SoftCurrencyType.Coins, SoftCurrencyType.Carrot, SoftCurrencyType.Stars];

    readonly Story story = new();
    Random random = null!;
    GameHost host = null!;
    /// <summary>
    /// Holds back the start of the game's own server until it is set. Each run gets a new one.
    /// </summary>
    ManualResetEventSlim server = new();
    string data = null!;
    /// <summary>
    /// Advances the clock of the next start and also names the folder of its copy. It just grows,
    /// so no name comes twice.
    /// </summary>
    int hours;

    public override void Dispose()
    {
        // Opened first, so that a thread still waiting to start the server can end.
        server.Set();
        host.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Random_simultaneous_events_lose_no_balance_and_never_block_the_player(int seed)
    {
        random = new(seed);
        data = Path.Combine(folder, "player");
        host = Start();
        GameHost.Game.AddRewardCoins(5000);
        for (int i = 1; i <= 120; i++)
        {
            DoSomething();
            host.Step(random.Next(3) == 0 ? random.Next(300) / 100f : random.Next(50) / 100f);
            // Restarts at each eighth round, and also when an action has made the game quit. In
            // rounds 40, 80 and 120 the game must come to rest right after a restart.
            if (host.App.HasQuit || i % 8 == 0)
                StartAgain();
            if (i % 20 == 0)
                ComeToRest();
        }
    }

    GameHost Start()
    {
        // The function below keeps this gate and not the field, so a thread left over from an
        // earlier run does not wait for the gate of a later one.
        var gate = server = new();
        var started = GameHost.StartOnMap(
            data,
            settings => settings with { Seed = random.Next(), StartTime = new DateTimeOffset(2030, 12, 24, 12, 0, 0, default).AddHours(hours) },
            () =>
                GameServer.StartOwnServer = () =>
                {
                    gate.Wait();
                    return address;
                },
            greets: true
        );
        (Device.Current, Device.Notifications) = (new FakeDevice(), new FakeNotifications());
        return started;
    }

    void DoSomething()
    {
        var buttons = App.Root.GetAllInChildren<Button>().FindAll(button => button.IsInteractableInTree);
        // Numbers 21 to 39 tap any button. So do the numbers whose condition fails, such as an
        // offer when there is none. If there is no button either, the round does nothing.
        switch (random.Next(40))
        {
            case 0:
                story.Tell("minimise");
                host.Minimise().Restore();
                break;
            case 1:
                story.Tell("next day");
                hours += 24;
                host.Skip(TimeSpan.FromDays(1));
                break;
            case 2 or 3:
                story.Tell("back key");
                host.Press(Key.Escape);
                break;
            case 4 or 5:
                var language = Language.GetLanguages()[random.Next(Language.GetLanguages().Length)];
                story.Tell($"language {language}");
                Language.SwitchLanguage(language);
                break;
            case 6:
                story.Tell("server crashes");
                Restart();
                // The server may have another address after the restart, and the game has to be
                // told.
                ResourceManager.GetGeneralSettings().ownServerAddress = address;
                break;
            case 7 or 8 when GameServer.Instance.IsOnline:
                story.Tell("save from another computer");
                UploadFromOtherComputer(random.Next(20000));
                break;
            case 9 or 10 or 11 or 12:
                var products = IapController.Instance.ProductsStorage.Products.ToList();
                var product = products[random.Next(products.Count)];
                story.Tell($"buy {product.Key}");
                IapController.Instance.BuyProductID(product);
                break;
            case 13 or 14:
                story.Tell("act");
                // The reward is added in the callback, so it may come after other things have
                // happened.
                AdvertisementManager.Instance.Show(PlayType.OnMapSceneDailyAds, () => GameHost.Game.AddPendingReward(Goods.Coins, 10));
                break;
            case 15 or 16 when SpecialOffersController.Instance.OnMap is { Count: > 0 } offers:
                story.Tell("offer");
                SpecialOffersController.Instance.ShowSpecialOffer(offers[random.Next(offers.Count)]);
                break;
            // These buttons lead on to a purchase or a choice. A case of their own makes them
            // likelier than a pick among all buttons would.
            case 17 or 18 or 19 or 20 when buttons.Find(button => button.Name is "Store.Buy" or "SavesResolver.There.Choose" or "Button.Yes") is { } important:
                story.Tell(important.Name);
                host.TapAt(Host.Middle(important));
                break;
            case var _ when buttons.Count > 0:
                var any = buttons[random.Next(buttons.Count)];
                story.Tell(any.Name);
                host.TapAt(Host.Middle(any));
                break;
        }
    }

    void StartAgain()
    {
        // Changes are written before the next frame, so those of the last frame may be lost.
        string? owned = IsSaving() ? Wealth() : null,
            latest = owned;
        // Balances are noted before and after this last frame. If they are 5000 and then 5010
        // coins, the next run may show either, but nothing else. If the game was not saving before
        // the frame, no claim is made.
        host.Step();
        if (IsSaving())
            latest = Wealth();
        string copy = Path.Combine(folder, $"{++hours}");
        // Copied while the game still runs, so the copy holds what a crash would leave. What the
        // old host writes when it is disposed goes to the old folder.
        foreach (var file in Directory.GetFiles(data, "*", SearchOption.AllDirectories))
        {
            string place = Path.Combine(copy, Path.GetRelativePath(data, file));
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            try
            {
                File.Copy(file, place);
            }
            // The file was renamed after the files were listed, to replace an older version.
            catch (FileNotFoundException) { }
        }
        CheckErrors();
        // Without this, disposing could wait for a server start that is itself waiting for the
        // gate.
        server.Set();
        host.Dispose();
        data = copy;
        host = Start();
        story.Tell("crash");
        // The new gate is still closed here, so the balances come from the files and not from the
        // game's own server.
        Assert.True(owned == null || owned == Wealth() || latest == Wealth(), $"{Wealth()} for {owned}\n{story}");
        server.Set();
    }

    /// <summary>Whether the current balances are being saved.</summary>
    bool IsSaving() => !host.App.HasQuit && !StorageController.Instance.WaitForReapply;

    // Waits and goes back repeatedly. The player must then be on the map and able to play.
    void ComeToRest()
    {
        // Up to 60 rounds of waiting and one way out each. The second check after the wait avoids
        // pressing a key when the player is already there.
        for (int i = 0; i < 60 && !IsAtRest(); i++)
        {
            host.Step(2);
            if (IsAtRest())
                break;
            var way = App
                .Root.GetAllInChildren<Button>()
                .FindLast(button => button.IsInteractableInTree && button.Name is "SavesResolver.Here.Choose" or "Button.Yes" or "Accept");
            // A button that settles a question is tapped in even rounds. The other rounds
            // alternate between a tap at a fixed point and the back key, for windows that such a
            // button does not close.
            if (way != null && i % 2 == 0)
                host.TapAt(Host.Middle(way));
            else if (i % 3 == 0)
                host.TapAt(new(0, -900));
            else
                host.Press(Key.Escape);
            // The back key may also quit the game. A restart then takes the place of coming to
            // rest.
            if (!host.App.HasQuit)
                continue;
            StartAgain();
            return;
        }
        Assert.True(IsAtRest(), $"stuck in {UIMainController.Instance.GetAllActiveWindowNameId()} {StorageController.Instance.WaitForReapply}\n{story}");
        CheckErrors();
    }

    /// <summary>
    /// The names of all open windows are compared as one text, so any window besides the map's own
    /// makes this false.
    /// </summary>
    static bool IsAtRest() =>
        UIMainController.Instance.GetAllActiveWindowNameId() == "GameUI"
        && !StorageController.Instance.WaitForReapply
        && !AdvertisementManager.Instance.IsShowing;

    void CheckErrors() => Assert.True(host.Errors.Count == 0, $"{string.Join("\n", host.Errors)}\n{story}");

    // The player's balances, including goods that are paid for but not delivered yet.
    string Wealth()
    {
        string file = Path.Combine(data, "store.json");
        // Purchases already given are part of the balances, and counting them again would hide a
        // loss. Without a file nothing has been paid.
        var given = StorageController.Part<IAPData>().transactions;
        var paid = File.Exists(file)
            ? FieldJson.Read<StoreContent>(File.ReadAllText(file)).kept.FindAll(purchase => !given.Contains(purchase.transaction))
            : [];
        // The note holds the product with its rewards. A lookup gives an empty group for goods
        // that were not bought, so their sum is 0. With 5000 coins and an undelivered purchase of
        // 500, the text says 5500.
        var bought = paid.SelectMany(purchase => FieldJson.Read<IAPProduct>(purchase.note).RewardsList).ToLookup(gift => gift.Goods, gift => gift.Count);
        return string.Join(", ", currencies.Select(type => $"{GameHost.Owned(type) + bought[Goods.Of(type)].Sum()} {type}"));
    }

    /// <summary>The purchases in the store's file.</summary>
    sealed class StoreContent
    {
        public List<StorePurchase> kept = [];
    }
}
