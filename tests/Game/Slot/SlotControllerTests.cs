/*
 * Plays the slot machine in a simulated game and checks what the player ends up with: coins,
 * carrots, machine state, reel positions and statistics. Start builds a host with a machine and a
 * spin button, Force fixes the outcome, and a test then taps, holds or steps simulated time before
 * it asserts. Force works on the current machine, so Start has to run first. Tests about saving
 * close one host and start another an hour later over the same folder. A new player has 50 carrots
 * and a paid spin costs one, hence the 49 and 48 in the assertions.
 */
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;
using Type = Hopreel.Game.Slot.Rules.DdaController.DDAPresetTaskType;

namespace Hopreel.Tests.Game.Slot;

public sealed class SlotControllerTests : FolderTest
{
    /// <summary>
    /// Looked up at each access, so that after a restart within a test these shortcuts lead to the
    /// new instances.
    /// </summary>
    static GameController Game => GameController.Instance;
    static SlotController Slot => SlotController.Instance;

    /// <summary>
    /// Returns a host whose machine and button have already been through one step. A later start
    /// time lets a second call within a test act as a return to the same saved game.
    /// </summary>
    Host Start(int hoursLater = 0)
    {
        // The cast gives the method group a delegate type, so that the two can be combined; the
        // audio manager is created before the game controller.
        var host = new Host(AudioManager.EnsureCreated + (Action)GameController.EnsureCreated, folder, settings =>
            settings with
            {
                StartTime = settings.StartTime.AddHours(hoursLater),
            }
        );
        host.Step();
        var slot = new SlotController();
        App.Root.Add(new SceneObject("Slot") { Components = [slot] });
        App.Root.Add(new Button { Name = "Spin", Components = [new SpinButtonBehavior(slot)] });
        return host.Step();
    }

    /// <summary>
    /// The preset type takes effect only with EnableDDA off. It stays set, so a test that wants
    /// another result for its next spin has to call this again.
    /// </summary>
    static void Force(Type type)
    {
        Slot.DdaController.EnableDDA = false;
        Slot.DdaController.dDAPresetTaskType = type;
    }

    public enum Leaving
    {
        Stays,
        ClosesTheScreen,
        Minimises,
        Quits,
        SpinsOn,
    }

    /// <summary>
    /// Gives 83 cases: for each of five wins, one stay and three ways to leave at five moments (5 ×
    /// 16 = 80), and three in which the player spins on.
    /// </summary>
    public static TheoryData<Type, Leaving, float> Interruptions()
    {
        var cases = new TheoryData<Type, Leaving, float>();
        foreach (var type in new[] { Type.TripleGolds, Type.TripleStar, Type.TripleEnergy, Type.TripleRaid, Type.TripleAttack })
        {
            cases.Add(type, Leaving.Stays, 0);
            foreach (var leaving in new[] { Leaving.ClosesTheScreen, Leaving.Minimises, Leaving.Quits })
            // In seconds: as the reels start, while they spin, just after they stop, while the winning line is shown, while the coins are shown.
            foreach (float after in new[] { 0, 1, 4.2f, 4.6f, 5.4f })
                cases.Add(type, leaving, after);
        }
        cases.Add(Type.TripleGolds, Leaving.SpinsOn, 0);
        cases.Add(Type.TripleStar, Leaving.SpinsOn, 0);
        cases.Add(Type.TripleRaid, Leaving.SpinsOn, 0);
        return cases;
    }

    /// <summary>
    /// The first host plays and is left in the given way; the second one reads the balance that was
    /// saved.
    /// </summary>
    [Theory, MemberData(nameof(Interruptions))]
    public void A_win_is_credited_exactly_once_even_if_the_player_leaves_or_spins_again(Type type, Leaving leaving, float after)
    {
        using (var host = Start())
        {
            Force(type);
            host.Tap("Spin");
            // The bet is taken at the tap, before the reels have stopped, so leaving at any later
            // moment finds it paid.
            Assert.Equal(49, Game.getCarrots());
            host.Step(after);
            switch (leaving)
            {
                case Leaving.ClosesTheScreen:
                    host.Find("Slot")!.Active = false;
                    break;
                case Leaving.Minimises:
                    host.Minimise().Step(1).Restore();
                    break;
                case Leaving.Quits:
                    host.Close();
                    break;
                case Leaving.SpinsOn:
                    host.StepUntil(() => Slot.CurrentState == Slot.winState);
                    // The second spin must win nothing, or its reward would mix with the one under
                    // test.
                    Force(Type.NoWins);
                    // A tap during the win may only end the animation, so it is repeated until a
                    // new spin has really begun.
                    while (Slot.CurrentState != Slot.spinState)
                        host.Tap("Spin");
                    break;
            }
            // After quitting there is no host left to step. In the other cases 12 seconds let the
            // spin finish, or pass with the machine inactive, before the game closes.
            if (leaving != Leaving.Quits)
                host.Step(12).Close();
            Assert.Empty(host.Errors);
        }
        using (Start(hoursLater: 1))
        {
            // Takes away the 1000 coins of a new player and the 49 carrots left after one bet, so
            // that only the winnings remain.
            int coins = Game.GetCoins() - 1000,
                carrots = Game.getCarrots() - 49;
            // The second spin cost another carrot. With a raid win of 10, the balance is 50 - 1 +
            // 10 - 1 = 58, which gives 9 and, with this correction, 10.
            if (leaving == Leaving.SpinsOn)
                carrots++;
            // A lost star win would show as 0 coins and one credited twice as 1600; neither
            // matches 800. Wins with several possible amounts list them or give a range.
            Assert.True(
                (type, coins, carrots)
                    is
                        (Type.TripleGolds, 500 or 1000, 0)
                        or
                        (Type.TripleStar, 800, 0)
                        or
                        (Type.TripleEnergy, 0, 10)
                        or
                        (Type.TripleRaid, 0, 4 or 10 or 20)
                        or
                        (Type.TripleAttack, >= 100 and <= 1700, 0),
                $"{coins} coins, {carrots} carrots"
            );
        }
    }

    [Theory]
    [InlineData(.1f, false, false)]
    [InlineData(.5f, false, false)]
    [InlineData(1.5f, false, true)]
    [InlineData(1.5f, true, true)]
    public void Holding_the_spin_button_for_a_second_starts_automatic_spins_until_the_next_tap(float held, bool manualStop, bool auto)
    {
        using var host = Start();
        Force(Type.NoWins);
        Slot.settings.manualStop = manualStop;
        var button = Host.Middle(host.Find("Spin")!);
        host.Down(button).Step(held).Up(button).Step();
        // However long the button was held, one bet has been paid at this point; only the
        // automatic mode differs.
        Assert.Equal((49, auto), (Game.getCarrots(), Slot.controls.Auto));
        host.Step(12);
        // Further bets within these 12 seconds can come only from automatic spins, as nobody
        // touches the button. They also go on with manual stop enabled.
        Assert.Equal(auto, Game.getCarrots() < 49);
        if (!auto)
            return;

        // The tap has to fall into a running spin. Its bet is already paid, so an unchanged number
        // 12 seconds later proves that no other spin followed.
        host.StepUntil(() => Slot.CurrentState == Slot.spinState);
        int left = Game.getCarrots();
        host.Tap("Spin").Step(12);
        Assert.Equal((left, Slot.looseState), (Game.getCarrots(), Slot.CurrentState));
        Assert.Empty(host.Errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Holding_the_button_to_stop_the_machine_starts_no_automatic_spins(bool manualStop)
    {
        using var host = Start();
        Force(Type.NoWins);
        Slot.settings.manualStop = manualStop;
        var button = Host.Middle(host.Find("Spin")!);
        // The short press starts a single spin that waits for the player to stop it; the long one
        // starts automatic spins. Either way, the first spin is still running when the button is
        // pressed again.
        host.Down(button).Step(manualStop ? .5f : 1.5f).Up(button).Step(1);
        Assert.Equal((!manualStop, manualStop), (Slot.controls.Auto, Slot.WaitsForStop));
        // This press is long enough to start automatic spins on a resting machine, but here it
        // only stops the current one: no second carrot is spent.
        host.Down(button).Step(1.5f).Up(button).Step(12);
        Assert.Equal((49, false), (Game.getCarrots(), Slot.controls.Auto));
    }

    [Fact]
    public void The_map_is_hidden_behind_the_machine_and_visible_again_when_the_player_leaves()
    {
        using var game = GameHost.StartOnMap();
        game.Choose("Booth").Step(1);
        // The map remains the current scene while the machine is open, and only its opacity
        // changes.
        Assert.Equal(0, App.Scenes.Current!.Opacity);
        game.Press(Key.Escape).Step(1);
        Assert.Equal(1, App.Scenes.Current!.Opacity);
    }

    [Fact]
    public void Holding_the_spin_button_without_carrots_asks_for_only_one_spin()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        int refused = 0;
        Slot.controls.BetRefusedEvent += () => refused++;
        // Taken away only after the machine has opened, so that the bet itself is what fails.
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        var button = Host.Middle(game.Find("Spin")!);
        // Long enough for both a spin and the switch to automatic spins, each of which could ask
        // for a bet, yet only one refusal may be raised.
        game.Down(button).Step(1.5f).Up(button).Step(1);
        Assert.Equal((1, true), (refused, game.IsOpen("AskAdsPopup")));
    }

    [Fact]
    public void A_finger_that_has_moved_off_the_spin_button_starts_no_automatic_spins()
    {
        using var host = Start();
        var button = Host.Middle(host.Find("Spin")!);
        // The finger is down for 2.5 seconds in total but leaves the button after half a second,
        // and coming back must not complete the hold. It is not lifted, so the one paid carrot
        // comes from the press itself.
        host.Down(button).Step(.5f).Move(new(0, Screen.CanvasHeight / 2)).Step(1.5f).Move(button).Step(.5f);
        Assert.Equal((49, false), (Game.getCarrots(), Slot.controls.Auto));
    }

    [Fact]
    public void Minimising_the_game_while_the_spin_button_is_pressed_starts_no_spin()
    {
        using var host = Start();
        // A tenth of a second is too short for the press alone to start a spin, and minimising
        // must drop it, so the bet is still unpaid five seconds after the return.
        host.Down(Host.Middle(host.Find("Spin")!)).Step(.1f).Minimise().Restore().Step(5);
        Assert.Equal((50, Slot.iddleState), (Game.getCarrots(), Slot.CurrentState));
    }

    [Fact]
    public void The_space_bar_spins_unless_a_window_covers_the_button()
    {
        using var host = Start();
        Force(Type.NoWins);
        var window = App.Root.Add(new ScreenOverlay());
        host.Press(Key.Space).Step(1);
        Assert.Equal(50, Game.getCarrots());
        window.Destroy();
        host.Press(Key.Space).Step(12);
        Assert.Equal(49, Game.getCarrots());
    }

    [Fact]
    public void Without_enough_carrots_no_spin_starts_and_automatic_spins_end()
    {
        using var host = Start();
        Force(Type.NoWins);
        // Leaves one carrot, enough for the first automatic spin but not for the second.
        Game.AddRewardCarrots(-49, ignoreSave: true);
        int refused = 0;
        Slot.controls.BetRefusedEvent += () => refused++;
        Slot.controls.SetAutoSpinsMode();
        // Starts the spin through the state machine without the button, as automatic mode is
        // already set.
        Slot.ChangeState(Slot.preSpinState);
        host.Step(12);
        // The refused second spin raises the event once, ends automatic mode and leaves the
        // machine idle. It counts as a lack of carrots, not as a spin.
        Assert.Equal((0, 1, false, Slot.iddleState), (Game.getCarrots(), refused, Slot.controls.Auto, Slot.CurrentState));
        Assert.Equal((1, 1), (MachineStatistics.Instance.slotMachine.spin, MachineStatistics.Instance.slotMachine.lackCarrotsCount));
    }

    [Fact]
    public void Machine_statistics_are_kept_and_those_of_the_session_reset_except_for_the_winning_streak()
    {
        using (var host = Start())
        {
            Force(Type.TripleStar);
            MachineStatistics.Instance.OnWakeUpMachine();
            MachineStatistics.Instance.OnSpinWinCoin(5);
            // The machine is in use for 60 and then 30 seconds, which makes the 90 expected below.
            // Minimising in between must neither lose the first part nor count it twice.
            host.Tap("Spin").Step(60).Minimise().Restore().Step(30).Minimise().Close();
        }
        using (Start(hoursLater: 1))
        {
            SSlotMachine ever = MachineStatistics.Instance.slotMachine,
                session = MachineStatistics.Instance.slotMachineCurrentSession;
            Assert.Equal((1, 1, 1, 90), (ever.spin, ever.heartx3, ever.machWakeupCount, ever.session));
            Assert.Equal((0, 0, 0, 0), (session.spin, session.heartx3, session.machWakeupCount, session.session));
            Assert.Equal((1, 1), (ever.sschainWin, session.sschainWin));
            Assert.Equal(1, Game.GetSpinCount());
        }
    }

    [Fact]
    public void Free_spins_cost_nothing_run_automatically_and_survive_a_restart()
    {
        using (var host = Start())
        {
            Force(Type.NoWins);
            // With no carrots left, only the free spins can pay.
            Game.AddRewardCarrots(-50, ignoreSave: true);
            Slot.controls.AddFreeSpins(3);
            // Closing right after the tap shows that a free spin is used up when it starts: two of
            // three remain after the restart.
            host.Tap("Spin").Close();
        }
        using (var host = Start(hoursLater: 1))
        {
            Force(Type.NoWins);
            Assert.Equal(2, Slot.controls.FreeSpins);
            // One tap has to be enough for both remaining spins, which run one after the other
            // within these 15 seconds.
            host.Tap("Spin").Step(15);
            Assert.Equal((0, 0, Slot.looseState), (Game.getCarrots(), Slot.controls.FreeSpins, Slot.CurrentState));
        }
    }

    [Theory]
    [InlineData(Type.NoWins)]
    [InlineData(Type.TripleRaid)]
    public void The_reels_stop_one_after_another_and_each_comes_to_rest_shortly_after_reaching_its_stop(Type type)
    {
        using var host = Start();
        Force(type);
        host.Tap("Spin");
        // Copied into an array of its own right after the tap, when the result is already drawn
        // although the reels have only begun to turn.
        int[] stops = [.. Slot.DdaController.randSymb];
        double[] reached = new double[3],
            rests = new double[3];
        Slot.ReelStopEvent += reel => reached[reel] = App.Clock.Now;
        while (Slot.CurrentState == Slot.spinState)
        {
            host.Step();
            for (int i = 0; i < 3; i++)
            {
                // How far the reel is past its stop. Once the stop has been reported, it may
                // overshoot by up to .3 of a position before it swings back.
                float beyond = Slot.slotGroupsBeh[i].Position - stops[i];
                if (reached[i] > 0)
                    Assert.InRange(beyond, -.05f, .3f);
                // Keeps the last moment at which the reel was off its stop. The comparison is
                // exact, so the reel has to settle precisely on the position. If it reports its
                // stop at 2.0 and is last seen off it at 2.2, it took .2 seconds, within the range
                // below.
                if (beyond != 0)
                    rests[i] = App.Clock.Now;
            }
        }
        for (int i = 0; i < 3; i++)
            Assert.InRange(rests[i] - reached[i], .1, .3);
        Assert.True(reached[1] - reached[0] > .25 && reached[2] - reached[1] > .25, string.Join(" ", reached));
    }

    [Theory]
    [InlineData(Type.NoWins, .3f)]
    // After 3.3 seconds, the last reel turns slowly.
    [InlineData(Type.TripleRaid, 3.3f)]
    public void A_tap_stops_the_reels_early_without_changing_the_result(Type type, float after)
    {
        using var host = Start();
        Force(type);
        double begin = App.Clock.Now;
        host.Tap("Spin").Step(after).Tap("Spin");
        var order = new List<int>();
        // Added after the second tap, so only reels stopped by it are recorded. In the raid case
        // the first two already stand, which leaves reel 2 alone.
        Slot.ReelStopEvent += order.Add;
        host.StepUntil(() => Slot.CurrentState != Slot.spinState);
        Assert.Equal(type == Type.NoWins ? [0, 1, 2] : [2], order);
        Assert.Equal(Slot.DdaController.randSymb, Slot.slotGroupsBeh.Select(reel => reel.CurrOrderPosition));
        if (type == Type.NoWins)
            host.Tap("Spin");
        Assert.Equal(type == Type.NoWins ? 48 : 49, Game.getCarrots());
        // Without a win the limit is .3 + .9 = 1.2 seconds, and that includes the tap that starts
        // the next spin.
        Assert.InRange(App.Clock.Now - begin, 0, after + .9);
        if (type != Type.NoWins)
            return;
        // The tap does not speed up the next spin, which has just begun.
        host.Step(1);
        Assert.All(Slot.slotGroupsBeh, reel => Assert.True(reel.IsTurning));
    }

    [Fact]
    public void A_player_who_left_during_a_spin_returns_to_reels_that_stand_at_its_result()
    {
        using var host = Start();
        // The reels now wait for a tap, and none follows, so only leaving the machine can have
        // brought them to their result.
        GameController.PlayerStopsReels = true;
        host.Tap("Spin").Step(1);
        var machine = host.Find("Slot")!;
        machine.Active = false;
        host.Step(1);
        machine.Active = true;
        host.Step(1);
        // Any result will do here, as the positions are compared with the stops drawn for this
        // very spin.
        Assert.Equal(Slot.DdaController.randSymb.Select(stop => (float)stop), Slot.slotGroupsBeh.Select(reel => reel.Position));
        Assert.False(Slot.CanStop);
    }

    [Theory]
    [InlineData(Symbols.Gold, 1.1f, false, true)]
    [InlineData(Symbols.Gold, 1.1f, true, false)]
    [InlineData(Symbols.Star, 2, false, false)]
    public void A_tap_during_a_win_spins_again_but_during_a_great_win_or_automatic_spins_it_only_shows_the_total(
        Symbols symbol,
        float after,
        bool isAuto,
        bool spinsOn
    )
    {
        using var host = Start();
        DdaController.ForcedSymbol = symbol;
        host.Tap("Spin");
        // Set only after the tap, so that the spin itself is started in the same way in all three
        // cases.
        if (isAuto)
            Slot.controls.SetAutoSpinsMode();
        host.StepUntil(() => Slot.CurrentState == Slot.winState);
        host.Step(after).Tap("Spin").Step();
        // A new spin costs a second carrot (48). Otherwise the tap moves the machine on to the
        // state after the win, with the bet still at one.
        Assert.Equal((spinsOn ? Slot.spinState : Slot.freeInputWinState, spinsOn ? 48 : 49), (Slot.CurrentState, Game.getCarrots()));
    }

    [Fact]
    public void Symbols_are_blurred_only_while_their_reel_spins()
    {
        using var host = Start();
        var view = App.Root.Add(new ReelView(Slot.slotGroupsBeh[0], new ReelGrid(3, 3)));
        Force(Type.TripleRaid);
        host.Tap("Spin");
        var seen = new List<bool>();
        while (Slot.CurrentState == Slot.spinState)
        {
            bool blurred = view.SymbolAt(1).IsBlurred;
            // Records changes only. An empty list counts as sharp, so the sharp symbols before the
            // blur are not added and one blur yields exactly true, false.
            if (seen.LastOrDefault() != blurred)
                seen.Add(blurred);
            host.Step();
        }
        Assert.Equal([true, false], seen);
        // The forced symbol stands in the middle row, between its neighbours on the strip.
        Assert.Equal([Symbols.Gold, Symbols.Raid, Symbols.Bag], Enumerable.Range(0, 3).Select(row => view.SymbolAt(row).ID));
    }

    [Fact]
    public void With_manual_stop_the_reels_spin_until_a_tap_and_then_stop_one_after_another()
    {
        using var host = Start();
        GameController.PlayerStopsReels = true;
        Force(Type.NoWins);
        // Far longer than a spin takes by itself, so the reels are really waiting for the player.
        host.Tap("Spin").Step(20);
        Assert.Equal((Slot.spinState, true), (Slot.CurrentState, Slot.WaitsForStop));
        host.Tap("Spin").Step(.4f);
        Assert.Equal([false, true, true], Slot.slotGroupsBeh.Select(reel => reel.IsTurning));
        host.Step(8);
        Assert.NotEqual(Slot.spinState, Slot.CurrentState);
        Assert.Equal(Slot.DdaController.randSymb, Slot.slotGroupsBeh.Select(reel => reel.CurrOrderPosition));
    }
}
