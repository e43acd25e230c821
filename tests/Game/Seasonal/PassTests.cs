/*
 * Plays the season pass in a simulated game: tokens fill steps, steps bring free and golden gifts,
 * the golden ticket unlocks the golden ones, and midnight at the end of the month closes the
 * season. A test starts a host, sets up progress through the save and the pass controller or by
 * tapping windows, lets time pass with Step or Skip, and compares balances, progress and open
 * windows. The helpers read the running game's static instances, so they need a started host.
 * Tests that span several runs close one host before they start the next on the same folder, which
 * carries the save over.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.View;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Seasonal;

/// <summary>
/// Days count from noon, so the season ends at day 16.5. Day 16.4 is 21:36 on 31 May and day 16.6
/// is 02:24 on 1 June, which is why a skip of .2 from 16.4 crosses the end.
/// </summary>
public sealed class PassTests : FolderTest
{
    /// <summary>
    /// Written to the save after the map is up, so the start itself still runs with the level that
    /// the folder holds.
    /// </summary>
    const int OpenLevel = 7;

    /// <summary>
    /// Looked up at each use, because a test may start a second game and must then talk to that
    /// game's controller.
    /// </summary>
    static VintoPassController Pass => VintoPassController.Instance;

    static VintoPassData Save => StorageController.Part<VintoPassData>();

    // Starts the game this many days after noon on 15 May 2030.
    GameHost Start(double day = 0, bool? isAnnounced = true, string? data = null)
    {
        // Without data the run uses the test's folder, so it continues from the run before.
        // Greetings are on only if isAnnounced is null, that is, in tests of what the game opens
        // by itself.
        var game = GameHost.StartOnMap(data ?? folder, settings => settings with { StartTime = settings.StartTime.AddDays(day) }, greets: isAnnounced == null);
        StorageController.Progress.HighestLevel = OpenLevel;
        // Null keeps what the save says. True or false overwrites it, but only after the start, so
        // a later run sees the value only if it is saved.
        Save.IsStartShown = isAnnounced ?? Save.IsStartShown;
        return game;
    }

    /// <summary>
    /// Adds up the goals from the first step on, whatever is already filled. Fill(1) adds 15
    /// tokens, which is exactly one step only in an empty pass; tokens beyond the last step go to
    /// the bank. Advance then turns the waiting tokens into progress.
    /// </summary>
    static void Fill(int steps)
    {
        Save.collected += VintoPassPresetSettings.Current.steps.Take(steps).Sum(step => step.goal);
        Pass.Advance();
    }

    // Pays for the golden ticket. It arrives about a second later.
    static void BuyTicket(GameHost game)
    {
        SpecialOffersController.Instance.Add(OfferTests.Shipped);
        game.Step(1);
        IapController.Instance.BuyProductID(IapController.Instance.ProductsStorage.GetItemByProductKey("battle_pass_999")!);
        // With the steps above, a little over three seconds of game time pass, so a purchase begun
        // at day 16.4 is complete well before midnight.
        game.Step(1).Tap("Store.Buy").Step(1.2f);
    }

    // The free and the golden gifts of the first steps.
    static ILookup<Goods, int> GiftsOf(int steps)
    {
        // The lookup keeps one count per gift, so callers sum them. Goods that do not occur give
        // an empty group and the sum 0, which also makes zero steps work.
        var gifts = VintoPassPresetSettings.Current.steps.Take(steps).SelectMany(step => step.free.gifts.Concat(step.paid.gifts));
        return gifts.ToLookup(gift => gift.Goods, gift => gift.Count);
    }

    /// <summary>
    /// The first step costs 15 tokens, all 31 together 3177. Of 25 tokens more, 20 become 2000
    /// coins and 5 remain. At that rate 5000 tokens would give 500000 coins, but the bank stops at
    /// 50000 and keeps no remainder.
    /// </summary>
    [Theory]
    [InlineData(14, 0, 14, 0)]
    [InlineData(15, 1, 0, 0)]
    [InlineData(3177, 31, 0, 0)]
    [InlineData(3177 + 25, 31, 5, 2000)]
    [InlineData(3177 + 5000, 31, 0, 50000)]
    public void Tokens_fill_the_steps_and_then_the_bank(int tokens, int step, int collected, int bank)
    {
        using var game = Start();
        Save.collected = tokens;
        Pass.Advance();
        Assert.Equal(new PassProgress(step, collected, bank), Pass.Progress);
    }

    [Fact]
    public void A_new_season_is_announced_once_and_its_invitation_leads_to_the_first_gift()
    {
        // The flag is cleared after the start and saved, so that the next run, which takes it from
        // the save, finds a season not yet announced.
        using (Start(isAnnounced: false))
            StorageController.Instance.SaveAll();
        using (var game = Start(.1, isAnnounced: null))
        {
            game.Step(1);
            Assert.True(game.IsOpen("BattlePassEventPopup"));
            game.Tap("Go").Step(4);
            Assert.True(game.IsOpen("VintoPassPopup"));
            int carrots = GameHost.Game.getCarrots();
            // The welcome tokens have filled the first step, so there is a gift to take without
            // playing. It is 5 carrots.
            game.Tap("Pass.Take").Step(3);
            Assert.Equal(carrots + 5, GameHost.Game.getCarrots());
            Assert.Equal("", string.Join('\n', game.Errors));
        }
        // Still the same season, and the flag is now set in the save. Neither an invitation nor
        // new tokens may appear.
        using var next = Start(.2, isAnnounced: null);
        next.Step(3);
        Assert.Equal((false, 0), (next.IsOpen("BattlePassEventPopup"), Pass.PendingTokens));
        // The welcome tokens come only once a season, however often the player opens the pass.
        var progress = Pass.Progress;
        UIMainController.Open<UIVintoPassPopup>();
        Assert.Equal(progress, Pass.Progress);
    }

    [Fact]
    public void Collected_tokens_fly_to_the_pass_only_after_the_player_has_closed_the_window_that_greets_them_on_the_map()
    {
        using var game = Start();
        var hud = UIGameWindow.Instance!;
        // Hidden while the tokens and the late reward are prepared, so that the tokens do not set
        // off before the window is there. No game time passes between ShowHUD and TellOnce.
        hud.HideHUDElements();
        game.Step(1);
        Save.collected = 5;
        GameHost.Game.LateRewards[Goods.Coins] = 5000;
        hud.ShowHUD();
        UILateRewardsPopup.TellOnce();
        game.Step(1);
        // After a second with the window open nothing is in flight and all 5 tokens still wait.
        Assert.Equal((0, 5), (hud.TopContainerForFlyingTrans.Children.Count, Pass.PendingTokens));
        game.Tap("LateRewards.Thanks").Step(4);
        Assert.Equal(0, Pass.PendingTokens);
        // The welcome tokens of a new season arrive while the map stays open. They fly too.
        Save.IsStartShown = false;
        // Marking the season as shown brings the welcome tokens. With the 5 from before they
        // complete the first step, which costs 15.
        Pass.MarkSeasonAsShown();
        game.Step(4);
        Assert.Equal((1, 0), (Pass.Progress.CompletedSteps, Pass.PendingTokens));
    }

    [Fact]
    public void Closing_the_seasons_invitation_leaves_the_player_on_the_map()
    {
        using (Start(isAnnounced: false))
            StorageController.Instance.SaveAll();
        using var game = Start(.1, isAnnounced: null);
        game.Step(1).Tap("Close").Step(8);
        // The welcome tokens count even if the player declines: one gift waits in the pass, and
        // the season is no longer new.
        Assert.Equal((false, 1, false), (game.IsOpen("VintoPassPopup"), Pass.UnclaimedCount, Pass.IsNew));
    }

    [Fact]
    public void An_invitation_that_is_open_as_the_season_ends_changes_to_the_next_season()
    {
        using var game = Start(isAnnounced: false);
        UIMainController.Window<UIBattlePassEventPopup>().Open(ended: null);
        // Noon on 15 May plus 17 days is noon on 1 June. The window stays open throughout and has
        // to change its title by itself.
        game.Step(1).Skip(TimeSpan.FromDays(17)).Step(1);
        Assert.Equal("Season.Harbour", game.Window("BattlePassEventPopup")!.GetInChildren<Ribbon>()!.Title.Key);
    }

    // The shop is switched off for the whole game, or its offers have not arrived yet.
    [Theory]
    [InlineData(false, "LostConnectionPopup.iAPNotAllowed")]
    [InlineData(true, "LostConnectionPopup.IAPInitFailed")]
    public void If_the_golden_ticket_cannot_be_bought_a_message_gives_the_reason(bool isAllowed, string message)
    {
        using var game = Start();
        // If the shop is allowed, the second reason applies because this test, unlike BuyTicket,
        // adds no offer.
        ResourceManager.GetGeneralSettings()._enableBankShop = isAllowed;
        UIMainController.Open<UIVintoPassPopup>();
        game.Step(4).Tap("Pass.Golden").Step(1);
        Assert.Equal(message, game.Window("LostConnection")!.GetInChildren<Caption>()!.Key);
    }

    [Fact]
    public void The_offer_of_the_golden_ticket_closes_with_its_payment_window_when_the_season_ends()
    {
        using var game = Start();
        SpecialOffersController.Instance.Add(OfferTests.Shipped);
        Fill(4);
        UIMainController.Open<UIVintoPassPopup>();
        game.Step(4).Tap("Pass.Golden").Step(1).Tap("battle_pass_999").Step(1);
        // Checked before the skip as well, since windows that had never opened would also pass the
        // check after it.
        Assert.Equal((true, true), (game.IsOpen("BattlePassOfferPopup"), game.IsOpen("StoreSheet")));
        game.Skip(TimeSpan.FromDays(17)).Step(1);
        Assert.Equal((false, false), (game.IsOpen("BattlePassOfferPopup"), game.IsOpen("StoreSheet")));
    }

    [Fact]
    public void Unclaimed_gifts_come_in_a_box_if_the_season_ends_while_the_game_is_running()
    {
        using var game = Start();
        Fill(4);
        // Takes one of the four free gifts by hand, so the box at the end must hold only the other
        // three.
        Pass.Claim(PassTrack.Free, 0);
        UIMainController.Open<UIVintoPassPopup>();
        // Now it is 21:36 on the last evening. The pass must stay open until midnight itself.
        game.Step(2).Skip(TimeSpan.FromDays(16.4)).Step(2);
        Assert.Equal((true, false), (game.IsOpen("VintoPassPopup"), game.IsOpen("BattlePassEventPopup")));

        game.Skip(TimeSpan.FromDays(.2)).Step(2);
        Assert.Equal((false, true), (game.IsOpen("VintoPassPopup"), game.IsOpen("BattlePassEventPopup")));
        game.Tap("Go").Step(2);
        Assert.Equal((default, 0), (Pass.Progress, Pass.UnclaimedCount));
        // Each tap takes the box one stage further. The limit of 12 ends the test with a failed
        // comparison instead of an endless loop if the box does not close.
        for (int i = 0; i < 12 && game.IsOpen("OpenGiftBoxPopup"); i++)
            game.TapAt(new(0, -690)).Step(1);
        // These are whole balances, not gains, so they include what the player had before the box.
        Assert.Equal((60, 1), (GameHost.Owned(SoftCurrencyType.Carrot), GameHost.Owned(SoftCurrencyType.Keys)));
        // The invitation to the new season waits until the player has been at a machine. Its
        // button then says go, not open as for an ended season.
        game.VisitMachine().Step(3);
        Assert.Equal("event.Pass.go", game.Window("BattlePassEventPopup")!.GetInChildren<KitButton>()!.Word.Key);
    }

    [Fact]
    public void Unclaimed_gifts_are_not_lost_if_the_season_ends_in_an_installation_with_missing_files()
    {
        using (Start())
            Fill(4);
        // The season ends in this run, while the list of steps is empty, so the gifts cannot be
        // worked out here. Tokens are advanced and saved all the same, to show that this does not
        // wipe the four steps still owed.
        using (StartWithoutSteps())
        {
            Save.collected = 1;
            Pass.Advance();
            StorageController.Instance.SaveAll();
        }
        using var game = Start(day: 17.1);
        // With the steps back, the new season starts from nothing, but the four old steps are
        // remembered and their gifts wait as pending rewards.
        Assert.Equal((0, 4), (Pass.Progress.CompletedSteps, Save.FarewellSteps));
        Assert.NotEmpty(StorageController.Progress.PendingRewards);

        GameHost StartWithoutSteps() =>
            GameHost.StartOnMap(
                folder,
                settings => settings with { StartTime = settings.StartTime.AddDays(17) },
                () => VintoPassPresetSettings.Current.steps = []
            );
    }

    [Fact]
    public void Collected_tokens_do_not_hold_back_other_rewards_on_the_map_if_the_steps_are_missing()
    {
        // Starts the host directly, because the steps must be removed before the map appears. The
        // level therefore has to be set here too.
        using var game = GameHost.StartOnMap(folder, prepare: () => VintoPassPresetSettings.Current.steps = []);
        StorageController.Progress.HighestLevel = OpenLevel;
        Save.collected = 5;
        game.Step(5);
        // The 5 tokens have no step to fly to. If the map still counted as filling, whatever waits
        // for that would stay blocked.
        Assert.False(UIGameWindow.Instance!.IsFilling);
    }

    [Fact]
    public void The_golden_ticket_also_unlocks_the_golden_gifts_of_steps_filled_before()
    {
        using var game = Start();
        Fill(2);
        UIMainController.Open<UIVintoPassPopup>();
        game.Step(4);
        UIMainController.Window<UIOpenGiftBoxPopup>().Open([GameHost.Game.AddPendingReward(Goods.SeasonPass, 1)], 0, look: "");
        // No step lies between opening the box and this check: the ticket is valid at once, and
        // its own window takes the place of the gift box.
        Assert.Equal((true, true, false), (Pass.IsPayedThisMonth, game.IsOpen("ReceiveBattlePassPopup"), game.IsOpen("OpenGiftBoxPopup")));
        game.Step(3).Tap("event.Pass.go").Step(6);
        // Two filled steps with a free and a golden gift each make 4, and the next line expects as
        // many buttons on the screen.
        Assert.Equal(4, Pass.UnclaimedCount);
        Assert.Equal(4, game.Window("VintoPassPopup")!.GetAllInChildren<KitSmallButton>().Count(button => button.Name == "Pass.Take"));
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Fact]
    public void The_pass_opens_after_the_golden_ticket_only_if_the_player_goes_on_not_if_the_game_switches_to_another_save()
    {
        using var game = Start();
        UIMainController.Open<UIReceiveBattlePassPopup>();
        // Switches to a copy of the current save, which closes the window without the player's
        // doing. That must not count as going on, whereas the back key below does.
        GameServer.SwitchToSave(FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}"));
        game.Step(5);
        Assert.False(game.IsOpen("VintoPassPopup"));
        UIMainController.Open<UIReceiveBattlePassPopup>();
        game.Step(3).Press(Key.Escape).Step(1);
        Assert.True(game.IsOpen("VintoPassPopup"));
    }

    [Fact]
    public void Closing_the_pass_while_its_padlocks_open_leaves_the_next_season_locked()
    {
        using var game = Start();
        UIMainController.Open<UIVintoPassPopup>();
        GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll();
        // Long enough for the padlocks to have gone. The pass is then closed, and the same window
        // is opened again in the next season, where traces of the animation would show as missing
        // locks.
        game.Step(1.3f);
        Assert.False(IsLocked());
        game.Press(Key.Escape).Step(1).Skip(TimeSpan.FromDays(17)).Step(1);
        UIMainController.Open<UIVintoPassPopup>();
        game.Step();
        Assert.True(IsLocked());

        bool IsLocked() => game.Find($"{PassTrack.Pay} 1")!.GetAllInChildren<KitIcon>().Exists(icon => icon.Picture == App.Art.Get("icons/lock"));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void The_bank_pays_out_only_to_players_with_the_golden_ticket_and_begins_each_season_empty(bool hasTicket)
    {
        using var game = Start();
        if (hasTicket)
            GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll();
        Fill(31);
        // Claims everything first, so that no gift is left over at the season's end and the coins
        // counted from here on can come only from the bank.
        foreach (var track in Enum.GetValues<PassTrack>())
            for (int step = 0; step < 31; step++)
                Pass.Claim(track, step);
        Save.CoinsCollected = 2000;
        int coins = GameHost.Owned(SoftCurrencyType.Coins);
        game.Skip(TimeSpan.FromDays(17)).Step();
        // The bank is empty in both cases, but only with the ticket do its 2000 coins reach the
        // player.
        Assert.Equal((coins + (hasTicket ? 2000 : 0), 0), (GameHost.Owned(SoftCurrencyType.Coins), Pass.Progress.CoinsInBank));
    }

    [Fact]
    public void The_map_shows_the_next_gift_and_offers_the_golden_ticket_until_the_player_has_it()
    {
        using var game = Start(isAnnounced: false);
        Assert.Equal((false, false), Shown());
        Pass.MarkSeasonAsShown();
        Assert.Equal((true, true), Shown());
        Fill(31);
        // With all steps full and no ticket there is no next gift to show. With the ticket the
        // panel comes back, and the offer goes.
        Assert.Equal((false, true), Shown());
        GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll();
        Assert.Equal((true, false), Shown());

        // Searches hidden objects too, because a hidden sign must be found before its state can be
        // read. For the ticket it is the parent of the notice that is switched on and off.
        static (bool Gift, bool Ticket) Shown() =>
            (
                UIGameWindow.Instance!.Signs.GetAllInChildren<UIBattlePassMiniPanel>(includeInactive: true)[0].Active,
                App.Root.GetAllInChildren<Button>(includeInactive: true).Find(notice => notice.Name == "Notice.Pass")!.Parent!.Active
            );
    }

    [Fact]
    public void The_machine_promises_no_gift_for_tokens_that_fill_the_bank_and_stops_counting_when_it_is_full()
    {
        using var game = Start();
        GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll();
        Fill(31);
        Save.collected = 12;
        // The tokens have not been advanced yet, so the sign shows them as a bare 12. This looks
        // for a sign with exactly that text.
        Assert.Contains("12", CountsAtMachine());
        // Enough to fill the bank to its limit of 50000 coins, after which tokens bring nothing
        // more and the pass has no sign.
        Save.collected = 5000;
        Pass.Advance();
        // All other counts have a goal.
        Assert.All(CountsAtMachine(), count => Assert.Contains('/', count));
        Assert.Empty(App.Root.GetAllInChildren<PassSign>());

        // Reads the texts into an array before the back key closes the booth, and returns to the
        // map so that it can be called again.
        string[] CountsAtMachine()
        {
            game.Choose("Booth").Step(1);
            string[] counts = [.. App.Root.GetAllInChildren<CountSign>().Select(sign => sign.GetInChildren<KitBar>()!.Words.Text)];
            game.Press(Key.Escape).Step(1);
            return counts;
        }
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_golden_ticket_still_in_its_box_at_midnight_counts_for_the_season_that_ends(bool isThere)
    {
        int carrots,
            keys;
        using (var game = Start(day: 16.4))
        {
            (carrots, keys) = (GameHost.Owned(SoftCurrencyType.Carrot), GameHost.Owned(SoftCurrencyType.Keys));
            Fill(4);
            // Only adds the ticket to the pending rewards; without GiveAll it stays in its box.
            GameHost.Game.AddPendingReward(Goods.SeasonPass, 1);
            // Either the game is running at midnight, or it is closed at 21:36 and the next run
            // finds the season over.
            if (isThere)
                game.Skip(TimeSpan.FromDays(.2)).Step(1);
            StorageController.Instance.SaveAll();
            game.Close();
        }
        using var next = Start(day: 16.6);
        // The ticket was used up by the old season, so the new one starts unpaid, while the golden
        // gifts of the four steps have been paid out below.
        Assert.Equal((false, 0), (Pass.IsPayedThisMonth, Pass.Progress.CompletedSteps));
        var gifts = GiftsOf(steps: 4);
        Assert.Equal(
            (carrots + gifts[Goods.Carrots].Sum(), keys + gifts[Goods.Of(SoftCurrencyType.Keys)].Sum()),
            (GameHost.Owned(SoftCurrencyType.Carrot), GameHost.Owned(SoftCurrencyType.Keys))
        );
    }

    [Theory, InlineData(4, true), InlineData(4, false), InlineData(0, false)]
    public void A_golden_ticket_bought_as_the_season_ends_brings_the_golden_gifts_of_that_season(int steps, bool isKilled)
    {
        // With four steps the bank holds 2000 coins, with none it is empty, so the last case has
        // nothing for the ticket to unlock.
        int carrots,
            coins,
            bank = steps * 500;
        string? left = null;
        using (var game = Start(day: 16.4))
        {
            (carrots, coins) = (GameHost.Owned(SoftCurrencyType.Carrot), GameHost.Owned(SoftCurrencyType.Coins));
            Fill(steps);
            Save.CoinsCollected = bank;
            BuyTicket(game);
            Assert.Empty(StorageController.Part<IAPData>().transactions);
            // The copy is taken while the game still runs, so nothing saved on closing reaches it.
            // The next run starts from this copy instead of the folder.
            if (isKilled)
                left = CopyAfterKill(folder);
            else
                game.Skip(TimeSpan.FromDays(.2)).Step(3);
        }
        using var next = Start(day: 16.6, data: left);
        next.Step(2);
        // If no step was filled, the ticket had nothing to give in the old season and stays valid
        // in the new one.
        Assert.Equal((steps == 0, 0), (Pass.IsPayedThisMonth, Pass.Progress.CompletedSteps));
        var gifts = GiftsOf(steps);
        Assert.Equal(
            (carrots + gifts[Goods.Carrots].Sum(), coins + gifts[Goods.Coins].Sum() + bank),
            (GameHost.Owned(SoftCurrencyType.Carrot), GameHost.Owned(SoftCurrencyType.Coins))
        );
    }

    [Fact]
    public void A_golden_ticket_bought_in_a_new_season_is_valid_there_even_if_the_player_had_none_in_the_season_before()
    {
        using (Start(day: 16.4))
            Fill(4);
        using var game = Start(day: 17);
        // The four steps of the season without a ticket are remembered. A ticket bought now must
        // not be spent on them.
        Assert.Equal(4, Save.StepsMissed);
        BuyTicket(game);
        game.Step(2).Press(Key.Escape).Step(1);
        Assert.True(Pass.IsPayedThisMonth);
    }

    [Fact]
    public void A_clock_that_was_ahead_for_one_run_does_not_cost_the_player_the_golden_ticket()
    {
        using (Start())
        {
            GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll();
            Fill(1);
        }
        using (Start(day: 20))
        {
            // By this clock the season is over, and its golden gift has been given.
            Assert.Equal((false, 0), (Pass.IsPayedThisMonth, Pass.Progress.CompletedSteps));
            StorageController.Instance.SaveAll();
        }
        using var game = Start(day: 1);
        // Crosses a midnight, because the game follows a clock that was set back only from then
        // on.
        game.Skip(TimeSpan.FromDays(1)).Step();
        StorageController.Instance.SaveAll();
        Assert.True(Pass.IsPayedThisMonth);
    }

    [Fact]
    public void A_season_pass_from_a_gift_raises_the_heart_limit_at_once()
    {
        using var game = GameHost.StartOnMap();
        Assert.True(GameHost.Game.IsHeartsLimitReached());
        // The limit must rise through the gift alone. No step follows that could refresh it later.
        FieldJson.Read<Gift>("""{ "id": "BattlePass" }""").RecordAsPending().GiveAll();
        Assert.False(GameHost.Game.IsHeartsLimitReached());
    }

    [Fact]
    public void The_map_shows_no_more_hearts_than_the_player_keeps_when_the_season_ends()
    {
        using var game = Start(day: 16);
        GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll();
        GameHost.Game.AddHearts(3);
        // Five hearts plus three. Without the ticket the limit is five, so the number on the map
        // must fall together with the player's hearts.
        Assert.Equal("8", Shown());
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal(("5", 5), (Shown(), GameHost.Game.GetHearts()));

        static string Shown() => UIGameWindow.Instance!.Hearts.Icon.GetInChildren<Label>()!.Text;
    }

    [Fact]
    public void A_season_pass_is_sold_again_when_its_month_is_over()
    {
        using var game = OfferTests.Start($$"""{ {{OfferTests.Sale}}, "location": "BattlePass" }""");
        // The level at which players see the offer.
        StorageController.Progress.HighestLevel = 7;
        Assert.True(IsSold());
        // By the server's time it is still the last evening of the month. The player's clock is four hours ahead.
        Wait(TimeSpan.Zero);
        // The player's clock shows 02:24 on 1 June, the server's 22:24 on 31 May. The offer must
        // follow the server, so the purchase still counts for May and blocks a second one.
        Wait(TimeSpan.FromDays(16.6));
        StorageController.Part<IAPData>().IAPHistory.AddNewPurchase("sale", 9.99f, offerVersion: 1);
        var ticket = GameHost.Game.AddPendingReward(Goods.SeasonPass, 1);
        Assert.False(IsSold());
        ticket.GiveAll();
        Assert.False(IsSold());
        // Now the server's clock has passed midnight too, and the sale opens again.
        Wait(TimeSpan.FromHours(4));
        Assert.True(IsSold());

        static bool IsSold() => SpecialOffersController.Instance.GetByKey("sale")!.IsAvailable;

        void Wait(TimeSpan time)
        {
            game.Skip(time);
            // Has to be set after each skip to keep the server four hours behind, and before the
            // step in which the game reacts.
            GameServerTimer.UpdateServerTS(App.Clock.UtcMilliseconds - 4 * 3600 * 1000);
            game.Step();
        }
    }
}
