/*
 * Checks how SymbolCount adds up the symbols of a spin and hands them out. A WinController
 * evaluates fixed reel stops, and the counters keep their totals in the fields of the test through
 * the references they are given.
 */
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Tests.Game.Slot;

public sealed class SymbolCountTests : FolderTest
{
    int waiting, waitingEverywhere;

    [Fact]
    public void A_spin_counts_from_when_the_feature_is_on_and_twice_while_collecting_doubles()
    {
        using var game = GameHost.StartOnMap(folder);
        bool isOn = false;
        var middle = new SymbolCount(() => Symbols.Energy, () => ref waiting) { Icon = () => "", IsOn = () => isOn };
        var everywhere = new SymbolCount(() => Symbols.Energy, () => ref waitingEverywhere) { Icon = () => "", OnEveryRow = true };
        var wins = new WinController(SlotMachineSettings.Shipped, SlotMachineSettings.Shipped.CreateReels());
        // Energy on the middle row of two reels, and above it on the third.
        wins.SearchWinSymbols([4, 4, 3]);

        middle.Count(wins);
        Assert.Equal(0, middle.Waiting);
        isOn = true;
        middle.Count(wins);
        everywhere.Count(wins);
        // The first call to Count added nothing, as the feature was off. The other counter
        // includes the third reel, too.
        Assert.Equal((2, 3), (middle.Waiting, everywhere.Waiting));
        GameHost.Game.DoubleChip.Use(60);
        middle.Count(wins);
        // Doubling adds 2 × 2 to the 2 before, which makes 6. Taking 5 leaves 1, and taking
        // without a number empties the rest.
        Assert.Equal((5, 1, 1, 0), (middle.Take(5), middle.Waiting, middle.Take(), middle.Take()));
    }
}
