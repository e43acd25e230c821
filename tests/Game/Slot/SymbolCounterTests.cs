/*
 * Checks SymbolCounter on its own with fixed reel stops, and then its progress display at a real
 * machine. Both tests let the counter store its total in the pending field, which they can
 * therefore read and overwrite.
 */
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;

namespace Hopreel.Tests.Game.Slot;

public sealed class SymbolCounterTests : FolderTest
{
    int pending;

    [Fact]
    public void Symbols_count_only_while_the_feature_is_on_and_twice_during_double_collecting()
    {
        using var game = GameHost.StartOnMap(folder);
        bool isOn = false;
        var counter = new SymbolCounter(() => Symbols.Energy, () => ref pending) { Icon = () => "", IsOn = () => isOn };
        var wins = new WinController(SlotMachineSettings.Default, SlotMachineSettings.Default.CreateReels());
        // Energy on the middle row of two reels, and above it on the third.
        wins.SearchWinSymbols([4, 4, 3]);

        counter.CountSpin(wins);
        Assert.Equal(0, counter.PendingCount);
        isOn = true;
        counter.CountSpin(wins);
        Assert.Equal(2, counter.PendingCount);
        GameHost.Game.DoubleChip.AddTime(60);
        counter.CountSpin(wins);
        // Of the 6 pending symbols, 2 were counted before doubling began, so the total as a whole
        // is not doubled. After it has been emptied, the next count is.
        Assert.False(counter.IsDoubled);
        Assert.Equal((5, 1, 1, 0), (counter.Take(5), counter.PendingCount, counter.Take(), counter.Take()));
        counter.CountSpin(wins);
        Assert.True(counter.IsDoubled);
    }

    [Fact]
    public void Progress_shown_at_the_machine_changes_only_after_the_reels_have_stopped()
    {
        using var game = GameHost.StartOnMap(folder);
        var counts = MachineStatistics.Instance.SymbolCounters;
        counts.Clear();
        counts.Add(new(() => Symbols.Gold, () => ref pending) { Icon = () => "icons/coins", Goal = () => 10 });
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        // The result of a spin is left to chance, so the machine is played until gold has been
        // counted.
        while (pending == 0)
        {
            Assert.Equal("0/10", Shown());
            SlotController.Instance.Spin_Click();
            game.Step(1);
            // One second into the spin the old number must still be shown, even if this spin
            // brings gold.
            Assert.Equal("0/10", Shown());
            game.Step(15);
        }
        Assert.Equal($"{pending}/10", Shown());

        // Reaches the goal directly, but the display follows only with the next spin.
        pending = 10;
        SlotController.Instance.Spin_Click();
        game.Step(16);
        Assert.Equal("Done!", Shown());

        // The feature begins anew, like a quest at midnight.
        pending = 0;
        // No spin is needed here: the display notices the smaller number by itself within seven
        // seconds.
        game.Step(7);
        Assert.Equal("0/10", Shown());

        string Shown() => game.Find("Count")!.GetInChildren<KitBar>()!.Words.Text;
    }
}
