/*
 * Tests the shop by tapping through it as a player would and comparing coins, carrots and windows
 * with worked-out numbers. Open starts the game in the test's folder, replaces goods and deals by
 * a few with round prices, sets the coins and goes to a tab. Its settings are changed after the
 * start, and the tests that need the real goods start the game without it. Several tests start
 * twice in one folder to see what was saved, and others move the clock to reach another day or
 * month.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Shop.Bank;

namespace Hopreel.Tests.Game.Shop;

public sealed class ShopTests : FolderTest
{
    static GameController Game => GameController.Instance;

    static ShopSettings Settings => ResourceManager.GetSettings<ShopSettings>();

    /// <summary>
    /// Also sets the coins if the folder already holds a save, so a second call starts from a known
    /// balance.
    /// </summary>
    GameHost Open(int coins, string tab = "Shop.Goods")
    {
        var game = GameHost.StartOnMap(folder);
        Settings.items =
        [
            new()
            {
                name = "Bunch",
                price = 600,
                pack = { box = "", gifts = [new(Goods.Carrots, 10)] },
            },
        ];
        // Both deals cost 700 after the discount of 30 percent. One is shown a day, and as the
        // tests do not fix which, they ask Deal for its name.
        Settings.discountItems =
        [
            new()
            {
                name = "Monday",
                price = 1000,
                discount = 30,
                pack = { gifts = [new(Goods.Carrots, 20)] },
            },
            new()
            {
                name = "Tuesday",
                price = 1000,
                discount = 30,
                pack = { gifts = [new(Goods.Carrots, 20)] },
            },
        ];
        Settings.discountsADay = 1;
        // Removes the expensive ornaments that are always sold, so that the others fit on the screen without scrolling.
        Settings.ornaments.RemoveAll(item => item.price > 30000 && item.months.Length == 0);
        Game.SetCurrency(coins, SoftCurrencyType.Coins);
        game.Choose("HUD.Icon.Shop").Step(1);
        game.Tap(tab).Step(1);
        return game;
    }

    /// <summary>
    /// Answers Tuesday even if neither deal is there, so a caller that must be sure has to look for
    /// the name as well.
    /// </summary>
    static string Deal(GameHost game) => game.Find("Monday") != null ? "Monday" : "Tuesday";

    [Fact]
    public void No_daily_deal_costs_more_than_its_contents_are_worth()
    {
        using var game = GameHost.StartOnMap(folder);
        // Compares the price before the discount, so a deal must be worth its money even without
        // one. The names and values of offending deals appear in the failure message.
        Assert.Empty(Settings.discountItems.Where(item => item.price > Worth(item.pack)).Select(item => $"{item.name} is worth {Worth(item.pack)}"));

        // Coins count as themselves, and a key as its share of what a chest of keys is worth.
        // Other goods count at the highest price per piece in the shop: 600 for 10 makes 60 each.
        // Dividing as float keeps fractions. Goods that no item offers first make Max throw, so
        // the test fails for them too.
        static float Worth(GiftPack pack) =>
            pack.gifts.Sum(gift =>
                gift.Goods == Goods.Coins ? gift.Count
                : gift.Goods == Goods.Of(SoftCurrencyType.Keys) ? gift.Count * Worth(GiftPack.Of("KeyChest")) / UINotEnoughKeysWindow.KeysPerChest
                : gift.Count * Settings.items.Where(item => item.pack.gifts[0].Goods == gift.Goods).Max(item => (float)item.price / item.pack.gifts[0].Count)
            );
    }

    /// <summary>
    /// The player starts with 50 carrots; a bunch adds 10 for 600 and a deal 20 for 700. The 2000
    /// coins would pay for two of either, so the balance shows that the second tap bought nothing.
    /// </summary>
    [Theory]
    [InlineData("Shop.Goods", 2000, 1400, 60)] // a double tap buys once
    [InlineData("Shop.Goods", 700, 100, 60)]
    [InlineData("Shop.Goods", 599, 599, 50)]
    [InlineData("Shop.Deals", 2000, 1300, 70)] // only one is sold a day
    public void A_double_tap_followed_by_a_kill_delivers_exactly_what_was_paid_for(string tab, int coins, int coinsLeft, int carrots)
    {
        using (var game = Open(coins, tab))
        {
            // Removes the gift boxes, because an open box would cover the button before the second tap.
            foreach (var deal in Settings.discountItems)
                deal.pack.box = "";
            var at = Host.Middle(game.Find(tab == "Shop.Goods" ? "Bunch" : Deal(game))!);
            game.Down(at).Up(at).Down(at).Up(at).Step();
        }
        // The first start may still deliver what was paid before the kill. The second shows that
        // it is not delivered again.
        for (int start = 0; start < 2; start++)
            using (GameHost.StartOnMap(folder))
                Assert.Equal((coinsLeft, carrots), (Game.GetCoins(), Game.getCarrots()));
    }

    [Fact]
    public void Bought_carrots_are_delivered_and_missing_coins_lead_to_where_coins_are_sold()
    {
        using var game = Open(700);
        var buy = game.Find<KitSmallButton>("Bunch");
        Assert.True(buy.IsPayable);
        game.Tap("Bunch").Step(4);
        Assert.Equal((100, 60), (Game.GetCoins(), Game.getCarrots()));
        // The button must notice that the 100 coins left are fewer than 600, although the shop has
        // stayed open.
        Assert.False(buy.IsPayable);
        game.Choose("Bunch").Step(2);
        Assert.Equal(100, Game.GetCoins());
        // After the purchase of coins, the player is back where they wanted to spend them.
        game.Tap("coins_sack").Step(1).Tap("Store.Buy").Step(2).Press(Key.Escape).Step(2);
        // Works without choosing a tab again, which shows that the player is back at the goods. 50
        // carrots and two bunches make 70.
        game.Tap("Bunch").Step(3);
        Assert.Equal(70, Game.getCarrots());
    }

    [Fact]
    public void A_bought_ornament_stays_on_the_map_and_is_not_sold_again()
    {
        using (var game = Open(40000, "Shop.Fair"))
        {
            Assert.Null(game.Find("Tap ornaments/snail"));
            game.Tap("Ornament.Snail").Step(2);
            // The shop closes after the purchase, which leaves the map with the new ornament in
            // view.
            Assert.False(game.IsOpen("BankShopPopup"));
            Assert.NotNull(game.Find("Tap ornaments/snail"));
        }
        using var later = Open(40000, "Shop.Fair");
        Assert.NotNull(later.Find("Tap ornaments/snail"));
        later.Tap("Ornament.Snail").Step(1);
        // Opening set the coins to 40000 again, so another sale would show in the balance.
        Assert.Equal(40000, Game.GetCoins());
    }

    [Fact]
    public void A_seasonal_ornament_is_sold_only_in_its_months_and_stays_once_bought()
    {
        using var game = Open(600_000, "Shop.Fair");
        var deals = DailyDealsController.Instance;
        // Fails unless exactly one seasonal ornament is on sale, and returns it.
        var season = Assert.Single(deals.VisibleOrnaments, item => item.months.Length > 0);
        Assert.InRange(season.SecondsLeft!.Value, 1, 31 * DateTimeUtils.SECONDS_IN_DAY);
        game.Choose(season.name).Step(2);
        Assert.Equal(350_000, Game.GetCoins());
        // No month is longer than 31 days, so the month of purchase is over for certain.
        game.Skip(TimeSpan.FromDays(31)).Step(1);
        Assert.Contains(season, deals.VisibleOrnaments);
        Assert.NotNull(game.Find($"Tap {season.ornament!.name}"));
        // One is the ornament that was bought and the other belongs to the new month.
        Assert.Equal(2, deals.VisibleOrnaments.Count(item => item.months.Length > 0));
        // Forgets the purchase, so that TryBuy must refuse because of the season and not because
        // the ornament is owned.
        StorageController.Part<DailyDealsData>().ornaments.Clear();
        Assert.False(deals.TryBuy(season));
    }

    [Fact]
    public void Confirming_a_seasonal_purchase_after_its_month_costs_nothing_and_shows_the_reason()
    {
        using var game = Open(400_000, "Shop.Fair");
        // The question stays open while the month ends, so the season must be checked again when
        // the player says yes.
        game.Choose("Ornament.Balloon").Skip(TimeSpan.FromDays(31)).Step();
        game.Choose("Button.Yes");
        Assert.Equal((400_000, true, false), (Game.GetCoins(), game.IsOpen("InformationTextPopup"), game.IsOpen("ReceiveCurrencyPopup")));
    }

    /// <summary>
    /// Asked from a price of 50,000 if it takes more than half of the coins. 50,000 of 99,999 is
    /// more than half, 50,000 of 100,000 is not, and 49,999 is too cheap to ask although it leaves
    /// just one coin.
    /// </summary>
    [Theory]
    [InlineData(49_999, 50_000, false)]
    [InlineData(50_000, 99_999, true)]
    [InlineData(50_000, 100_000, false)]
    [InlineData(50_000, 50_000, true)]
    public void A_large_purchase_that_takes_most_of_the_players_coins_must_be_confirmed(int price, int coins, bool isAsked)
    {
        using var game = Open(coins);
        Settings.items[0].price = price;
        game.Choose("Bunch");
        // Without a question the price is taken at once. With one, nothing is paid until the
        // answer.
        Assert.Equal((isAsked, isAsked ? coins : coins - price), (game.IsOpen("AlertWindowPopup"), Game.GetCoins()));
        if (!isAsked)
            return;
        game.Choose("Button.No");
        Assert.Equal(coins, Game.GetCoins());
        // The second tap of a double-click does not answer the question.
        game.Tap("Bunch").Step(.2f).Tap("Button.Yes");
        Assert.Equal(coins, Game.GetCoins());
        // After a further second the same button is accepted, and the 10 carrots join the 50 of
        // the start.
        game.Step(1).Tap("Button.Yes").Step(5);
        Assert.Equal((coins - price, 60), (Game.GetCoins(), Game.getCarrots()));
    }

    [Theory]
    [InlineData("Fair.Sea")]
    [InlineData("Fair.Snow")]
    [InlineData("Fair.Jungle")]
    [InlineData("Fair.Moon")]
    [InlineData("Fair.City")]
    public void Every_fair_has_a_place_for_each_ornament(string fair)
    {
        using var game = GameHost.StartOnMap();
        var ground = App.Root.Add(new Fairground(Array.Find(AreaSettings.Current.Fairs, area => area.Name == fair)!.Layers));
        // PutOn gives null if the fair has no place for the ornament. The settings are not
        // shortened here, so the expensive ornaments are tested too.
        Assert.All(Settings.ornaments, item => Assert.NotNull(item.ornament!.PutOn(ground)));
    }

    [Fact]
    public void The_open_shop_shows_new_deals_at_midnight()
    {
        using var game = Open(5000, "Shop.Deals");
        string today = Deal(game);
        game.Choose(today).Press(Key.Escape).Step(3);
        Assert.False(game.Find(today)!.Interactable);
        // Skips exactly the time that the controller says is left, and so tests that countdown as
        // well.
        game.Skip(TimeSpan.FromSeconds(DailyDealsController.Instance.SecondsLeft)).Step(1);
        Assert.NotEqual(today, Deal(game));
        // Needed besides the line above, since Deal would also give another name if Monday had
        // gone and nothing had replaced it.
        Assert.Null(game.Find(today));
        game.Tap(Deal(game)).Step();
        Assert.Equal(5000 - 2 * 700, Game.GetCoins());
    }

    // The game starts on a Wednesday.
    [Theory]
    [InlineData(1, 0, "Usual")]
    [InlineData(9, 0, "Usual")]
    [InlineData(10, 0, "Skilled")]
    [InlineData(10, 4, "Sunday")]
    public void The_free_box_depends_on_level_and_weekday_and_can_be_taken_once(int level, int days, string box)
    {
        using var game = GameHost.StartOnMap();
        // The boxes overlap on purpose: on a Sunday at level 10 all three would fit, and the first
        // in the list must win. Four days after the Wednesday of the start is a Sunday.
        Settings.freeItems = [new() { name = "Sunday", days = [DayOfWeek.Sunday] }, new() { name = "Skilled", minLevel = 10 }, new() { name = "Usual" }];
        StorageController.Progress.HighestLevel = level;
        game.Skip(TimeSpan.FromDays(days)).Step();
        var deals = DailyDealsController.Instance;
        var gift = deals.Deals.First();
        // The values are evaluated from left to right, so the two readings of HasFreeBox are from
        // before and after the box is taken.
        Assert.Equal((box, true, true, false), (gift.name, deals.HasFreeBox, deals.TryBuy(gift), deals.HasFreeBox));
        // At level 10 another box would be due, but the one for today is already taken.
        StorageController.Progress.HighestLevel = 10;
        Assert.False(deals.HasFreeBox);
    }

    [Fact]
    public void A_box_with_random_contents_says_how_many_of_the_gifts_the_player_gets()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UIBankShopPopup>();
        game.Step(1).Tap("Shop.Deals").Step(1);
        game.Window("BankShopPopup")!.GetInChildren<PackIcon>()!.Click();
        game.Step();
        Assert.Contains(App.Root.GetInChildren<BubbleTip>()!.GetAllInChildren<Label>(), static label => label.Text == "You get 1 of these.");
    }

    [Fact]
    public void A_tap_on_any_goods_in_the_shop_explains_what_they_are_good_for()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UIBankShopPopup>();
        game.Step(1).Tap("Shop.Goods").Step(2);
        var pictures = game.Window("BankShopPopup")!.GetAllInChildren<PackIcon>();
        // Zip stops at the end of the shorter list, so without this check goods that have no
        // picture would go untested.
        Assert.Equal(Settings.items.Count, pictures.Count);
        foreach (var (item, picture) in Settings.items.Zip(pictures))
        {
            picture.Click();
            game.Step(.5f);
            string use = Language.Get($"Goods.{item.pack.gifts[0].Goods.Name}");
            Assert.Contains(App.Root.GetAllInChildren<BubbleTip>().SelectMany(static tip => tip.GetAllInChildren<Label>()), label => label.Text == use);
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Every_day_has_a_deal_that_a_new_player_can_afford()
    {
        using var game = GameHost.StartOnMap();
        // Fourteen days meet each weekday twice. Nothing is bought, so the price is compared with
        // the coins of a new player, and free boxes are left out.
        for (int day = 0; day < 14; day++)
        {
            game.Skip(TimeSpan.FromDays(1)).Step();
            Assert.Contains(DailyDealsController.Instance.Deals, item => item.Price > 0 && item.Price < Game.GetCoins());
        }
    }

    [Theory]
    [InlineData("Coins", "Shop.Coins")]
    [InlineData("Carrot", "Shop.Deals")]
    [InlineData("Hearts", "Shop.Goods")]
    public void The_plus_beside_each_counter_opens_the_shop_where_it_has_these_goods(string counter, string tab)
    {
        using var game = GameHost.StartOnMap();
        // With all hearts full there would be none to buy.
        GameHost.Game.RemoveOneHeart();
        game.Choose(counter);
        Assert.True(game.Find<KitTab>(tab).IsOn);
    }
}
