/*
 * Checks that a mini-game opened by a spin pays its prize once, whether the player finishes it,
 * backs out or quits, and that the machine then goes on. Start runs a host on the folder of the
 * test, and OpenMiniGame adds a SlotController to it, forces an outcome and waits for the window.
 * A second host on the same folder shows what was really saved. The last test uses the complete
 * game with its map instead.
 */
using Hopreel.Game;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;
using Type = Hopreel.Game.Slot.Rules.DdaController.DDAPresetTaskType;

namespace Hopreel.Tests.Game.Slot;

public sealed class MiniGameTests : FolderTest
{
    /// <summary>
    /// A later start time lets a second host on the same folder act as a return of the player some
    /// hours later.
    /// </summary>
    Host Start(int hoursLater = 0)
    {
        var host = new Host(
            () =>
            {
                HopreelGame.Register();
                GameController.CreateInstance(keepAcrossScenes: true);
            },
            folder,
            settings => settings with { StartTime = settings.StartTime.AddHours(hoursLater) }
        );
        return host.Step();
    }

    /// <summary>
    /// The controller needs one step in the scene before it can be set up. With EnableDDA off, the
    /// given type decides the spin, so the window is sure to come. Settings of the machine must be
    /// changed before this call.
    /// </summary>
    static Host OpenMiniGame(Host host, Type type, string window)
    {
        var slot = new SlotController();
        App.Root.Insert(0, new SceneObject("Slot") { Components = [slot] });
        host.Step();
        slot.DdaController.EnableDDA = false;
        slot.DdaController.dDAPresetTaskType = type;
        slot.Spin_Click();
        host.StepUntil(() => host.Find(window) != null);
        return host.Step(1);
    }

    /// <summary>
    /// ToTheEnd makes the picks and continues, Back presses Escape without a pick, Quit closes the
    /// game with the window untouched, and QuitAfterPick closes it after one pick.
    /// </summary>
    public enum Play
    {
        ToTheEnd,
        Back,
        Quit,
        QuitAfterPick,
    }

    [Theory]
    [InlineData(Type.TripleRaid, "SLRaidPopup", "Rabbit", Play.ToTheEnd)]
    [InlineData(Type.TripleRaid, "SLRaidPopup", "Rabbit", Play.Back)]
    [InlineData(Type.TripleDefense, "SLRaidPopup", "Rabbit", Play.Quit)]
    [InlineData(Type.TripleRaid, "SLRaidPopup", "Rabbit", Play.QuitAfterPick)]
    [InlineData(Type.TripleAttack, "SLAttackPopup", "Machine", Play.ToTheEnd)]
    [InlineData(Type.TripleAttack, "SLAttackPopup", "Machine", Play.Back)]
    [InlineData(Type.TripleAttack, "SLAttackPopup", "Machine", Play.QuitAfterPick)]
    public void A_mini_game_pays_once_however_it_ends_and_the_machine_goes_on(Type type, string window, string target, Play play)
    {
        // Stays null unless the game is played to the end, as only then does the player see a
        // result to compare with the balance.
        int? shown = null;
        using (var host = OpenMiniGame(Start(), type, window))
        {
            var slot = SlotController.Instance;
            Assert.True(slot.SlotEvents.MiniGameStarted);
            Assert.Equal(slot.winState, slot.CurrentState);
            if (play is Play.ToTheEnd or Play.QuitAfterPick)
                host.Tap($"{target} 1");
            // The candy machine game takes three picks: Machine 1 was tapped above, and 0 and 3
            // follow.
            if (play == Play.ToTheEnd && type == Type.TripleAttack)
            {
                host.Tap("Machine 0").Tap("Machine 3").Step(3);
                // The balance changes only later, when the machine celebrates the win.
                Assert.Equal(1000, GameController.Instance.GetCoins());
            }
            if (play == Play.ToTheEnd)
                shown = type == Type.TripleAttack ? Amounts(host, "Spoons").Sum() : Amounts(host.Step(2.7f), "Table")[0];
            // No question mark may remain, so the table must also have revealed the amounts that
            // were not picked.
            if (play == Play.ToTheEnd)
                Assert.DoesNotContain(host.Find("Table")!.GetAllInChildren<Label>(), label => label.Text == "?");
            if (play == Play.Back)
                host.Press(Key.Escape);
            if (play is Play.ToTheEnd or Play.Back)
            {
                if (host.Find("Continue") != null)
                    host.Tap("Continue");
                host.Step(8);
                Assert.False(slot.SlotEvents.MiniGameStarted);
                Assert.Equal(slot.freeInputWinState, slot.CurrentState);
                if (shown != null)
                    Assert.Equal(shown, slot.MPlayer.WinCoins + slot.MPlayer.WinCarrots);
            }
            // In the two quitting cases the mini-game is still open here, so its prize must reach
            // the save without the window ever finishing.
            host.Close();
            Assert.Empty(host.Errors);
        }
        using (Start(hoursLater: 1))
        {
            // A new player has 1000 coins and 50 carrots, and the spin costs one carrot. What
            // remains after subtracting 1000 and 49 is the prize alone.
            int coins = GameController.Instance.GetCoins() - 1000,
                carrots = GameController.Instance.getCarrots() - 49;
            // A lost prize gives 0 and fails in either branch. A rabbit's 4 carrots paid twice
            // would give 8, which is not in the list either.
            if (type == Type.TripleAttack)
                Assert.True((coins, carrots) is (>= 100 and <= 1700, 0), $"{coins} coins, {carrots} carrots");
            else
                Assert.True((coins, carrots) is (0, 4 or 10 or 20), $"{coins} coins, {carrots} carrots");
            if (shown != null)
                Assert.Equal(shown, coins + carrots);
            var statistics = MachineStatistics.Instance;
            Assert.Equal((coins, Math.Max(0, carrots)), (statistics.CoinsWon, statistics.slotMachine.carrotsGift));
        }
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Two_winning_lines_open_their_mini_games_one_after_another_and_the_machine_goes_on(bool tapsInBetween)
    {
        using var host = Start();
        // Both lines run through the middle row, so one triple wins twice. With 5 carrots behind
        // every rabbit, each prize is known in advance.
        SlotMachineSettings.Default.paylines =
        [
            [1, 1, 1],
            [1, 1, 1],
        ];
        SlotMachineSettings.Default.raidCarrots = [5, 5, 5];
        OpenMiniGame(host, Type.TripleRaid, "SLRaidPopup");
        host.Press(Key.Escape).Step(.5f);
        // Two lines cost 2 carrots and the first game has paid 5, so 53 are left. The second game
        // has not opened yet.
        Assert.Equal((50 - 2 + 5, false), (GameController.Instance.getCarrots(), SlotController.Instance.SlotEvents.MiniGameStarted));
        // A press of the spin button in this gap must neither start a spin nor swallow the second
        // game.
        if (tapsInBetween)
            SlotController.Instance.Spin_Click();
        host.Step(2).Press(Key.Escape).Step(3);
        // 50 - 2 + 5 + 5 = 58 carrots: both games have paid, and no further spin was charged.
        Assert.Equal((50 - 2 + 10, SlotController.Instance.freeInputWinState), (GameController.Instance.getCarrots(), SlotController.Instance.CurrentState));
    }

    [Fact]
    public void If_the_player_hesitates_a_hand_points_at_a_candy_machine_that_is_left()
    {
        using var host = OpenMiniGame(Start(), Type.TripleAttack, "SLAttackPopup");
        for (int machine = 0; machine < 3; machine++)
        {
            // The hand comes only after some waiting. It points at machine 0, then 1, then 2, as
            // each opened one drops out, and every tap must remove it.
            host.StepUntil(() => host.Find("hand") != null);
            Assert.Equal(host.Find($"Machine {machine}")!.Parent!.X, host.Find("hand")!.X);
            host.Tap($"Machine {machine}").Step(1);
            Assert.Null(host.Find("hand"));
        }
    }

    [Fact]
    public void Escape_closes_the_rabbit_game_once_its_result_is_shown()
    {
        using var host = OpenMiniGame(Start(), Type.TripleRaid, "SLRaidPopup");
        // One second after the pick the result is not yet shown, so this Escape must have no
        // effect. Only the second one, when Continue is there, may close the window.
        host.Tap("Rabbit 0").Step(1).Press(Key.Escape).Step(.5f);
        Assert.NotNull(host.Find("Rabbit 0"));
        host.StepUntil(() => host.Find("Continue") != null).Press(Key.Escape).Step(.5f);
        Assert.Null(host.Find("Rabbit 0"));
    }

    [Fact]
    public void No_mini_game_opens_in_front_of_the_map_if_the_player_leaves_the_machine_just_before()
    {
        using var game = GameHost.StartOnMap();
        DdaController.ForcedSymbol = Symbols.Raid;
        UIMainController.Open<UISlotMachinePopup>();
        var slot = SlotController.Instance;
        // Escape falls between the start of the win state and the opening of the mini-game. The
        // three seconds after it give a late window time to appear.
        game.Step(1).Tap("Spin").StepUntil(() => slot.CurrentState == slot.winState).Step(.7f).Press(Key.Escape).Step(3);
        Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        // More than the initial 50 carrots means that the prize was paid although its game never
        // opened.
        Assert.True(GameHost.Game.getCarrots() > 50);
    }

    // The amounts that the player sees at this place.
    static int[] Amounts(Host host, string place) =>
        [.. host.Find(place)!.GetAllInChildren<Label>().Select(label => int.TryParse(label.Text, out int amount) ? amount : 0).Where(amount => amount > 0)];
}
