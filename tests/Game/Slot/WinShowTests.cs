/*
 * Checks how the machine presents a win: animations, suspense, panel texts, celebrations and mini
 * games, and how taps or closing the window cut them short. The tests open the machine in a
 * simulated game, fix the result through a preset type or a forced symbol, and step until a state,
 * event or popup is reached. From there, short steps lead to the moment under test. Two tests do
 * without a game and drive the cabinet directly. Leftovers gathers what a finished win must have
 * removed.
 */
using Hopreel.Game;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Slot.Wins;
using Type = Hopreel.Game.Slot.Rules.DdaController.DDAPresetTaskType;

namespace Hopreel.Tests.Game.Slot;

public sealed class WinShowTests
{
    /// <summary>Stands for the moment before the win, when the last reel turns slowly to build up suspense.</summary>
    const float BeforeTheWin = -1;

    public enum Ending
    {
        SpinsOn,
        Closes,
    }

    /// <summary>
    /// Gives 20 cases: three wins interrupted by a new spin at six moments (3 × 6 = 18), and two in
    /// which the window is closed.
    /// </summary>
    public static TheoryData<Type, Ending, float> Interruptions()
    {
        var cases = new TheoryData<Type, Ending, float>();
        foreach (var type in new[] { Type.MoreSmallGolds, Type.TripleGolds, Type.TripleStar })
        // In seconds: as the reels stop, while the symbols are animated, while the coins are counted and rain down, and long after.
        foreach (float after in new[] { 0, .12f, .5f, 1.3f, 2.9f, 6 })
            cases.Add(type, Ending.SpinsOn, after);
        cases.Add(Type.TripleGolds, Ending.Closes, 1);
        cases.Add(Type.TripleStar, Ending.Closes, BeforeTheWin);
        return cases;
    }

    [Theory, MemberData(nameof(Interruptions))]
    public void Spinning_again_or_closing_the_window_ends_the_win_animation_without_leftovers(Type type, Ending ending, float after)
    {
        using var host = new Host(() => GameController.CreateInstance(keepAcrossScenes: true));
        HopreelGame.Register();
        host.Step();
        var window = UIMainController.Window<UISlotMachinePopup>();
        window.OpenPopup();
        host.Step(1);
        var (cabinet, slot) = (window.GetInChildren<SlotCabinet>()!, SlotController.Instance);
        slot.DdaController.EnableDDA = false;
        slot.DdaController.dDAPresetTaskType = type;
        host.Tap("Spin");
        if (after == BeforeTheWin)
        {
            bool hasSuspense = false;
            slot.SuspenseEvent += _ => hasSuspense = true;
            host.StepUntil(() => hasSuspense);
            host.Step(.7f);
            // Makes sure that the suspense has visibly changed the cabinet, otherwise its return
            // to normal size below would prove nothing.
            Assert.NotEqual(1, cabinet.Scale);
        }
        else
        {
            host.StepUntil(() => slot.CurrentState == slot.winState);
            // Likewise, something must be on show before its removal can be tested.
            Assert.NotEmpty(cabinet.WinShow.Children);
            host.Step(after);
        }

        // The next spin must not win, or its own animation would be taken for a leftover.
        slot.DdaController.dDAPresetTaskType = Type.NoWins;
        if (ending == Ending.SpinsOn)
        {
            // Some taps come too early, or only end the animation.
            while (slot.CurrentState != slot.spinState)
                host.Tap("Spin");
            // The celebration of a great win may still be fading out.
            Assert.DoesNotContain(Leftovers(cabinet), part => part is not Celebration);
        }
        else
        {
            window.CloseWindow();
            host.Step(1);
            window.OpenPopup();
            host.Step();
            Assert.NotEqual(Language.Get("Slot.GoodLuck"), cabinet.WinPanel.Text);
        }
        // When the window opens, the payline is shown for a moment.
        host.Step(1.5f);
        // By now a celebration must be gone as well, unlike in the check right after the new spin.
        Assert.Empty(Leftovers(cabinet));
        // The shaking and zooming of a win must end exactly where they began; only the parent may
        // be off by less than .01.
        Assert.Equal((Vector2.Zero, 1, true), (cabinet.Position, cabinet.Scale, cabinet.Parent!.Position.Length() < .01f));
        Assert.Empty(host.Errors);
    }

    [Theory]
    [InlineData("SlotMachineSettings", true)]
    [InlineData("GrandMachine", false)]
    public void The_last_reel_slows_down_only_if_a_line_reward_depends_on_it(string machine, bool slowsDown)
    {
        using var host = GameHost.StartOnMap(prepare: () => ResourceManager.GetGameSettings().SlotMachine = machine);
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        var slot = SlotController.Instance;
        bool hasSuspense = false;
        slot.SuspenseEvent += _ => hasSuspense = true;
        DdaController.ForcedSymbol = Symbols.Energy;
        host.Tap("Spin").StepUntil(() => slot.CurrentState == slot.winState);
        // In the win state the last reel has stopped, so an event that has not been raised by now
        // did not occur in this spin.
        Assert.Equal(slowsDown, hasSuspense);
    }

    [Fact]
    public void Only_symbols_whose_line_reward_is_undecided_blink_while_the_last_reel_slows_down()
    {
        // The middle line shows Attack. The lowest one shows Gold, which has no line reward. The highest one shows Star, but is not played.
        using var host = GameHost.StartOnMap(prepare: () =>
            SlotMachineSettings.Default.paylines = [
                [1, 1, 1],
                [0, 0, 0],
                [2, 2, 2],
            ]
        );
        var window = UIMainController.Window<UISlotMachinePopup>();
        window.OpenPopup();
        host.Step(1);
        var slot = SlotController.Instance;
        // Plays the first two lines of the list, the middle and the lowest one, and leaves out the
        // third.
        slot.controls.SelectedLinesCount = 2;
        bool hasSuspense = false;
        slot.SuspenseEvent += _ => hasSuspense = true;
        DdaController.ForcedSymbol = Symbols.Attack;
        host.Tap("Spin").StepUntil(() => hasSuspense);
        // The two reels that already stand contribute one Attack symbol each. Counting the gold
        // line, too, would give four.
        Assert.Equal(2, window.GetInChildren<SlotCabinet>()!.WinShow.Children.Count);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_win_is_not_shown_before_the_player_has_closed_the_window_in_front_of_the_machine(bool haveReelsStopped)
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        DdaController.ForcedSymbol = Symbols.Raid;
        host.Step(1).Tap("Spin").Step(1);
        // Covers both moments at which the other window can open: while the reels are still
        // turning and when the win is already due.
        if (haveReelsStopped)
            host.StepUntil(() => SlotController.Instance.CurrentState == SlotController.Instance.winState);
        host.Tap("Prizes").Step(9);
        // Nine seconds are enough for the spin to end, so the raid is held back only by the open
        // window. Closing that window lets it appear.
        Assert.False(host.IsOpen("SLRaidPopup"));
        host.Press(Key.Escape).StepUntil(() => host.IsOpen("SLRaidPopup"));
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void The_panel_adds_up_the_carrots_of_all_rewards_of_a_spin_but_not_those_of_earlier_spins()
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        var slot = SlotController.Instance;
        DdaController.ForcedSymbol = Symbols.Energy;
        for (int spin = 0; spin < 2; spin++)
        {
            host.Tap("Spin").StepUntil(() => slot.CurrentState == slot.winState).Step(1);
            slot.ShowCarrots(20);
            // Both rounds expect the same sum. If the line gives 10, the panel must read 30 in the
            // second spin as well, not 60.
            Assert.Equal($"{slot.settings.energyCarrots + 20} CARROTS", App.Root.GetInChildren<WinPanel>()!.Text);
            host.StepUntil(() => !slot.ReelsSpin);
        }
    }

    [Theory, InlineData(Symbols.Raid), InlineData(Symbols.Energy)]
    public void Players_can_read_the_carrots_of_a_line_before_the_coins_of_the_same_spin_are_counted(Symbols symbol)
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        var slot = SlotController.Instance;
        (slot.settings.raidCarrots, slot.settings.energyCarrots) = ([5, 5, 5], 5);
        // Lets the same three symbols pay 50 coins on top of their 5 carrots, so that one spin
        // brings both.
        slot.settings.goldPays = new() { symbol = symbol, rows = [new() { count = 3, pay = 50 }] };
        DdaController.ForcedSymbol = symbol;
        host.Tap("Spin").StepUntil(() => slot.CurrentState == slot.winState).Step(1);
        // A raid opens its mini game first, which has to be closed before the panel can show the
        // carrots. The equal prizes make the amount independent of the choice.
        if (symbol == Symbols.Raid)
            host.Step(1).Press(Key.Escape).Step(.5f);
        var panel = App.Root.GetInChildren<WinPanel>()!;
        Assert.Equal("5 CARROTS", panel.Text);
        host.Step(1.5f);
        Assert.Equal("WIN 50", panel.Text);
    }

    [Fact]
    public void A_tap_while_the_carrots_of_a_mini_game_are_shown_does_not_skip_a_great_win_of_the_same_spin()
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        // 900 coins are enough for a great win, which follows the carrots of the raid in the same
        // spin.
        SlotController.Instance.settings.goldPays = new() { symbol = Symbols.Raid, rows = [new() { count = 3, pay = 900 }] };
        DdaController.ForcedSymbol = Symbols.Raid;
        // The last tap comes half a second after the mini game was closed, while its carrots are
        // shown. It may shorten that display, but the celebration must still follow.
        host.Tap("Spin").StepUntil(() => host.IsOpen("SLRaidPopup")).Step(1).Press(Key.Escape).Step(.5f).Tap("Spin").Step(1);
        Assert.NotNull(App.Root.GetInChildren<Celebration>());
    }

    [Fact]
    public void A_tap_ends_the_celebration_of_a_mini_game_and_the_next_tap_spins_on_while_smaller_coins_are_shown()
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        var slot = SlotController.Instance;
        (slot.settings.attackPrices, slot.settings.goldPays.symbol) = ([300, 300, 300, 300], Symbols.Attack);
        DdaController.ForcedSymbol = Symbols.Attack;
        host.Tap("Spin").StepUntil(() => host.IsOpen("SLAttackPopup")).Step(1).Press(Key.Escape).Step(1.1f);
        Assert.NotNull(App.Root.GetInChildren<Celebration>());
        // The first tap only removes the celebration. The coins of the line come next, and during
        // these the second tap may start a new spin.
        host.Tap("Spin").Step(.25f);
        Assert.Null(App.Root.GetInChildren<Celebration>());
        host.Step(.9f).Tap("Spin");
        Assert.Equal(slot.spinState, slot.CurrentState);
    }

    [Fact]
    public void Fireworks_are_shown_only_for_a_new_highest_win_of_the_visit()
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        var slot = SlotController.Instance;
        slot.DdaController.EnableDDA = false;
        slot.DdaController.dDAPresetTaskType = Type.TripleGolds;
        // With both limits at 500, the gold win is large enough for a celebration in each round,
        // so only the fireworks can differ.
        slot.settings.greatWin = slot.settings.greatestWin = 500;
        foreach (bool isFirst in new[] { true, false })
        {
            slot.Spin_Click();
            host.StepUntil(() => App.Root.GetAllInChildren<Celebration>().Any());
            Assert.Equal(isFirst, host.Find("Fireworks") != null);
            // Lets the celebration end, otherwise the next round would find the old one and check
            // too early.
            host.Step(10);
        }
    }

    [Fact]
    public void A_wild_that_covers_a_reel_is_animated_in_place_of_the_symbols_below_it()
    {
        using var host = new Host(HopreelGame.Register);
        var cabinet = App.Root.Add(new SlotCabinet(new ReelGrid(5, 4)));
        // The wild covers reel 2, the middle one of the three reels whose cells are shown next.
        cabinet.WinShow.ExpandWild(2);
        RayCaster[] cells = [.. Enumerable.Range(1, 3).Select(reel => new RayCaster(reel, 0) { ID = Symbols.Gold })];
        cabinet.WinShow.ShowCells(cells, WinStyle.Fine);
        // Two rather than three, as the symbol below the wild is left out. The jump adds two more
        // for the same reason.
        Assert.Equal(2, cabinet.GetAllInChildren<WinSymbolBehavior>().Count);
        cabinet.MakeSymbolsJump(cells);
        Assert.Equal(4, cabinet.GetAllInChildren<WinSymbolBehavior>().Count);
        cabinet.WinShow.CloseWilds();
        host.Step(1);
        Assert.Empty(cabinet.GetAllInChildren<ExpandingWildSymbol>());
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void The_coins_of_two_wins_do_not_cover_each_other()
    {
        using var host = new Host(HopreelGame.Register);
        var cabinet = App.Root.Add(new SlotCabinet(new ReelGrid(5, 3)));
        foreach (int reel in new[] { 2, 3 })
            cabinet.WinShow.ShowPay(new() { Cells = [new RayCaster(reel, 0)], Pay = 1500 });
        var pays = cabinet.WinShow.Children.OfType<Label>().ToList();
        var distance = Vector2.Abs(pays[0].Position - pays[1].Position);
        // It is enough that the labels are apart in one direction: by more than their width, or by
        // more than the height of the text.
        Assert.True(distance.X > pays[0].PreferredSize.X || distance.Y > pays[0].Style.Size);
    }

    [Fact]
    public void The_coins_of_a_win_are_shown_once_even_if_the_same_spin_brings_coins_in_a_mini_game()
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        SlotController.Instance.settings.attackPrices = [100, 100, 100, 100];
        // The forced symbol both opens the attack and pays coins as a line, so that the spin has
        // two sources of coins.
        DdaController.ForcedSymbol = SlotController.Instance.settings.goldPays.symbol = Symbols.Attack;
        host.Tap("Spin").StepUntil(() => host.IsOpen("SLAttackPopup"));
        host.Window("SLAttackPopup")!.CloseWindow();
        var show = App.Root.GetInChildren<WinShow>()!;
        host.StepUntil(() => show.Children.OfType<Label>().Any());
        // There must be a single label, and it shows the coins of the line without those of the
        // mini game.
        Assert.Equal("+500", Assert.Single(show.Children.OfType<Label>()).Text);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void The_machine_stops_celebrating_the_coins_of_a_mini_game_after_some_seconds(bool bringsMoreCoins)
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        host.Step(1);
        SlotController.Instance.settings.attackPrices = [300, 300, 300, 300];
        DdaController.ForcedSymbol = Symbols.Attack;
        if (bringsMoreCoins)
            SlotController.Instance.settings.goldPays.symbol = Symbols.Attack;
        // The five seconds in the mini game must not use up the celebration, which is still
        // expected after the window has closed.
        host.Tap("Spin").StepUntil(() => host.IsOpen("SLAttackPopup")).Step(5);
        host.Window("SLAttackPopup")!.CloseWindow();
        host.Step(1);
        Assert.Equal(BulbMood.Cheering, App.Root.GetInChildren<BulbChain>()!.Mood);
        // Seven seconds after closing, the bulbs have to be calm again, whether or not the line
        // brought coins after those of the mini game.
        host.Step(6);
        Assert.Equal(BulbMood.Calm, App.Root.GetInChildren<BulbChain>()!.Mood);
    }

    /// <summary>
    /// Searches from the parent of the cabinet, as lights, lines and celebrations may lie outside
    /// the win show. The result is a snapshot of the moment of the call.
    /// </summary>
    static IEnumerable<Component> Leftovers(SlotCabinet cabinet) =>
        [.. cabinet.WinShow.Children, .. cabinet.Parent!.GetAllInChildren<Component>().Where(part => part is WinLight or SlotLineRenderer or Celebration)];
}
