/*
 * Plays the map's HUD through a GameHost, which starts the game, advances its time and taps
 * objects found by name. The tests then read label texts, positions and open windows, covering
 * counters, goal signs, icons, tabs, badges and bubbles. Tests that depend on which icons, tabs or
 * signs exist start with Fair, whose fixed set determines many of the expected names and numbers.
 * Changes to the game usually need a step before they can be seen, and several tests check exactly
 * which changes do not.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Bank;
using SkiaSharp;

namespace Hopreel.Tests.Game.Ui.Hud;

public class HudTests
{
    /// <summary>
    /// Available only after a GameHost has started the map, so it is looked up anew at each use.
    /// </summary>
    static UIGameWindow Hud => UIGameWindow.Instance!;

    static GameHost Start() => GameHost.StartOnMap(features: new Fair());

    /// <summary>
    /// Joins the texts in the order of the tree. An empty label still adds its separator, as in
    /// "01:02|", where the number of lives is hidden.
    /// </summary>
    static string Text(SceneObject below) => string.Join('|', below.GetAllInChildren<Label>().Select(label => label.Text));

    [Fact]
    public void The_hearts_counter_shows_Full_at_the_limit_and_a_countdown_below_it()
    {
        using var game = GameHost.StartOnMap();
        Assert.Equal("Full|5", Text(Hud.Hearts));
        Assert.False(Hud.Hearts.ShowsPlus);
        GameHost.Game.RemoveOneHeart();
        game.Step(2);
        // The countdown for the lost heart begins at 30:00, and 2 s have passed.
        Assert.Equal("29:58|4", Text(Hud.Hearts));
        Assert.True(Hud.Hearts.ShowsPlus);
    }

    [Fact]
    public void Goal_signs_take_turns_and_a_sign_with_news_is_shown_first()
    {
        using var game = Start();
        var (cup, hunt) = (new News { Name = "Cup" }, new News { Name = "Hunt" });
        // Hunt is added after Cup, so being shown first can only come from its news.
        hunt.IsNew = true;
        Hud.Signs.AddSign(cup);
        Hud.Signs.AddSign(hunt);
        string Seen() => string.Join('|', Hud.GetAllInChildren<GoalSign>().Select(sign => sign.Name));
        // Longer than one turn of about 9 s: a sign with news keeps its place instead of taking
        // turns.
        game.Step(12);
        Assert.Equal("Hunt", Seen());
        (hunt.IsNew, cup.IsNew) = (false, true);
        game.Step(.1f);
        Assert.Equal("Cup", Seen());
        cup.IsNew = false;
        List<string> turns = [];
        // Each step is slightly longer than one turn. The signs follow in the order in which they
        // were added, with those of Fair first, and start again after the last.
        for (int i = 0; i < 5; i++)
        {
            game.Step(9.1f);
            turns.Add(Seen());
        }
        Assert.Equal(["Hunt", "Level", "Road", "Cup", "Hunt"], turns);
        cup.Active = false;
        // Three turns of 9.1 s. Without Cup the round is Level, Road, Hunt, so it ends at Hunt
        // again.
        game.Step(27.3f);
        Assert.Equal("Hunt", Seen());
    }

    sealed class News() : GoalSign("icons/gift", () => null)
    {
        public bool IsNew { get; set; }

        public override bool HasUnshownProgress => IsNew;
    }

    [Fact]
    public void Timed_effects_show_a_countdown_until_they_end()
    {
        using var game = GameHost.StartOnMap();
        GameHost.Game.UseInfinityLives(65);
        GameHost.Game.DoubleChip.AddTime(65);
        game.Step(3);
        // While lives are unlimited, their number is hidden.
        Assert.Equal("01:02|", Text(Hud.Hearts));
        Assert.Contains("01:02", Text(game.Find("DoubleCollect")!));
        // With the 3 s before, 3 + 60 + 3 = 66 s have passed, one more than the effects last.
        game.Skip(TimeSpan.FromMinutes(1)).Step(3);
        Assert.Null(game.Find("DoubleCollect"));
        Assert.Equal("Full|5", Text(Hud.Hearts));
    }

    /// <summary>
    /// Hours appear as a third pair of digits from 3600 s on. Longer times shrink to one unit:
    /// 90000 / 3600 gives "25h", which is not yet counted in days, while 48 hours give "2 days".
    /// </summary>
    [Theory]
    [InlineData(0, "00:00")]
    [InlineData(3599, "59:59")]
    [InlineData(3600, "01:00:00")]
    [InlineData(90000, "25h")]
    [InlineData(2 * 86400, "2 days")]
    [InlineData(-65, "00:00")]
    public void Countdowns_use_the_shortest_format_and_are_never_negative(int seconds, string text)
    {
        using var host = new Host();
        Assert.Equal(text, Countdown.TimeText(seconds));
    }

    [Fact]
    public void Counters_show_the_current_balance_after_they_were_hidden()
    {
        using var game = GameHost.StartOnMap();
        var coins = Hud.CurrencyController.GetCurrencyItem(SoftCurrencyType.Coins);
        Assert.Equal(1000, coins.GetTextValue());
        Hud.HideHUD();
        GameHost.Game.AddRewardCoins(11450);
        Hud.ShowHUD();
        // 1000 + 11450. No step lies between showing the HUD and this check, so the counter must
        // not count up from the old balance here.
        Assert.Equal(12450, coins.GetTextValue());

        // So do those of a window that is opened again.
        var shop = UIMainController.Open<UIBankShopPopup>();
        var coinsInShop = shop.GetInChildren<UICurrencyController>()!.GetCurrencyItem(SoftCurrencyType.Coins);
        shop.CloseWindow();
        // The balance has to change while the window is fully closed. The counter found before
        // closing is the one checked after reopening.
        game.StepUntil(shop.IsWindowCompletelyClosed);
        GameHost.Game.AddRewardCoins(50);
        shop.OpenWindow();
        Assert.Equal(12500, coinsInShop.GetTextValue());
    }

    [Fact]
    public void A_counter_counts_up_gradually_to_a_higher_balance_and_drops_at_once_to_a_lower_one()
    {
        using var game = GameHost.StartOnMap();
        var coins = Hud.CurrencyController.GetCurrencyItem(SoftCurrencyType.Coins);
        GameHost.Game.AddRewardCoins(500);
        game.Step(.1f);
        // Numbers are grouped with thin spaces, which int.Parse would reject. The open range from
        // 1000 to 1500 proves that counting has begun and not yet ended.
        Assert.InRange(int.Parse(Text(coins).Replace("\u2009", "")), 1001, 1499);
        game.Step(1);
        Assert.Equal(Language.FormatNumber(1500), Text(coins));
        GameHost.Game.AddRewardCoins(500);
        // Spends while the counter is still on its way from 1500 to 2000. The balance is now 100,
        // and the check after another second makes sure that the interrupted count does not
        // overwrite it.
        Assert.True(GameHost.Game.TrySpendCoins(1900));
        Assert.Equal("100", Text(coins));
        game.Step(1);
        Assert.Equal("100", Text(coins));
    }

    [Fact]
    public void A_counter_that_waits_for_a_win_still_counts_other_rewards_when_they_land()
    {
        using var game = GameHost.StartOnMap();
        var coins = Hud.CurrencyController.GetCurrencyItem(SoftCurrencyType.Coins);
        GameHost.Game.AddRewardCoins(500);
        // Holds back the 500 that were just added, but not the 70 that follow. After 1.5 s the
        // counter shows 1000 + 70, and after 3 s the held 500 as well.
        coins.DelayCounting(2);
        GameHost.Game.AddRewardCoins(70);
        game.Step(1.5f);
        Assert.Equal(Language.FormatNumber(1070), Text(coins));
        game.Step(1.5f);
        Assert.Equal(Language.FormatNumber(1570), Text(coins));
    }

    [Fact]
    public void Counters_of_additional_currencies_all_fit_on_the_screen()
    {
        using var game = GameHost.StartOnMap();
        foreach (var type in (SoftCurrencyType[])[SoftCurrencyType.Keys, SoftCurrencyType.EventCup])
        {
            GameHost.Game.AddRewardCurrency(3, type);
            Hud.CurrencyController.GetCurrencyItem(type);
        }
        game.Step(1);
        var counters = Hud.GetAllInChildren<UICurrencyItem>();
        Assert.Equal(6, counters.Count);
        // The middle of the canvas is at x = 0, so one comparison covers both edges: a counter 100
        // wide with its middle at -200 reaches 250 from the centre.
        foreach (var counter in counters)
            Assert.InRange(Math.Abs(Host.Middle(counter).X) + counter.Width / 2, 0, Screen.CanvasWidth / 2);
    }

    [Fact]
    public void A_temporary_counter_disappears_while_the_player_goes_on_spinning()
    {
        using var game = GameHost.StartOnMap();
        game.Choose("Booth");
        UIAnimationAssistant.main.Fly(GameHost.Game.AddPendingReward(Goods.InfiniteLives, 1800));
        // Too short for the reward to arrive, so the counter is already there but has no time to
        // show yet.
        game.Step(.2f);
        // The time appears when the reward has reached the counter.
        Assert.DoesNotContain("00:00", Text(game.Find(Goods.InfiniteLives.Name)!));
        // Four spins with 3 s each: continued play must not keep the temporary counter on the
        // screen.
        for (int i = 0; i < 4; i++)
            game.Press(Key.Space).Step(3);
        Assert.Null(game.Find(Goods.InfiniteLives.Name));
    }

    [Fact]
    public void Of_all_rows_of_counters_the_player_sees_only_the_frontmost()
    {
        using var game = GameHost.StartOnMap();
        Assert.Same(Hud, WindowWithCounters());
        game.Choose("Booth").Step();
        Assert.Same(game.Window("SlotMachinePopup"), WindowWithCounters());
        var shop = UIMainController.Open<UIBankShopPopup>();
        game.Step();
        Assert.Same(shop, WindowWithCounters());
        shop.CloseWindow();
        game.StepUntil(shop.IsWindowCompletelyClosed);
        Assert.Same(game.Window("SlotMachinePopup"), WindowWithCounters());

        // Rows of popups are also found below the HUD. Assert.Single fails if no row or more than
        // one is visible, and otherwise returns the row, whose window is then compared. Opacity
        // decides, because a covered row may remain in the tree.
        static UIBaseWindow? WindowWithCounters() =>
            Assert.Single(Hud.GetAllInChildren<UICurrencyController>(), row => row.Opacity > 0).GetInParents<UIBaseWindow>();
    }

    [Fact]
    public void The_counter_of_keys_disappears_after_a_switch_to_a_save_without_keys()
    {
        using var game = GameHost.StartOnMap();
        GameHost.Game.AddRewardCurrency(3, SoftCurrencyType.Keys);
        Hud.UpdateElements();
        // Still being there after 10 s shows that this counter is not a temporary one, so its
        // later absence must come from the other save.
        game.Step(10);
        Assert.NotNull(game.Find("Keys"));
        GameServer.SwitchToSave(SaveUserData.CreateInitial());
        game.Step(20);
        Assert.Null(game.Find("Keys"));
    }

    [Fact]
    public void Tapping_the_edge_of_an_icons_label_opens_its_window_or_tells_at_which_level_it_opens()
    {
        using var game = Start();
        void TapLowerEdgeOf(string icon)
        {
            var label = game.Find<MapIcon>(icon).GetInChildren<Plate>()!;
            // The y axis points upwards, so subtracting moves down. For a label 40 high, the tap
            // lands 16 below its middle, 4 inside the lower edge.
            game.TapAt(Host.Middle(label) - new Vector2(0, label.Height / 2 - 4)).Step(.5f);
        }
        TapLowerEdgeOf("HUD.Icon.Shop");
        // OpensAbove of this icon in Fair returns 2, so level 3 is the first that opens it.
        Assert.Equal("\"Shop\" opens at level 3. Keep spinning!", Text(game.Window("InformationTextPopup")!));
        game.Step(4);
        TapLowerEdgeOf("Box");
        Assert.True(game.IsOpen(TestFeature.Window));
    }

    [Fact]
    public void In_a_wide_window_the_icons_move_to_the_sides_and_can_be_tapped_there()
    {
        using var game = Start();
        App.Screen.Resize(1280, 800);
        game.Step();
        var box = game.Find("Box")!;
        // The middle of the icon lies beyond the canvas, but its outer edge is still within the
        // wider stage.
        Assert.InRange(Host.Middle(box).X, Screen.CanvasWidth / 2, Screen.StageWidth / 2 - box.Width / 2);
        game.Choose("Box");
        Assert.True(game.IsOpen(TestFeature.Window));
    }

    [Fact]
    public void A_bubble_stays_within_the_screen_and_the_tap_that_closes_it_still_presses_a_button()
    {
        using var game = Start();
        foreach (var target in (string[])["Hearts", "Carrot", "Box", "HUD.Icon.Shop", "Tab.Settings"])
        {
            Hud.ShowBubble(game.Find(target)!, new Caption("LoadingScreen.Hint.2") { MaxWidth = 460 });
            game.Step(.5f);
            // The bubble for the previous target may still be in the tree, so the newest one is
            // taken.
            var bubble = Hud.GetAllInChildren<BubbleTip>().Last();
            Assert.InRange(Math.Abs(Host.Middle(bubble).X) + bubble.Width / 2, 0, Screen.CanvasWidth / 2);
        }
        // The bubble from the last round of the loop is still open. A single tap has to close it
        // and reach the tab as well.
        game.Tap("Tab.Settings").Step(.5f);
        Assert.True(game.IsOpen("Settings"));
        Assert.Null(Hud.GetInChildren<BubbleTip>());
    }

    /// <summary>
    /// A quick tap and one held for half a second. Neither the press nor the release may open the
    /// bubble again after the other has closed it.
    /// </summary>
    [Theory, InlineData(.02f), InlineData(.5f)]
    public void A_second_tap_on_a_counter_closes_its_bubble_even_if_the_tap_is_slow(float seconds)
    {
        using var game = GameHost.StartOnMap();
        game.Tap("Stars").Step(.5f);
        Assert.Equal("Stars", Hud.BubbleTarget?.Name);
        var place = Host.Middle(game.Find("Stars")!);
        game.Down(place).Step(seconds).Up(place).Step(.5f);
        Assert.Null(Hud.BubbleTarget);
    }

    [Theory, InlineData("Box", 1), InlineData("HUD.Icon.More", -1)]
    public void A_bubble_about_an_icon_does_not_cover_the_icons_around_it(string icon, int side)
    {
        using var game = Start();
        // Enough icons to crowd the left side, so that "More" exists and has neighbours that a
        // bubble could cover.
        for (int i = 0; i < 9; i++)
            Hud.Icons.AddTemporary(new MapIcon("icons/mail", "") { PrefersLeft = true, OpenWindow = () => { } });
        game.Step(1);
        var target = game.Find<MapIcon>(icon);
        Hud.ShowBubble(target, "Tooltip.Shop");
        game.Step(.5f);
        var bubble = Hud.GetInChildren<BubbleTip>()!;
        // Multiplying by side mirrors the left half, so one comparison serves both. For an icon at
        // x = -300, 100 wide, the limit is 300 - 50 = 250. A bubble at -100, 280 wide, reaches 100
        // + 140 = 240 and fits.
        Assert.InRange(side * Host.Middle(bubble).X + bubble.Width / 2, 0, side * Host.Middle(target).X - target.Width / 2);
    }

    [Fact]
    public void Bubbles_at_the_bottom_of_the_map_do_not_cover_the_notice_board_or_the_booths_entrance()
    {
        using var game = GameHost.StartOnMap();
        var fair = App.Scenes.Current!;
        SKRect notices = Place(fair.GetInChildren<PagedView>()!),
            entrance = Place(fair.GetAllInChildren<Caption>().Find(word => word.Key == "HUD.PlaySlot")!);
        foreach (var (speaker, words) in ((string, string)[])[("Inbox", "Tooltip.Inbox"), ("Tap rabbit", "Tooltip.Rabbit"), ("Tap bear", "Tooltip.Rabbit")])
        {
            Hud.ShowBubble(game.Find(speaker)!, words);
            game.Step(.5f);
            var bubble = Place(Hud.GetAllInChildren<BubbleTip>().Last());
            // The edges of a bubble are only its shadow.
            bubble.Inflate(-14, -14);
            Assert.False(bubble.IntersectsWith(notices) || bubble.IntersectsWith(entrance), speaker);
        }

        // The y axis points upwards, so Top of the rectangle holds the lower edge on the screen.
        // This does not matter for intersections, which only need the smaller value first.
        static SKRect Place(SceneObject thing)
        {
            Vector2 middle = Host.Middle(thing),
                half = thing.Size / 2;
            return new(middle.X - half.X, middle.Y - half.Y, middle.X + half.X, middle.Y + half.Y);
        }
    }

    [Fact]
    public void A_countdown_sign_is_in_its_final_place_before_its_effect_starts_so_rewards_can_fly_there()
    {
        using var game = GameHost.StartOnMap();
        // Hud.Find also returns signs whose effects have not started, while game.Find passes over
        // hidden ones.
        var (twice, rainbow) = (Hud.Find("DoubleCollect")!, Hud.Find("RainbowTime")!);
        Assert.Equal(0, MovedBy(twice, GameHost.Game.DoubleChip), 1);
        // The first effect is still running, so this also shows that one visible sign does not
        // displace the other.
        Assert.Equal(0, MovedBy(rainbow, GameHost.Game.TimedRainbow), 1);

        float MovedBy(SceneObject sign, TimedEffect effect)
        {
            // The place is read before the effect starts, as a flying reward would do it.
            var place = sign.WorldPosition;
            effect.AddTime(600);
            game.Step(.5f);
            return Vector2.Distance(place, sign.WorldPosition);
        }
    }

    [Fact]
    public void Icons_that_do_not_fit_on_the_map_move_behind_More_and_return_when_there_is_room()
    {
        using var game = Start();
        // Badges stay hidden until the first spin.
        StorageController.Progress.Spin = 1;
        int opened = 0;
        // Every sale has a different number of presents, so the sum on "More" reveals which of
        // them are hidden behind it.
        MapIcon[] sales =
        [
            .. Enumerable
                .Range(1, 7)
                .Select(number => new MapIcon("icons/offer", "HUD.Icon.Shop")
                {
                    Name = $"Sale {number}",
                    PresentCount = () => number,
                    NewsCount = () => 10,
                    OpenWindow = () => opened = number,
                    Importance = number == 1 ? Importance.High : Importance.Normal,
                }),
        ];
        foreach (var sale in sales)
            Hud.Icons.AddTemporary(sale);
        game.Step();
        // There are eight places. "More" takes one, and four icons were there before.
        Assert.Equal([1, 6, 7], sales.Index().Where(sale => sale.Item.IsActiveInTree).Select(sale => sale.Index + 1));
        // Sales 2 to 5 are hidden. Their presents make 14 and their news 40, so the badge shows
        // 54.
        Assert.Equal($"{2 + 3 + 4 + 5 + 4 * 10}", Text(game.Find<MapIcon>("HUD.Icon.More").Badge));

        game.Choose("HUD.Icon.More").Choose("Sale 3");
        Assert.Equal(3, opened);
        // Choosing a sale behind "More" must also close the window that listed it, leaving only
        // the map.
        Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());

        // Four sales remain beside the four fixed icons. They fill the eight places exactly, so
        // "More" is no longer needed.
        foreach (var sale in sales[4..])
            sale.Destroy();
        game.Step();
        Assert.True(sales[..4].All(sale => sale.IsActiveInTree));
        Assert.Null(game.Find("HUD.Icon.More"));
    }

    [Fact]
    public void News_waits_until_the_player_has_seen_the_map_for_a_while_without_a_break()
    {
        using var game = Start();
        bool isTold = false;
        InvokeHelper.Invoke(() => isTold = true, UIGameWindow.WaitUntilMayOpenWindow(2));
        // The map is visible for 1.5 s, then covered, then visible for another 1.5 s. That is 3 s
        // in all but never 2 s in a row. The last .6 s bring the second period to 2.1 s.
        game.Step(1.5f);
        UIMainController.Open<UIAboutPopup>();
        game.Step(1).Press(Key.Escape).Step(1.5f);
        Assert.False(isTold);
        game.Step(.6f);
        Assert.True(isTold);
    }

    [Fact]
    public void Escape_returns_to_the_map_from_every_tab()
    {
        using var game = GameHost.StartOnMap();
        StorageController.Progress.HighestLevel = 30;
        // The names are collected before any tab is opened. The map's tab is left out, because it
        // is where Escape has to lead.
        string[] tabs = [.. Hud.GetAllInChildren<MapTab>().Select(tab => tab.Name).Except(["Tab.Map"])];
        Assert.NotEmpty(tabs);
        foreach (string tab in tabs)
            game.Choose(tab).Press(Key.Escape).Step(1);
        Assert.True(UIGameWindow.IsMapVisible);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_player_can_go_from_one_tab_to_another_without_closing_a_window()
    {
        using var game = GameHost.StartOnMap();
        game.Choose("Tab.Settings").Choose("Tab.Leaderboard");
        // The settings are missing from the list, so the second tab replaced the first window
        // instead of covering it.
        Assert.Equal("LeaderboardPopup|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        game.Choose("Tab.Map");
        Assert.True(UIGameWindow.IsMapVisible);
    }

    [Fact]
    public void The_tabs_do_not_cover_the_slot_machine_after_a_tabs_window_was_open_in_front_of_it()
    {
        using var game = GameHost.StartOnMap();
        game.Choose("Booth");
        // Opened by code, because the tabs cannot be tapped while the slot machine is in front.
        UIGameWindow.Instance!.OpenTab(BottomMenu.Settings);
        game.Step(1).Press(Key.Escape).Step(1);
        Assert.True(game.IsOpen("SlotMachinePopup"));
        // Tap throws if the object cannot be reached, which is how the test notices that the tabs
        // are out of the way.
        Assert.Throws<InvalidOperationException>(() => game.Tap("Tab.Leaderboard"));
    }

    [Fact]
    public void The_badge_of_an_opened_tab_is_not_red_again_until_more_presents_wait_there()
    {
        var fair = new Fair();
        using var game = GameHost.StartOnMap(features: fair);
        StorageController.Progress.Spin = 1;
        // No present waits yet, so the badge is inactive and would otherwise not be found.
        var badge = game.Find("Tab.Clan")!.GetInChildren<Badge>(includeInactive: true)!;
        Collect();
        Assert.Equal((true, "!"), (badge.IsRed, Text(badge)));
        game.Choose("Tab.Clan").Step(2).Press(Key.Escape).Step(1);
        // Opening the tab takes away the red, but the present still waits, so the text stays. Only
        // a higher count makes the badge red again.
        Assert.Equal((false, "!"), (badge.IsRed, Text(badge)));
        Collect();
        Assert.Equal((true, "2"), (badge.IsRed, Text(badge)));

        void Collect()
        {
            fair.BehindTab++;
            game.Step();
        }
    }

    [Fact]
    public void The_active_tab_is_larger_raised_and_labelled()
    {
        using var game = Start();
        var (map, clan) = (game.Find("Tab.Map")!, game.Find("Tab.Clan")!);
        // The game starts on the map, so its tab is the active one. Its label is not below the tab
        // itself, so the next check searches from the parent.
        Assert.Equal((202f, 156f, 70f), (map.Width, clan.Width, map.Y - clan.Y));
        Assert.Contains("Map", Text(map.Parent!));
    }

    [Fact]
    public void A_badge_shows_how_many_presents_wait()
    {
        using var game = GameHost.StartOnMap();
        // The icon reads this variable through its delegate, so a new value reaches the badge with
        // the next step.
        int waits = 1;
        Hud.Icons.AddTemporary(
            new("icons/offer", "HUD.Icon.Shop")
            {
                Name = "Sale",
                OpenWindow = () => { },
                PresentCount = () => waits,
            }
        );
        var badge = game.Step().Find<MapIcon>("Sale").Badge;
        // Before the first spin there are no badges, so that new players look at the machine.
        Assert.False(badge.Active);
        StorageController.Progress.Spin = 1;
        game.Step();
        // A single present is shown as "!", larger counts as numbers, and zero hides the badge.
        Assert.Equal("!", Text(badge));
        waits = 3;
        game.Step();
        Assert.Equal("3", Text(badge));
        waits = 0;
        game.Step();
        Assert.False(badge.Active);
    }

    [Fact]
    public void Only_the_three_latest_badges_are_red_and_badges_for_offers_never_are()
    {
        using var game = Start();
        StorageController.Progress.Spin = 1;
        // Lets the badges of Stall and Box appear before those added below, because age decides
        // which badges stay red.
        game.Step();
        void Show(string name, int presents, int offers = 0)
        {
            Hud.Icons.AddTemporary(
                new("icons/offer", "HUD.Icon.Shop")
                {
                    Name = name,
                    OpenWindow = () => { },
                    PresentCount = () => presents,
                    NewsCount = () => offers,
                }
            );
            // One step for each icon gives every badge its own moment of appearance.
            game.Step();
        }
        // Sorted by name, so the result does not depend on the places of the icons.
        string RedBadges() => string.Join('|', Hud.GetAllInChildren<MapIcon>().Where(icon => icon.Badge.IsRed).Select(icon => icon.Name).Order());
        Show("Sale", presents: 0, offers: 2);
        Assert.Equal(("Box|Stall", "2"), (RedBadges(), Text(game.Find<MapIcon>("Sale").Badge)));
        Show("Third", presents: 1);
        Assert.Equal("Box|Stall|Third", RedBadges());
        Show("Fourth", presents: 1);
        // With a fourth present, the oldest red badge gives way: Stall, which comes before Box in
        // Fair.
        Assert.Equal("Box|Fourth|Third", RedBadges());
        // A badge that is no longer red does not turn red again when the player opens another icon.
        game.Choose("Third").Step(1);
        Assert.Equal("Box|Fourth", RedBadges());
    }

    /// <summary>Fixed icons, tabs and signs on the map, in place of those of the game's features. Presents wait behind two of the icons.</summary>
    sealed class Fair : TestFeature
    {
        /// <summary>How many presents wait behind the clan's tab.</summary>
        public int BehindTab { get; set; }

        /// <summary>
        /// The tests rely on this set. Its four icons leave three places beside "More", Stall and
        /// Box provide the first red badges, and the last icon is locked below level 3. Each access
        /// creates new icons.
        /// </summary>
        public override MapIcon[] Icons =>
            [
                new("icons/shop", "HUD.Soon")
                {
                    Name = "Stall",
                    Importance = Importance.High,
                    PresentCount = () => 1,
                    OpenWindow = Open,
                },
                new("icons/gift", "HUD.Soon")
                {
                    Name = "Box",
                    Importance = Importance.High,
                    PresentCount = () => 1,
                    OpenWindow = Open,
                },
                new("icons/mail", "HUD.Soon")
                {
                    Name = "Post",
                    PrefersLeft = true,
                    OpenWindow = Open,
                },
                new("icons/offer", "HUD.Icon.Shop") { OpenWindow = Open, OpensAbove = _ => 2 },
            ];

        /// <summary>
        /// The clan's count is read through a delegate, so a test can raise BehindTab while the
        /// game is running.
        /// </summary>
        public override MapTab[] Tabs =>
            [
                new(BottomMenu.Clan, "icons/clan") { Window = UIMainController.Window<TestWindow>, PresentCount = () => BehindTab },
                new(BottomMenu.Settings, "icons/settings") { Window = UIMainController.Window<UISettingsWindow> },
            ];

        /// <summary>
        /// Their order is the order of their turns, ahead of signs added later.
        /// </summary>
        public override GoalSign[] Signs => [new("icons/stars", () => null) { Name = "Level" }, new("icons/map", () => null) { Name = "Road" }];
    }
}
