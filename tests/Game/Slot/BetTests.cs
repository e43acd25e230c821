/*
 * Plays a machine with five lines in a simulated game and checks how the bet is chosen, lowered,
 * paid and multiplied into prizes. A field initialiser starts the host, the constructor opens the
 * machine's window and takes its controls, and Dispose checks the errors that the host has
 * collected. xUnit creates a new instance for each test case, so these three steps surround each
 * of them. A test prepares settings, storage or carrots, taps buttons, and lets game time pass
 * with Step before it reads the result, because spins, windows and labels need time to change.
 */
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Tests.Game.Slot;

/// <summary>The bet at a machine with several lines: the player chooses how many lines to bet on, and the carrots on each.</summary>
public sealed class BetTests : IDisposable
{
    /// <summary>
    /// The machine is named in the prepare callback, and this initialiser runs before the
    /// constructor's body, so the choice is made before the machine's window opens.
    /// </summary>
    readonly GameHost host = GameHost.StartOnMap(prepare: () => ResourceManager.GetGameSettings().SlotMachine = "GrandMachine");
    readonly SlotControls controls;

    public BetTests()
    {
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        host.Step(1);
        controls = SlotController.Instance.controls;
    }

    public void Dispose()
    {
        // Checked after each test case, so a test can fail here even if its own assertions hold.
        Assert.Empty(host.Errors);
        host.Dispose();
    }

    [Fact]
    public void The_buttons_set_the_number_of_lines_and_the_carrots_per_line()
    {
        // The carrots must be plentiful here: raising the bet above half of them would open a
        // confirmation, and the highest bet below is 100.
        GameController.Instance.AddRewardCarrots(950, ignoreSave: true);
        Assert.Equal((5, 1, 5), (controls.SelectedLinesCount, controls.LineBet, controls.TotalBet));
        host.Choose("Line 5");
        Assert.Equal(4, controls.SelectedLinesCount);
        host.Choose("Line 4");
        // Two taps raise the bet per line from 1 to 3, so three lines cost 9.
        for (int i = 0; i < 2; i++)
            host.Tap(host.Find("Bet")!.Find("More")!);
        Assert.Equal(3 * 3, controls.TotalBet);
        // The highest bet also brings back the two lines that were dropped, which makes 5 * 20.
        host.Choose("Slot.MaxBet");
        Assert.Equal(5 * 20, controls.TotalBet);
        for (int line = 5; line >= 1; line--)
            host.Choose($"Line {line}");
        Assert.Equal(1, controls.SelectedLinesCount);
    }

    [Fact]
    public void A_higher_bet_pays_more_and_lines_without_a_bet_pay_nothing()
    {
        var settings = new SlotMachineSettings
        {
            paylines =
            [
                [1, 1, 1],
                [2, 2, 2],
            ],
            goldPays = new() { use = false },
            payTable = [new() { line = [Symbols.Gold, Symbols.Gold, Symbols.Gold], pay = 100 }],
        };
        // Each reel holds nothing but gold, so both paylines match at any stop. What a case pays
        // therefore depends on the bet alone: one line at 1 pays 100 although the second line
        // matches too, and two lines at 3 pay 2 * 3 * 100.
        var wins = new WinController(settings, [.. Enumerable.Range(0, 3).Select(_ => new ReelData([Symbols.Gold]))]);
        Assert.Equal(
            [100, 200, 300, 600],
            new (int Lines, int LineBet)[] { (1, 1), (2, 1), (1, 3), (2, 3) }.Select(bet =>
            {
                // One controller serves the four bets in turn, so a search has to replace the
                // coins of the search before it instead of adding to them.
                wins.SearchWinSymbols([0, 0, 0], bet.Lines, bet.LineBet);
                return wins.GetWinCoins();
            })
        );
        // Carrots won on a line follow the bet on that line.
        Assert.Equal(3 * settings.energyCarrots, new LinePrize(settings, Symbols.Energy, lineBet: 3).Amount);
    }

    [Fact]
    public void A_higher_bet_multiplies_the_carrots_of_a_line_and_the_points_for_the_next_level()
    {
        // Both spins get the same forced symbol, so their results differ by the bet alone.
        DdaController.ForcedSymbol = Symbols.Energy;
        var first = Spin(lineBet: 1);
        Assert.Equal((3 * first.Carrots, 3 * first.Points), Spin(lineBet: 3));

        (int Carrots, float Points) Spin(int lineBet)
        {
            (controls.SelectedLinesCount, controls.LineBet) = (1, lineBet);
            // The balance is read before the tap, so the difference contains the price of the spin
            // as well as its prize. Both grow with the bet: a prize of E leaves E - 1 at a bet of
            // one and 3E - 3 at three, exactly three times as much.
            var data = StorageController.Part<SlotsDataLT>();
            var (carrots, points) = (GameController.Instance.getCarrots(), data.levelPoints);
            host.Tap("Spin").Step(12);
            return (GameController.Instance.getCarrots() - carrots, data.levelPoints - points);
        }
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Stars_won_by_a_spin_are_multiplied_by_the_bet_and_arrive_even_if_the_player_leaves_the_machine(bool leaves)
    {
        var settings = SlotController.Instance.settings;
        // Each new level would bring another star.
        (settings.winSpinLevelProgress, settings.scatterPays.use) = (0, false);
        (controls.LineBet, DdaController.ForcedSymbol) = (3, Symbols.Star);
        // The spin is left one step after it starts, and the long step that follows gives the
        // stars time to arrive in both cases.
        host.Tap("Spin").Step(1);
        if (leaves)
            host.Press(Key.Escape);
        host.Step(12);
        // Five lines are selected with three carrots on each, and three stars arrive: the bet per
        // line counts here, not the total bet of 15.
        Assert.Equal(3, GameController.Instance.GetStars());
    }

    [Fact]
    public void Free_spins_are_played_with_the_bet_that_won_them()
    {
        controls.LineBet = 2;
        // The order matters. The bet of 2 is set before there are free spins, and the changes
        // after this line must not alter the total of 5 * 2.
        StorageController.Part<SlotsDataLT>().freeSpins = 3;
        controls.LineBet = 20;
        controls.SelectedLinesCount = 1;
        Assert.Equal(5 * 2, controls.TotalBet);
    }

    [Fact]
    public void Free_spins_won_by_a_spin_are_not_shown_before_its_reels_have_stopped()
    {
        var slot = SlotController.Instance;
        (slot.settings.payTable, slot.settings.scatterPays.symbol) = ([], Symbols.Gold);
        // There is a row for each count from one to five, so any number of gold symbols in a spin
        // wins four free spins.
        slot.settings.scatterPays.rows = [.. Enumerable.Range(1, 5).Select(count => new PayByCount.Row { count = count, freeSpins = 4 })];
        host.Tap("Spin").Step(.5f);
        // The controls count the four free spins while the reels still turn, but both labels go on
        // showing the paid bet of 5, which would otherwise give the result away.
        Assert.Equal((4, "5", "5"), (controls.FreeSpins, Total(), Price()));
        host.Tap("Line 3").Step(.1f);
        Assert.Equal((5, "5", "5"), (controls.SelectedLinesCount, Total(), Price()));
        // From the win state on, the labels show the number of free spins in place of the bet.
        host.StepUntil(() => slot.CurrentState == slot.winState).Step();
        Assert.Equal(("4", "4"), (Total(), Price()));
        // The first free spin is used up as it starts. It wins four more, which are not shown yet.
        host.StepUntil(() => slot.CurrentState == slot.spinState).Step();
        Assert.Equal((3 + 4, "3", "3"), (controls.FreeSpins, Total(), Price()));
        // The last free spin costs nothing either, so the price stays hidden until its reels have stopped.
        slot.settings.scatterPays.rows = [];
        // Without scatter rows nothing more is won, so the seven free spins run down. The count
        // reaches 0 as the last one starts, while its reels still turn.
        host.StepUntil(() => controls.FreeSpins == 0).Step();
        Assert.Equal(("0", "0"), (Total(), Price()));
        host.StepUntil(() => slot.CurrentState != slot.spinState).Step();
        Assert.Equal(("5", "5"), (Total(), Price()));

        string Total() => host.Find<KitPill>("Total").Number.Text;
        string Price() => host.Find("Price")!.GetInChildren<Label>()!.Text;
    }

    [Fact]
    public void The_button_that_stops_automatic_spins_also_stops_free_spins_until_the_player_starts_each()
    {
        var slot = SlotController.Instance;
        (slot.settings.payTable, slot.settings.scatterPays.rows) = ([], []);
        // The first tap uses one of the five and the second spin starts by itself. The tap at
        // three left stops the series, so a long wait changes nothing.
        StorageController.Part<SlotsDataLT>().freeSpins = 5;
        host.Tap("Spin").Step(.1f);
        controls.SetAutoSpinsMode();
        host.StepUntil(() => controls.FreeSpins == 3).Tap("Spin").Step(20);
        Assert.Equal((3, false), (controls.FreeSpins, slot.ReelsSpin));
        // After the stop, a tap plays one free spin and the next one does not follow.
        host.Tap("Spin").Step(20);
        Assert.Equal((2, false), (controls.FreeSpins, slot.ReelsSpin));
        // Free spins that a paid spin wins later start by themselves again.
        StorageController.Part<SlotsDataLT>().freeSpins = 0;
        host.Tap("Spin").Step(.1f);
        // Added while the paid spin is under way, as if that spin had won them. Both are then
        // played without another tap.
        controls.AddFreeSpins(2);
        host.Step(20);
        Assert.Equal((0, false), (controls.FreeSpins, slot.ReelsSpin));
        // Here the tap itself starts the first of the two free spins, and the second has to follow
        // after the pause.
        controls.AddFreeSpins(2);
        // A pause ends automatic spins, too, but the player has not stopped the free spins.
        host.Tap("Spin").Step(.1f);
        controls.SetAutoSpinsMode();
        host.Minimise().Restore().Step(20);
        Assert.Equal((0, false), (controls.FreeSpins, slot.ReelsSpin));
    }

    [Fact]
    public void Players_can_read_how_many_free_spins_they_have_won_before_the_coins_of_the_same_spin_are_counted()
    {
        var slot = SlotController.Instance;
        (slot.settings.payTable, slot.settings.scatterPays.symbol) = ([], Symbols.Gold);
        slot.settings.scatterPays.rows = [.. Enumerable.Range(1, 5).Select(count => new PayByCount.Row { count = count, freeSpins = 4 })];
        // The same gold symbols also pay coins, so one spin has two results to announce, and the
        // panel shows them in turn.
        slot.settings.goldPays.rows = [.. Enumerable.Range(1, 5).Select(count => new PayByCount.Row { count = count, pay = 100 })];
        host.Tap("Spin").StepUntil(() => slot.CurrentState == slot.winState).Step(.7f);
        Assert.Equal("4 FREE SPINS", App.Root.GetInChildren<WinPanel>()!.Text);
        host.Step(.3f);
        Assert.StartsWith("WIN", App.Root.GetInChildren<WinPanel>()!.Text);
    }

    /// <summary>
    /// A tenth of 99 carrots is 9.9, which pays five lines at 1 but not at 2. With 17, a tenth
    /// would not pay five lines, yet the player can, so they stay. With 3 carrots, three lines
    /// remain. With none, the bet is left as it is and a window opens instead of the tip.
    /// </summary>
    [Theory]
    [InlineData(99, 5, 20, 5, 1, true)]
    [InlineData(17, 5, 20, 5, 1, true)]
    [InlineData(3, 5, 2, 3, 1, true)]
    [InlineData(19, 1, 20, 1, 1, true)]
    [InlineData(0, 5, 2, 5, 2, false)]
    public void A_bet_above_the_players_carrots_is_lowered_to_a_tenth_of_them_but_keeps_all_lines_that_they_can_pay(
        int carrots,
        int lines,
        int bet,
        int linesLeft,
        int betLeft,
        bool isTold
    )
    {
        (controls.SelectedLinesCount, controls.LineBet) = (lines, bet);
        // Set after the bet, so that the bet is already too high when the spin is asked for. The
        // balance must be the same afterwards, as this click lowers the bet without starting a
        // spin.
        GameController.Instance.SetCurrency(carrots, SoftCurrencyType.Carrot);
        SlotController.Instance.Spin_Click();
        host.Step(1);
        Assert.Equal(
            (linesLeft, betLeft, carrots, false),
            (controls.SelectedLinesCount, controls.LineBet, GameController.Instance.getCarrots(), controls.Auto)
        );
        Assert.Equal((isTold, !isTold), (App.Root.GetInChildren<BubbleTip>() != null, host.IsOpen("AskAdsPopup")));
    }

    [Fact]
    public void Holding_the_spin_button_after_the_bet_has_been_lowered_starts_no_automatic_spins()
    {
        // Five lines at 20 cost 100, but the player has 50 carrots. The press lowers the bet to a
        // tenth of them, 5, and holding on must not spend any.
        controls.LineBet = 20;
        var button = Host.Middle(host.Find("Spin")!);
        host.Down(button).Step(1.5f).Up(button).Step(1);
        Assert.Equal((5, 50, false), (controls.TotalBet, GameController.Instance.getCarrots(), controls.Auto));
    }

    [Fact]
    public void Raising_the_bet_above_half_of_the_carrots_needs_a_confirmation_but_spinning_does_not()
    {
        GameController.Instance.SetCurrency(44, SoftCurrencyType.Carrot);
        // The total rises from 5 to 20, which is still below 22, half of the carrots. The fourth
        // raise would make it 25, so it asks first, and a refusal keeps 20.
        for (int i = 0; i < 3; i++)
            Raise();
        Assert.Equal((20, false), (controls.TotalBet, host.IsOpen("AlertWindowPopup")));
        Raise();
        host.Choose("Button.No");
        Assert.Equal(20, controls.TotalBet);
        // Chooses the highest bet that the player's carrots allow.
        host.Choose("Slot.MaxBet").Choose("Button.Yes");
        Assert.Equal(40, controls.TotalBet);
        // Five lines at 8 cost 40 of the 44 carrots, far above half, and the spin still starts at
        // once and leaves 4.
        host.Tap("Spin").Step(.5f);
        Assert.Equal((false, 4), (host.IsOpen("AlertWindowPopup"), GameController.Instance.getCarrots()));

        void Raise() => host.Tap(host.Find("Bet")!.Find("More")!).Step(.5f);
    }

    [Fact]
    public void Each_new_day_begins_with_a_bet_that_the_player_can_pay_ten_times()
    {
        GameController.Instance.SetCurrency(180, SoftCurrencyType.Carrot);
        controls.LineBet = 20;
        // A return on the same day keeps the bet. A day later, a tenth of 180 carrots is 18, which
        // pays five lines at 3, hence 15.
        Assert.Equal(100, ComeBack(days: 0));
        Assert.Equal(15, ComeBack(days: 1));
        // The lines stay, even if the player has no carrots left at the moment.
        GameController.Instance.SetCurrency(0, SoftCurrencyType.Carrot);
        Assert.Equal(5, ComeBack(days: 1));

        int ComeBack(int days)
        {
            // Leaves the machine before time is skipped, since the bet is adjusted for a new day
            // when the player comes back.
            host.Press(Key.Escape).Step(1).Skip(TimeSpan.FromDays(days));
            UIMainController.Window<UISlotMachinePopup>().OpenPopup();
            host.Step(1);
            return controls.TotalBet;
        }
    }

    [Fact]
    public void The_pay_table_shows_the_prizes_for_the_current_bet()
    {
        (controls.SelectedLinesCount, controls.LineBet) = (3, 4);
        host.Choose("Prizes");
        // The gold prize is 500 * 12 / 5 = 1200, and the thin space inserted after its first digit
        // gives the form in which the label groups thousands.
        string[] shown = [.. host.Window("PayTablePopup")!.GetInChildren<PayTable>()!.GetAllInChildren<Label>().Select(label => label.Text)];
        // Four gold symbols pay 500 for a bet of five carrots, and the bet here is twelve. Three energy symbols pay for each carrot on their line.
        Assert.Contains($"{500 * 12 / 5}".Insert(1, "\u2009"), shown);
        Assert.Contains($"{SlotMachineSettings.Default.energyCarrots * 4}", shown);
        Assert.Contains("12", shown);
    }

    [Fact]
    public void The_chosen_number_of_automatic_spins_includes_the_one_that_starts_them()
    {
        GameController.Instance.AddRewardCarrots(10_000, ignoreSave: true);
        (SlotMachineSettings.Default.payTable, SlotMachineSettings.Default.scatterPays.use) = ([], false);
        // Counted as a difference, so spins from before do not matter. Prizes and free spins are
        // switched off above, so nothing prolongs the series.
        int spins = GameController.Instance.GetSpinCount();
        foreach (var (arrow, count) in new[] { ("More", 25), ("Less", 10) })
        {
            host.Tap(host.Find("Auto")!.Find(arrow)!);
            Assert.Equal(count, controls.AutoSpinCount);
        }
        var button = Host.Middle(host.Find("Spin")!);
        host.Down(button).Step(1.5f).Up(button);
        // The limit of 400 steps lets the test end even if automatic spins do not.
        for (int i = 0; i < 400 && controls.Auto; i++)
            host.Step(1);
        Assert.Equal(10, GameController.Instance.GetSpinCount() - spins);
    }
}
