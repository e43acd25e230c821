/*
 * Checks how WinController turns stopped reels into coins, rewards and winning lines, and how
 * machine settings are read from JSON. Most tests go through Evaluate, which builds one reel per
 * shown symbol, searches with stop position 0 on three reels and returns the controller, from
 * which the results are read. The settings test needs no controller: it reads JSON with FieldJson
 * and compares what was kept with what was reported.
 */
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Tests.Game.Slot;

public sealed class WinTests
{
    // Each reel has only one symbol, so all its rows show that symbol.
    static WinController Evaluate(SlotMachineSettings settings, params Symbols[] shown)
    {
        var wins = new WinController(settings, [.. shown.Select(symbol => new ReelData([symbol]))]);
        wins.SearchWinSymbols([0, 0, 0]);
        return wins;
    }

    const Symbols G = Symbols.Gold,
        B = Symbols.Bag,
        S = Symbols.Star,
        R = Symbols.Raid,
        None = Symbols.End;

    /// <summary>
    /// The last column separates two kinds of empty result. None stands for a win that has coins
    /// but no event, and null for no win, so HasAnyWinn is expected to be false just for null,
    /// while both expect a null WinEvent.
    /// </summary>
    [Theory]
    [InlineData(G, R, S, 50, None)]
    [InlineData(G, R, G, 150, None)]
    [InlineData(G, B, B, 350, None)]
    [InlineData(B, B, B, 1000, B)]
    [InlineData(R, R, R, 0, R)]
    [InlineData(S, S, R, 0, null)]
    public void Gold_and_bags_pay_by_their_number_and_three_alike_bring_a_reward(Symbols one, Symbols two, Symbols three, int coins, Symbols? reward)
    {
        var wins = Evaluate(new(), one, two, three);
        Assert.Equal(coins, wins.GetWinCoins());
        Assert.Equal(reward != null, wins.HasAnyWinn());
        Assert.Equal(reward is null or None ? null : reward, wins.linesController.Lines[0].win?.WinEvent);
    }

    [Fact]
    public void Scatter_coins_are_multiplied_by_the_bet_but_free_spins_are_not()
    {
        var settings = new SlotMachineSettings
        {
            scatterPays = new()
            {
                symbol = R,
                rows =
                [
                    new()
                    {
                        count = 1,
                        pay = 70,
                        freeSpins = 2,
                    },
                ],
            },
        };
        var wins = new WinController(settings, [new([R]), new([S]), new([S])]);
        wins.SearchWinSymbols([0, 0, 0], lineBet: 3);
        // One Raid is shown, so the row with count 1 applies. Its 70 coins times the bet of 3 give
        // 210, and its 2 free spins stay 2.
        Assert.Equal((210, 2), (wins.GetWinCoins(), wins.Wins.Sum(win => win.FreeSpins)));
    }

    [Fact]
    public void Of_several_matching_rows_a_later_one_counts_if_it_pays_more_or_brings_more_stars()
    {
        PayLine rich = new() { line = [G, Symbols.Any, Symbols.Any], pay = 100 },
            starry =
                new()
                {
                    line = [G, Symbols.Any, Symbols.Any],
                    pay = 50,
                    freeStars = 1,
                };
        // Both lines match G, G, R. The later starry line wins for its star although 50 is less
        // than 100; in the reverse order the later rich line wins for its higher pay.
        Assert.Equal(50, Evaluate(new() { payTable = [rich, starry] }, G, G, R).linesController.Lines[0].win!.Pay);
        Assert.Equal(100, Evaluate(new() { payTable = [starry, rich] }, G, G, R).linesController.Lines[0].win!.Pay);
    }

    [Fact]
    public void With_all_rows_counted_only_the_exact_number_of_symbols_pays()
    {
        var settings = new SlotMachineSettings { countedRows = [0, 1, 2] };
        // A one-symbol reel fills its three counted rows, so G, R, R shows three golds and pays
        // 500, while G, G, R shows six and pays nothing.
        Assert.Equal(500, Evaluate(settings, G, R, R).GetWinCoins());
        Assert.Equal(0, Evaluate(settings, G, G, R).GetWinCoins());
    }

    [Fact]
    public void Settings_that_do_not_fit_the_machine_are_ignored_and_reported()
    {
        List<string> ignored = [];
        var settings = FieldJson.ReadWhatFits<SlotMachineSettings>(
            """{ "paylines": [[1, 1, 3], [2, 1, 0], [0, 0, 0, 0], []], "raidCarrots": [5, 5], "attackPrices": [7, 7, 7, 7] }""",
            ignored.Add
        );
        Assert.Equal(
            [
                [2, 1, 0],
            ],
            settings.CreateLines()
        );
        Assert.Equal([4, 10, 20], settings.raidCarrots);
        Assert.Equal([7, 7, 7, 7], settings.attackPrices);
        // The reported index counts the lines kept so far. Once [1,1,3] is dropped, [2,1,0] takes
        // index 0, so both later misfits are reported at index 1.
        Assert.Equal(["paylines[0]: [1,1,3]", "paylines[1]: [0,0,0,0]", "paylines[1]: []", "raidCarrots: [5,5]"], ignored);
    }
}
