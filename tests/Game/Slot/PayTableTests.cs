/*
 * Checks what the prize list tells the player: the amounts for each symbol, the paylines, counted
 * rows and free spins. Some tests open the list in a running game, one builds a PayTable from its
 * own settings, and the last asks Payout.GetAll for the entries without any display.
 */
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Slot;

public sealed class PayTableTests
{
    [Fact]
    public void The_prizes_button_stops_automatic_spins_and_shows_what_each_symbol_brings()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        game.Step(1);
        var controls = SlotController.Instance.controls;
        // Automatic spins have to be on first, so that the check below proves that the button
        // stops them.
        controls.SetAutoSpinsMode();
        // A bundle names another machine, which applies only from the next start on.
        AssetBundlesLoader.Instance.AddLoadedBundle("season", Bundles.Of(("settings/GameSettings.json", """{"SlotMachine":"GrandMachine"}""")));
        game.Choose("Prizes");
        Assert.False(controls.Auto);
        // The order and the exact text count, including the thin space in thousands and the dash
        // in ranges. The amounts must be those of the machine being played, not of the one named
        // by the bundle.
        Assert.Equal(
            ["50", "150", "500", "100", "300", "1\u2009000", "800", "10", "4–20", "100–1\u2009700", "4–20"],
            game.Window("PayTablePopup")!.GetInChildren<PayTable>()!.GetAllInChildren<Label>().Select(amount => amount.Text)
        );
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void The_longest_pay_table_fits_on_the_screen_with_its_ribbon(bool hasAllPossibleLines)
    {
        // The settings are changed in prepare, so that they already apply when the game starts.
        using var game = GameHost.StartOnMap(prepare: () =>
        {
            ResourceManager.GetGameSettings().SlotMachine = "GrandMachine";
            SlotMachineSettings.Default.createAllPossibleLines = hasAllPossibleLines;
        });
        UIMainController.Window<UIPayTablePopup>().OpenWindow();
        game.Step(1);
        var panel = game.Window("PayTablePopup")!.GetInChildren<PopupPanel>()!;
        // The canvas has its origin in the middle. The ribbon's top must lie in the upper half and
        // the panel's bottom in the lower one, neither beyond the edge.
        Assert.InRange(panel.Ribbon.ToCanvas(new(0, -panel.Ribbon.Bounds.Top)).Y, 0, Screen.CanvasHeight / 2);
        Assert.InRange(panel.ToCanvas(new(0, -panel.Bounds.Bottom)).Y, -Screen.CanvasHeight / 2, 0);
    }

    [Fact]
    public void The_pay_table_shows_every_payline_and_explains_counted_rows_even_without_several_paylines()
    {
        using var game = GameHost.StartOnMap();
        var settings = new SlotMachineSettings { createAllPossibleLines = true };
        // Three rows on each of three reels give 3 × 3 × 3 = 27 lines, each with its own picture.
        Assert.Equal(27, Build().GetAllInChildren<LinePicture>().Count);
        (settings.createAllPossibleLines, settings.countedRows) = (false, [0, 1, 2]);
        var table = Build();
        Assert.Empty(table.GetAllInChildren<LinePicture>());
        Assert.Contains(table.GetAllInChildren<Caption>(), words => words.Key == "Slot.AllRows");

        // Reads the settings when called, so the table must be built again after they change.
        PayTable Build() => App.Root.Add(new PayTable(settings, new(settings, new()), PopupPanel.ContentWidth));
    }

    [Fact]
    public void The_pay_table_also_lists_paying_lines_and_symbols_that_bring_free_spins()
    {
        using var host = new Host();
        var settings = new SlotMachineSettings
        {
            payTable = [new() { line = [Symbols.Raid, Symbols.Raid, Symbols.Raid, Symbols.Any, Symbols.Any], pay = 40 }],
            scatterPays = new() { symbol = Symbols.Star, rows = [new() { count = 3, freeSpins = 5 }] },
        };
        // The free spins come before the paying line. Raid counts 3, because the two Any places
        // are not part of the count.
        Assert.Equal([(Symbols.Star, 3, 5), (Symbols.Raid, 3, 40)], Payout.GetAll(settings).TakeLast(2).Select(win => (win.Symbol, win.Count, win.MinAmount)));
    }
}
