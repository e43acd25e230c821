/*
 * Checks how gifts are read from JSON, drawn from packs, shown in the gift box window and finally
 * added to what the player owns. The window tests follow one path: UIOpenGiftBoxPopup.Give hands
 * over a pack, a tap at (0, -300) opens the box, and further taps there take the gifts and close
 * the window. The steps between the taps give the animations time, so their lengths matter.
 * GameHost.Game and StorageController are static and need a started game, as does reading gifts,
 * which looks up their goods.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Gifts;

public sealed class GiftTests : FolderTest
{
    /// <summary>
    /// Ways in which the player can leave a box. Public because it is a parameter type of a public
    /// test method.
    /// </summary>
    public enum Ending
    {
        Claim,
        Escape,
        Minimise,
        Quit,
        /// <summary>
        /// Unlike Quit, the old game is not disposed before the next one starts from a copy of its
        /// files.
        /// </summary>
        Kill,
        AnotherBox,
    }

    /// <summary>
    /// Combines each of the six endings with six moments in seconds, which makes 36 cases. The one
    /// float literal makes the whole array float, as the test's parameter requires.
    /// </summary>
    public static IEnumerable<object[]> Interruptions =>
        from ending in Enum.GetValues<Ending>()
        from after in new[] { 0, .5f, 1, 2, 3, 4 }
        select new object[] { ending, after };

    /// <summary>
    /// Amounts may be numbers or strings, and the case of the id does not matter. Timed goods are
    /// given in minutes and counted in seconds: 90 minutes become 5400, shown as "1h 30m".
    /// </summary>
    [Theory]
    [InlineData("""{ "id": "coins", "amount": "250" }""", "coins", 250, "×250")]
    [InlineData("""{ "id": "Timed_Lives", "amount": 90 }""", "heart-infinite", 5400, "1h 30m")]
    [InlineData("""{ "id": "Timed_Rainbow", "amount": 30 }""", "timed_rainbow", 1800, "30m")]
    [InlineData("""{ "id": "Bomb_FishFly", "amount": 7 }""", "bomb_fishfly", 7, "×7")]
    [InlineData("""{ "id": "ThreeMoves", "amount": 2 }""", "bonusmoves3", 2, "×2")]
    public void Gifts_are_read_in_the_formats_of_the_settings_and_of_game_servers(string json, string goods, int count, string words)
    {
        using var game = GameHost.StartOnMap();
        var gift = FieldJson.Read<Gift>(json);
        Assert.Equal((goods, count, words), (gift.Goods.Name, gift.Count, gift.Goods.FormatAmount(gift.Count)));
    }

    [Fact]
    public void Store_gifts_give_the_time_of_infinite_lives_in_seconds_and_of_boosters_in_minutes()
    {
        using var game = GameHost.StartOnMap();
        // Here the 5400 of the lives is already in seconds and stays as it is, while the 30
        // minutes of the booster become 1800 seconds.
        var gifts = FieldJson.Read<List<StoreGift>>("""[{ "id": "Timed_Lives", "amount": "5400" }, { "id": "Timed_Rainbow", "amount": 30 }]""");
        Assert.Equal([5400, 1800], gifts.Select(gift => gift.Count));
    }

    [Fact]
    public void Every_shipped_gift_pack_contains_gifts_and_has_an_existing_box()
    {
        using var game = GameHost.StartOnMap();
        // Fails for a misspelt gift. The game itself only leaves such a gift out.
        string packs = File.ReadAllText(Path.Combine(game.App.Settings.ContentFolder, "settings/GiftPacks.json"));
        foreach (var (name, pack) in FieldJson.Read<Dictionary<string, GiftPack>>(packs))
        {
            Assert.True(pack.Draw().Count > 0, name);
            // An empty name stands for a pack that is shown without a box, so there is nothing to
            // create.
            if (pack.box != "")
                GiftPack.CreateBox(pack.box);
        }
        // Joining the errors puts their text into the failure message, which a mere count would
        // not do.
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Fact]
    public void Gift_packs_of_several_bundles_are_added_to_the_shipped_ones()
    {
        using var game = GameHost.StartOnMap();
        // Both bundles hold a file with the same path, so this also shows that the second does not
        // hide the first.
        foreach (string name in (string[])["Spring", "Easter"])
            AssetBundlesLoader.Instance.AddLoadedBundle(
                name,
                Bundles.Of(("settings/GiftPacks.json", $$"""{ "{{name}}": { "gifts": [{ "id": "Coins" }] } }"""))
            );
        Assert.All(["Spring", "Easter", "KeyChest"], name => Assert.NotNull(GiftPack.Find(name)));
        // If this build knows none of the goods in a downloaded pack, the shipped one stays.
        AssetBundlesLoader.Instance.AddLoadedBundle(
            "Summer",
            Bundles.Of(("settings/GiftPacks.json", """{ "KeyChest": { "gifts": [{ "id": "Unicorn" }] } }"""))
        );
        Assert.NotEmpty(GiftPack.Of("KeyChest").gifts);
    }

    [Theory]
    [InlineData("""[{ "id": "Coins" }, { "id": "Unicorn" }]""")]
    [InlineData("""[{ "id": "Coins", "amount": -5 }]""")]
    public void A_gift_list_with_an_unknown_gift_or_a_negative_amount_is_rejected_as_a_whole(string json)
    {
        // Needed although the variable is not used again: without the game's goods, even valid ids
        // might be unknown.
        using var game = GameHost.StartOnMap();
        Assert.Throws<System.Text.Json.JsonException>(() => FieldJson.Read<List<Gift>>(json));
    }

    [Fact]
    public void A_pack_never_draws_the_same_gift_twice()
    {
        using var game = GameHost.StartOnMap();
        var pack = FieldJson.Read<GiftPack>(
            """{ "draws": 2, "gifts": [{ "id": "Coins", "weight": 9 }, { "id": "Carrot" }, { "id": "Lives", "weight": 0 }] }"""
        );
        // Only two gifts have a weight above zero, so two draws must yield both, and never the
        // lives. Drawing is random, hence the 20 rounds, and the names are sorted because either
        // may come first.
        for (int i = 0; i < 20; i++)
            Assert.Equal(["carrot", "coins"], pack.Draw().Select(gift => gift.Goods.Name).Order());
    }

    [Fact]
    public void Twelve_gifts_are_shown_in_two_groups_starting_with_the_smallest()
    {
        using var game = GameHost.StartOnMap();
        // The amounts run from 12 down to 1, the reverse of the expected order, so the window has
        // to sort them itself.
        UIOpenGiftBoxPopup.Give(new() { gifts = [.. Goods.All.TakeLast(12).Select((goods, i) => new Gift(goods, 12 - i))] });
        string[] Shown() => [.. game.Window("OpenGiftBoxPopup")!.GetAllInChildren<GoodsIcon>().Select(icon => icon.GetInChildren<Label>()!.Text)];

        // The first tap opens the box with amounts 1 to 9, the second takes them. After a pause
        // without gifts, 10 to 12 follow by themselves, and the third tap closes the window.
        game.Step(1).TapAt(new(0, -300)).Step(1.5f);
        Assert.Equal(Enumerable.Range(1, 9).Select(i => $"×{i}"), Shown());
        game.TapAt(new(0, -300)).Step(1.5f);
        Assert.Empty(Shown());
        game.Step(1.5f);
        Assert.Equal(["×10", "×11", "×12"], Shown());
        game.TapAt(new(0, -300)).Step(.6f);
        Assert.False(game.IsOpen("OpenGiftBoxPopup"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_act_brings_one_more_gift_even_if_the_box_is_claimed_in_the_same_frame(bool claims)
    {
        using var game = GameHost.StartOnMap();
        // Starting from zero and fixing the additional gift at 8 makes the result exact: 12 + 8 =
        // 20, whether or not the box is claimed first.
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        GiftPack.Of("AdsGifts").gifts = [new(Goods.Carrots, 8)];
        UIOpenGiftBoxPopup.Give(new() { gifts = [new(Goods.Carrots, 12)] });
        game.Step(2).TapAt(new(0, -300)).Step(2);
        // The position is noted beforehand because claiming may remove the button, and the tap
        // must still land where it was.
        var more = Host.Middle(game.Find("GiftBox.More")!);
        // No step lies between this and the next tap, so both reach the game in the same frame.
        if (claims)
            game.Down(new(0, -300)).Up(new(0, -300));
        game.TapAt(more).Step(12);
        for (int i = 0; i < 10; i++)
            game.TapAt(new(0, -300)).Step(.5f);
        Assert.Equal(20, GameHost.Game.getCarrots());
    }

    [Fact]
    public void One_more_gift_is_offered_twice_a_day_an_hour_apart_even_to_a_player_with_many_carrots()
    {
        using var game = GameHost.StartOnMap();
        // The minutes add up. The offer comes at 0, not at 30, and again at 60. At 120 an hour has
        // passed, but both offers of the day are used up. A day later it returns.
        Assert.Equal(
            [true, false, true, false, true],
            new[] { 0, 30, 30, 60, 24 * 60 }.Select(minutes =>
            {
                game.Skip(TimeSpan.FromMinutes(minutes));
                UIOpenGiftBoxPopup.Give(new() { gifts = [new(Goods.Carrots, 12)] });
                game.Step(2).TapAt(new(0, -300)).Step(2);
                bool isOffered = game.Find("GiftBox.More") != null;
                if (isOffered)
                    game.Tap("GiftBox.More").Step(12);
                // Takes the remaining gifts and closes the window, so that the next round starts
                // from the map.
                for (int i = 0; i < 10; i++)
                    game.TapAt(new(0, -300)).Step(.5f);
                return isOffered;
            })
        );
    }

    [Fact]
    public void Three_keys_open_the_chest_and_are_spent()
    {
        using var game = GameHost.StartOnMap();
        UIOpenGiftBoxPopup.Give(new() { box = "", gifts = [new(Goods.Of(SoftCurrencyType.Keys), 2)] });
        game.Step(1).TapAt(new(0, -300)).Step(3);
        // Two keys do not pay for the chest: the button leaves both in place and brings no reward.
        game.Choose("Keys").Choose("Button.OK");
        Assert.Equal((2, 0), (GameHost.Game.GetCurrency(SoftCurrencyType.Keys), StorageController.Progress.PendingRewards.Count));

        Assert.Null(game.Find("HUD.Icon.Chest"));
        // Makes four keys, of which the chest takes three, so one is left below.
        GameHost.Game.AddRewardCurrency(2, SoftCurrencyType.Keys);
        // With three keys the chest's badge turns red, once the player has played.
        StorageController.Progress.Spin = 1;
        game.Step(1);
        Assert.True(game.Find<MapIcon>("HUD.Icon.Chest").Badge.IsRed);
        game.Choose("HUD.Icon.Chest").Choose("Chest");
        Assert.Equal(1, GameHost.Game.GetCurrency(SoftCurrencyType.Keys));
        Assert.Contains(StorageController.Progress.PendingRewards, reward => reward.Goods == Goods.Coins);
    }

    [Fact]
    public void The_window_of_the_chest_counts_a_key_that_arrives_while_it_is_open()
    {
        using var game = GameHost.StartOnMap();
        GameHost.Game.AddRewardCurrency(2, SoftCurrencyType.Keys);
        UIOpenGiftBoxPopup.Give(new() { box = "", gifts = [new(Goods.Of(SoftCurrencyType.Keys), 1)] });
        // So short a step leaves the third key on its way while the window of the chest opens.
        game.Step(1).TapAt(new(0, -300)).Step(.4f);
        game.Choose("Keys").Step(2);
        Assert.Equal("Open it", game.Find<KitButton>("Button.OK").Word.Text);
    }

    [Theory, MemberData(nameof(Interruptions))]
    public void The_gifts_of_a_box_are_given_exactly_once_however_the_player_leaves_it(Ending ending, float after)
    {
        // Not a using declaration, because such a variable could not be assigned again for the
        // restart below.
        var game = GameHost.StartOnMap(folder);
        var pack = new GiftPack { gifts = [new(Goods.Coins, 250), new(Goods.Carrots, 12), new(Goods.InfiniteLives, 7200)] };
        UIOpenGiftBoxPopup.Give(pack);
        int closed = 0;
        // Asks for the window a second time while the first box is still waiting. This box is
        // empty, so it must not change the totals, but its callback has to run exactly once.
        if (ending == Ending.AnotherBox)
            UIMainController.Window<UIOpenGiftBoxPopup>().Open([], SkeletalTitle.TitleType.Congratulaions, "giftbox_0", () => closed++);
        // Changes are saved before the next frame.
        game.Step();
        // Taps every half second: with 2 seconds there are four taps, with 0 none, so the
        // interruption falls into different stages of the box.
        for (float passed = 0; passed < after; passed += .5f)
            game.TapAt(new(0, -300)).Step(.5f);
        if (ending == Ending.Escape)
            game.Press(Key.Escape).Press(Key.Escape);
        if (ending == Ending.Minimise)
            game.Minimise().Restore();
        if (ending == Ending.Quit)
            game.Dispose();
        // The new game starts a minute later, so the infinite lives run on meanwhile: 7200 - 60
        // leaves 7140 seconds, less a few for the steps, which is within the range checked below.
        if (ending is Ending.Quit or Ending.Kill)
            game = GameHost.StartOnMap(CopyAfterKill(folder), settings => settings with { StartTime = settings.StartTime.AddMinutes(1) });
        for (int i = 0; i < 16; i++)
            game.TapAt(new(0, -300)).Step(.5f);

        // The player starts with 1000 coins and 50 carrots. Gifts given twice would make 1500 and
        // 74, lost ones would leave 1000 and 50.
        Assert.Equal((1250, 62), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
        Assert.InRange(GameHost.Game.GetInfinityLivesTimeLeft(), 7100, 7200);
        Assert.False(game.IsOpen("OpenGiftBoxPopup"));
        Assert.Equal(ending == Ending.AnotherBox ? 1 : 0, closed);
        Assert.Equal("", string.Join('\n', game.Errors));
        game.Dispose();
    }
}
