/*
 * Checks that the chosen slot machine is the one that opens, and that the choice, free spins,
 * symbol counts and level progress survive a switch, a restart or a crash. Most tests call Start,
 * which prepares a save with the wanted number of opened fairs, and then Play, which enters the
 * booth and returns the number of reels. That number tells the machines apart: three reels for the
 * usual one, five for the grand one. Games started on the same folder continue the same save, so
 * the order of the sessions within a test matters. The last tests compare payouts and check wilds.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Slot.Wins;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Slot;

/// <summary>From the second fair on, the player switches between slot machines with a sign at the booth.</summary>
public sealed class MachineChoiceTests : FolderTest
{
    /// <summary>
    /// These are the keys that SlotMachines.Choose and SlotMachineSettings.Of take. The grand
    /// machine's key is also the name of its settings file in a content bundle.
    /// </summary>
    const string Usual = "SlotMachineSettings",
        Grand = "GrandMachine";

    /// <summary>
    /// The symbol counter registered in the test of collected symbols gets a reference to this
    /// field, so spins raise it directly and the test only reads it.
    /// </summary>
    int pending;

    [Fact]
    public void The_machine_sign_appears_with_the_second_fair_and_the_choice_is_kept_after_a_restart()
    {
        // With one fair the sign must be absent. This session also leaves a save with one opened
        // fair, which the next Start has to raise to two.
        using (var game = Start(fairs: 1))
            Assert.Null(game.Find(MachineSign.ObjectName));
        using (var game = Start(fairs: 2))
        {
            Assert.Equal(3, Play(game));
            game.Press(Key.Escape).Step(1);
            // The switch also works if the player enters at once, before the other machine has been built.
            game.Choose(MachineSign.ObjectName);
            Assert.Equal(5, Play(game));
            Assert.Empty(game.Errors);
        }
        // Start finds two fairs in the save and changes nothing, so the five reels can only come
        // from the choice saved by the session before.
        using (var game = Start(fairs: 2))
        {
            Assert.Equal(5, Play(game));
            game.Press(Key.Escape).Step(1);
            // The number of machines may grow, so the test does not fix where three taps lead. It
            // only demands that the machine that opens has as many reels as the chosen settings.
            for (int i = 0; i < 3; i++)
                game.Tap(MachineSign.ObjectName);
            game.Step(1);
            Assert.Equal(SlotMachines.ChosenSettings.strips.Length, Play(game));
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void A_player_whose_chosen_machine_is_no_longer_offered_plays_at_the_usual_one_and_can_choose_another()
    {
        using (Start(fairs: 2))
        {
            // A machine of a content bundle that the server has removed.
            StorageController.Part<SlotsDataLT>().machine = "SnowMachine";
            StorageController.Instance.SaveAll();
        }
        // The new session knows no machine of the saved name, so the booth must fall back to the
        // three reels of the usual one, and one use of the sign must still lead on to the grand
        // one.
        using var game = Start(fairs: 2);
        Assert.Equal(3, Play(game));
        game.Press(Key.Escape).Step(1);
        game.Choose(MachineSign.ObjectName);
        Assert.Equal(5, Play(game));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void After_a_switch_to_another_save_the_player_plays_at_the_machine_chosen_there()
    {
        using var game = Start(fairs: 2);
        SlotMachines.Choose(Grand);
        // The copy is made through JSON while the grand machine is chosen. The next choice changes
        // only the running save, so the two saves now differ in their machine.
        var other = FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}");
        SlotMachines.Choose(Usual);
        game.Step(1);
        Assert.Equal(3, Play(game));
        game.Press(Key.Escape).Step(1);
        GameServer.SwitchToSave(other);
        // The map has to be visible again after the switch, because Play enters the booth from
        // there.
        game.WaitFor(() => UIGameWindow.IsMapVisible).Step(1);
        Assert.Equal(5, Play(game));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_machine_sign_is_announced_only_once()
    {
        // This session only writes the save with three fairs. It does not ask for greetings, so
        // the announcement is left for the first visit below.
        using (var game = GameHost.StartOnMap(folder))
            Open(fairs: 3);
        for (int visit = 0; visit < 2; visit++)
        {
            using var game = GameHost.StartOnMap(folder, greets: true);
            bool isTold = false;
            // 300 steps of 0.1 seconds watch the screen for 30 seconds. The label is searched
            // after each step and the result accumulated, because a tooltip may be gone again by
            // the end.
            for (int i = 0; i < 300; i++)
            {
                game.Step(.1f);
                isTold |= App.Root.GetAllInChildren<Label>().Exists(label => label.Text == Language.Get("Tooltip.Machines"));
            }
            Assert.Equal(visit == 0, isTold);
        }
    }

    [Fact]
    public void Free_spins_stay_with_their_machine_after_a_switch_to_another_and_after_a_crash()
    {
        using (var game = Start(fairs: 3))
        {
            // The part is fetched after the choice, so the three free spins, with a line bet of 4
            // on 2 lines, are written for the grand machine.
            SlotMachines.Choose(Grand);
            var data = StorageController.Part<SlotsDataLT>();
            (data.freeSpins, data.lineBet, data.selectedLines) = (3, 4, 2);
            SlotMachines.Choose(Usual);
            game.Step(1);
            Play(game);
            int carrots = GameHost.Game.getCarrots();
            SlotController.Instance.Spin_Click();
            // The usual machine must know nothing of those free spins: its spin costs one carrot.
            Assert.Equal((carrots - 1, false), (GameHost.Game.getCarrots(), SlotController.Instance.controls.HasFreeSpin));
            game.Step(20);
            game.Press(Key.Escape).Step(1);
            SlotMachines.Choose(Grand);
            game.Step(1);
            Play(game);
            // This spin uses one of the three free spins. A single step lets it begin, and the
            // copied save then shows the state in the middle of it.
            SlotController.Instance.Spin_Click();
            game.Step();
            // The game crashes during a free spin.
            using var killed = GameHost.StartOnMap(CopyAfterKill(folder));
            UIMainController.Window<UISlotMachinePopup>();
            var controls = SlotController.Instance.controls;
            // Two of three free spins are left, and the bet is still 4 on each of 2 lines, so 8 in
            // total.
            Assert.Equal((2, 8), (controls.FreeSpins, controls.TotalBet));
        }
    }

    [Fact]
    public void Collected_symbols_and_level_progress_carry_over_to_the_other_machine()
    {
        using var game = Start(fairs: 3);
        MachineStatistics.Instance.SymbolCounters.Add(new(() => Symbols.Gold, () => ref pending) { Icon = () => "icons/coins" });
        // Spins are repeated until a symbol is counted, which may take many, so the balance must
        // not run out.
        GameHost.Game.AddRewardCarrots(1000, ignoreSave: true);
        int collected = 0;
        foreach (string machine in new[] { Usual, Grand, Usual })
        {
            SlotMachines.Choose(machine);
            game.Step(1);
            Play(game);
            float before = StorageController.Part<SlotsDataLT>().levelPoints;
            // The count reached at the previous machine must be unchanged on arrival: 0 at first,
            // then whatever the last loop left.
            Assert.Equal(collected, pending);
            // The loop ends with the first spin that raises the counter, however many spins that
            // takes.
            while (pending == collected)
            {
                SlotController.Instance.Spin_Click();
                game.Step(.1f);
            }
            collected = pending;
            Assert.True(StorageController.Part<SlotsDataLT>().levelPoints > before);
            // The player leaves during a spin, and its coins arrive later.
            game.Press(Key.Escape).Step(1);
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_content_bundle_can_change_some_values_of_a_machine_and_add_another_machine()
    {
        using var game = GameHost.StartOnMap(folder);
        AssetBundlesLoader.Instance.AddLoadedBundle(
            "season",
            Bundles.Of(
                ("settings/GrandMachine.json", """{"energyCarrots":70}"""),
                ("settings/SnowMachine.json", """{"maxLineBet":2}"""),
                ("settings/SlotMachines.json", """{"SnowMachine":{}}""")
            )
        );
        var grand = SlotMachineSettings.Of(Grand);
        // The bundle names only energyCarrots for the grand machine. That value becomes 70, while
        // the five strips must stay as they were.
        Assert.Equal((70, 5), (grand.energyCarrots, grand.strips.Length));
        // The added machine has a single line, and the player can raise the bet on it.
        SlotMachines.Choose("SnowMachine");
        Play(game);
        game.Tap(game.Find("Bet")!.Find("More")!);
        Assert.Equal(2, SlotController.Instance.controls.TotalBet);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_carrot_wins_the_same_on_average_at_every_machine()
    {
        using var host = new Host(GameController.EnsureCreated);
        // The usual machine is the yardstick. The large sample keeps chance well below the
        // tolerance of 10% used below.
        var usual = PayoutSimulation.Simulate(SlotMachineSettings.Default, 300_000);
        foreach (string machine in SlotMachines.Current.Keys.Except([Usual]))
        {
            var settings = SlotMachineSettings.Of(machine);
            // Betting on all lines and on a single one must be worth the same per carrot, so that
            // neither is the better choice.
            foreach (int lines in new[] { settings.CreateLines().Length, 1 })
            {
                var figures = PayoutSimulation.Simulate(settings, 300_000, lines);
                Same("coins", usual.CoinsPerCarrot, figures.CoinsPerCarrot);
                foreach (var symbol in new[] { Symbols.Gold, Symbols.Star, Symbols.Energy, Symbols.Defense, Symbols.End })
                    Same(symbol.ToString(), usual.CountedPerCarrot(symbol), figures.CountedPerCarrot(symbol));

                // Compares by ratio: 210 found for 200 expected is off by .05 and passes, 225 is
                // off by .125 and fails. An expected value of 0 fails too, as the quotient is then
                // infinite or not a number.
                void Same(string what, double expected, double found) =>
                    Assert.True(Math.Abs(found / expected - 1) < .1, $"{machine}, {lines} lines: {what} {found:0.000}, not {expected:0.000}");
            }
        }
    }

    [Fact]
    public void A_wild_completes_lines_on_its_reel_and_covers_it_until_the_next_spin()
    {
        using var game = Start(fairs: 3);
        var settings = SlotMachineSettings.Of(Grand);
        // Every spin gets a wild. The settings are changed before the machine is opened, so that
        // it is built with them.
        settings.wildShare = 1;
        // Without a wild, the middle reel never shows the symbol of the reels before it.
        settings.strips = [.. Enumerable.Range(0, 5).Select(reel => (Symbols[])[reel is 0 or 1 ? Symbols.Raid : (Symbols)reel])];
        SlotMachines.Choose(Grand);
        var wins = new WinController(settings, settings.CreateReels());
        // Each strip holds a single symbol, so 0 is the stop for every reel. The first two reels
        // show Raid and the third breaks the row, until the wild on reel 2 completes it.
        wins.SearchWinSymbols([0, 0, 0, 0, 0]);
        Assert.DoesNotContain(wins.Wins, win => win.WinEvent == Symbols.Raid);
        wins.SearchWinSymbols([0, 0, 0, 0, 0], wildReel: 2);
        Assert.Equal(5, wins.Wins.Count(win => win.WinEvent == Symbols.Raid));

        Play(game);
        // Play has emptied the pay table, so the paying line must be added after it. Any on the
        // last two reels makes three Raids enough.
        settings.payTable = [new() { line = [Symbols.Raid, Symbols.Raid, Symbols.Raid, Symbols.Any, Symbols.Any], pay = 1 }];
        // The second round shows that the wild of the first spin is gone half a second into the
        // next one, and that exactly one is there again at its end.
        for (int spin = 0; spin < 2; spin++)
        {
            SlotController.Instance.Spin_Click();
            game.Step(.5f);
            Assert.Empty(App.Root.GetAllInChildren<ExpandingWildSymbol>());
            game.Step(6);
            Assert.Single(App.Root.GetAllInChildren<ExpandingWildSymbol>());
            Assert.Equal(5, SlotController.Instance.winController.Wins.Count(win => win.Pay == 1));
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Returns a game on the map with this number of opened fairs. If the save has another number,
    /// it is changed and the game restarted, so that the map is built from the new save. A save
    /// that already fits is left alone, which keeps a machine chosen earlier in the test.
    /// </summary>
    GameHost Start(int fairs)
    {
        var game = GameHost.StartOnMap(folder);
        if (StorageController.Part<TravelData>().opened == fairs)
            return game;
        Open(fairs);
        game.Dispose();
        return GameHost.StartOnMap(folder);
    }

    /// <summary>
    /// Needs a running game, whose storage it changes and saves at once. Both the level and the
    /// highest level are set to 2, so they agree.
    /// </summary>
    static void Open(int fairs)
    {
        StorageController.Part<TravelData>().opened = fairs;
        StorageController.Progress.HighestLevel = StorageController.Progress.Level = 2;
        StorageController.Instance.SaveAll();
    }

    /// <returns>The number of reels of the machine.</returns>
    static int Play(GameHost game)
    {
        game.Choose("Booth");
        var slot = SlotController.Instance;
        // Removes these wins, because they could open a mini-game by chance.
        (slot.settings.payTable, slot.settings.scatterPays.use) = ([], false);
        return slot.slotGroupsBeh.Length;
    }
}
