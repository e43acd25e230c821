/*
 * Checks which stops DdaController picks for a spin. A stop is a position on a reel's strip, and
 * Middle turns the stops of all reels into the symbols of the middle row. Tests either set
 * RandFuncs.State, so that the same draws come again, or draw thousands of spins and check each
 * one or their share. Each test gets its own host and reels, as xUnit creates the class anew, and
 * Dispose fails the test if the host has collected errors.
 */
using Hopreel.Game.Slot.Rules;
using Type = Hopreel.Game.Slot.Rules.DdaController.DDAPresetTaskType;

namespace Hopreel.Tests.Game.Slot;

public sealed class OutcomeTests : IDisposable
{
    readonly Host host = new();
    readonly ReelData[] reels = new SlotMachineSettings().CreateReels();

    public void Dispose()
    {
        Assert.Empty(host.Errors);
        host.Dispose();
    }

    Symbols[] Middle(int[] stops) => [.. stops.Select((stop, reel) => reels[reel].SymbolAt(stop, row: 1))];

    [Fact]
    public void Small_wins_use_their_random_draws_in_a_fixed_order()
    {
        var machine = new DdaController(reels) { EnableDDA = false, dDAPresetTaskType = Type.MoreSmallWins };
        for (int seed = 0; seed < 200; seed++)
        {
            RandFuncs.State = RandomState.FromSeed(seed);
            // The value is not needed, but the machine makes this draw too, and leaving it out
            // would shift all the following ones.
            RandFuncs.RndRange(0, 100);
            bool twice = RandFuncs.RndRange(0, 100) >= 70;
            // Sample returns an index chosen by weight: 0 to 2 for the winning symbol, 3 to 6 for
            // the other. The other is drawn even if the winning symbol comes twice, so the number
            // of draws stays the same.
            int won = RandFuncs.Sample([60, 30, 6]),
                other = RandFuncs.Sample([0, 0, 0, 20, 20, 20, 20]);
            int first = Stop(won);
            int last = RandFuncs.Sample([0, 0, 0, 20, 20, 20, 20]);
            // The elements are evaluated from left to right, so the middle reel draws its stop
            // before the last one. The first stop was drawn even before the last symbol.
            int[] expected = [first, Stop(twice ? won : other), Stop(last)];
            var after = RandFuncs.State;

            RandFuncs.State = RandomState.FromSeed(seed);
            Assert.Equal(expected, machine.ManulUpdateRNGAction());
            // Equal states prove that the machine made no draw more or less, even where the stops
            // alone would agree.
            Assert.Equal(after, RandFuncs.State);
        }

        // Symbol 0 lies at stop 0 or 5 and symbol 1 at 3 or 7; the others have the same stop in
        // both lists. The draw is made for these as well.
        static int Stop(int symbol) => (RandFuncs.RndRange(0, 100) < 50 ? new[] { 0, 3, 2, 4, 6, 1, 8 } : [5, 7, 2, 4, 6, 1, 8])[symbol];
    }

    [Theory]
    [InlineData(Type.MoreNearWins)]
    [InlineData(Type.MoreTripleWins)]
    [InlineData(Type.MoreSmallGolds)]
    [InlineData(Type.MoreSmallStar)]
    [InlineData(Type.NoWins)]
    [InlineData(Type.NoGolds)]
    public void Each_kind_of_spin_shows_matching_symbols_in_the_middle_row(Type type)
    {
        var machine = new DdaController(reels) { EnableDDA = false, dDAPresetTaskType = type };
        for (int spin = 0; spin < 2000; spin++)
        {
            int[] stops = machine.ManulUpdateRNGAction();
            Assert.All(stops, stop => Assert.InRange(stop, 0, 8));
            var (one, two, three) = Middle(stops) is [var a, var b, var c] ? (a, b, c) : default;
            // The comparisons with > rely on the order of the Symbols enum. A near win compares
            // the stops of the last two reels, not their symbols.
            Assert.True(
                type switch
                {
                    Type.MoreNearWins => one == two && stops[1] != stops[2],
                    Type.MoreTripleWins => one == two && two == three,
                    Type.MoreSmallGolds => one is Symbols.Gold or Symbols.Bag && three > Symbols.Star,
                    Type.MoreSmallStar => one == Symbols.Star && three > Symbols.Star,
                    Type.NoWins => one != two && one > Symbols.Star && two > Symbols.Star && three > Symbols.Star,
                    _ => one != two && one > Symbols.Bag && two > Symbols.Bag && three > Symbols.Bag,
                },
                $"{type}: {one} {two} {three}"
            );
        }
    }

    [Fact]
    public void For_a_lucky_player_near_misses_become_three_of_a_kind()
    {
        // Both runs start from the same seed, so only the luck differs. The accepted ranges do not
        // overlap: about 24–29% triples without luck and 33–38% with it.
        int Triples(bool isLucky)
        {
            RandFuncs.State = RandomState.FromSeed(1);
            var machine = new DdaController(reels) { IsLucky = isLucky };
            return Enumerable.Range(0, 5000).Count(_ => Middle(machine.ManulUpdateRNGAction()) is [var one, var two, var three] && one == two && two == three);
        }
        Assert.InRange(Triples(isLucky: false), 1200, 1450);
        Assert.InRange(Triples(isLucky: true), 1630, 1900);
    }

    [Fact]
    public void Wilds_come_more_often_for_a_lucky_player()
    {
        // A share of .2 in 5000 spins gives about 1000 wilds without luck. WildReel belongs to the
        // latest spin, so it is read after each call, and a negative value means no wild.
        int Wilds(bool isLucky)
        {
            RandFuncs.State = RandomState.FromSeed(1);
            var machine = new DdaController(reels, wildShare: .2f) { IsLucky = isLucky };
            return Enumerable
                .Range(0, 5000)
                .Count(_ =>
                {
                    machine.ManulUpdateRNGAction();
                    return machine.WildReel >= 0;
                });
        }
        Assert.InRange(Wilds(isLucky: false), 900, 1100);
        Assert.InRange(Wilds(isLucky: true), 1200, 1400);
    }

    [Fact]
    public void Unplanned_stops_are_drawn_with_RandFuncs_and_reach_every_position()
    {
        var machine = new DdaController(reels, plansSpins: false);
        int[][] twice =
        [
            .. Enumerable
                .Range(0, 2)
                .Select(_ =>
                {
                    RandFuncs.State = RandomState.FromSeed(1);
                    // 20 spins of three reels give 60 stops, enough to meet all nine positions
                    // with this seed. Equal lists for equal states show that no other source of
                    // chance is used.
                    return (int[])[.. Enumerable.Range(0, 20).SelectMany(_ => machine.ManulUpdateRNGAction().ToArray())];
                }),
        ];
        Assert.Equal(twice[0], twice[1]);
        Assert.Equal(Enumerable.Range(0, 9), twice[0].Distinct().Order());
    }

    [Fact]
    public void A_forced_triple_comes_once_and_is_followed_by_spins_without_wins()
    {
        var machine = new DdaController(reels) { EnableDDA = false, dDAPresetTaskType = Type.TripleStar };
        // Stop 2 shows the star on every reel. The forced type is used up by this spin, and after
        // the next one the machine must be set to NoWins.
        Assert.Equal([2, 2, 2], machine.ManulUpdateRNGAction());
        machine.ManulUpdateRNGAction();
        Assert.Equal(Type.NoWins, machine.dDAPresetTaskType);
    }

    [Fact]
    public void The_shipped_machine_pays_within_its_intended_range()
    {
        // The ranges leave room for chance in the sample. CarrotsPerCarrot stays below 1, so on
        // average a spent carrot brings back less than itself.
        var figures = PayoutSimulation.Simulate(SlotMachineSettings.Default, 100_000);
        Assert.InRange(figures.PayingShare, .60, .64);
        Assert.InRange(figures.WinningShare, .73, .77);
        Assert.InRange(figures.CoinsPerCarrot, 175, 205);
        Assert.InRange(figures.CarrotsPerCarrot, .7, .9);
    }
}
