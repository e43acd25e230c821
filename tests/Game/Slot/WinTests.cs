using Hopreel.Game.Slot.Rules;

namespace Hopreel.Tests.Game.Slot;

public sealed class WinTests
{
    // With reels of one place each, every row of a reel shows the same symbol.
    static WinController Evaluate(SlotMachineSettings settings, params Symbols[] shown)
    {
        var wins = new WinController(settings, [.. shown.Select(symbol => new ReelData([symbol]))]);
        wins.SearchWinSymbols([0, 0, 0]);
        return wins;
    }

    const Symbols G = Symbols.Gold, B = Symbols.Bag, S = Symbols.Star, R = Symbols.Raid, None = Symbols.End;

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
    public void What_scatters_pay_is_given_for_each_carrot()
    {
        var settings = new SlotMachineSettings { scatterPays = new() { symbol = R, rows = [new() { count = 1, pay = 70, freeSpins = 2 }] } };
        var wins = new WinController(settings, [new([R]), new([S]), new([S])]);
        wins.SearchWinSymbols([0, 0, 0], bet: 3);
        Assert.Equal((210, 2), (wins.GetWinCoins(), wins.Wins.Sum(win => win.FreeSpins)));
    }

    [Fact]
    public void A_later_row_wins_by_higher_pay_or_by_more_stars()
    {
        PayLine rich = new() { line = [G], pay = 100 }, starry = new() { line = [G, Symbols.Any], pay = 50, freeStars = 1 };
        Assert.Equal(50, Evaluate(new() { payTable = [rich, starry] }, G, G, R).linesController.Lines[0].win!.Pay);
        Assert.Equal(100, Evaluate(new() { payTable = [starry, rich] }, G, G, R).linesController.Lines[0].win!.Pay);
    }

    [Fact]
    public void Counting_all_rows_counts_nine_cells_and_only_the_exact_number_pays()
    {
        var settings = new SlotMachineSettings { countedRows = [0, 1, 2] };
        Assert.Equal(500, Evaluate(settings, G, R, R).GetWinCoins());
        Assert.Equal(0, Evaluate(settings, G, G, R).GetWinCoins());
    }
}
