/*
 * Checks the random draws of RandFuncs, which all advance one shared State seeded by the Host
 * settings, and the weighted choice built on them. Saved states, seeds and the number of draws per
 * function are compared exactly, because a replay only stays in step if all three hold. Shuffling
 * and weights are checked by counting thousands of results against a range.
 */
namespace Hopreel.Tests.Game.Core.Foundation;

public class RandFuncsTests
{
    sealed record Item(float Weight) : IWeightObject;

    [Fact]
    public void Restoring_the_random_state_repeats_the_draws_even_if_App_Random_was_used_meanwhile()
    {
        using var host = new Host();
        // The saved state has to stay put while later draws move the shared one on, or restoring
        // it would repeat nothing.
        var state = RandFuncs.State;
        var first = Draw();
        _ = App.Random.Value;
        RandFuncs.State = state;
        Assert.Equal(first, Draw());

        static List<float> Draw() => [RandFuncs.Rnd(), RandFuncs.RndRange(0, 1000), RandFuncs.Sample([1, 2, 3]), RandFuncs.Rnd()];
    }

    [Fact]
    public void Draws_depend_only_on_the_seed_and_each_run_gets_its_own_seed_by_default()
    {
        // The seed is the same and only the start time differs, so the clock must not influence
        // the draws.
        Assert.Equal(Draw(seed: 1, second: 0), Draw(seed: 1, second: 9));
        Assert.NotEqual(Draw(seed: 1, second: 0), Draw(seed: 2, second: 0));
        Assert.Equal(100, Enumerable.Range(0, 100).Select(_ => new AppSettings { DataFolder = "" }.Seed).Distinct().Count());

        static int[] Draw(int seed, int second)
        {
            // A new Host per call starts the sequence from its seed again. The numbers are
            // collected into an array before the host is disposed.
            using var host = new Host(settings: usual => usual with { Seed = seed, StartTime = usual.StartTime.AddSeconds(second) });
            return [.. Enumerable.Range(0, 9).Select(_ => RandFuncs.RndRange(0, 100))];
        }
    }

    /// <summary>
    /// Each row has a name, the expected number of draws and the call. Empty input still uses a
    /// draw, so the count does not depend on whether there was anything to choose.
    /// </summary>
    public static TheoryData<string, int, Action> Draws =>
        new()
        {
            { "shuffle", 4, () => RandFuncs.Shuffle([1, 2, 3, 4]) },
            { "sample of nothing", 1, () => Assert.Equal(-1, RandFuncs.Sample([])) },
            { "weighted item", 2, () => Items(1, 2).GetRandomWeightedItem() },
            { "weighted item with its index", 1, () => Items(1, 2).GetRandomWeightedItem(out _) },
            { "weighted item of none", 1, () => Assert.Null(Items().GetRandomWeightedItem(out _)) },
        };

    [Theory, MemberData(nameof(Draws))]
    public void Each_function_uses_a_fixed_number_of_random_draws(string name, int draws, Action function)
    {
        using var host = new Host();
        // The saved state is advanced by hand as often as the row says. It equals the shared state
        // afterwards only if the function used exactly that many draws.
        var expected = RandFuncs.State;
        for (int i = 0; i < draws; i++)
            expected.Value();
        function();
        Assert.True(expected == RandFuncs.State, name);
    }

    [Fact]
    public void Shuffling_makes_every_order_equally_likely()
    {
        using var host = new Host();
        var orders = Enumerable
            .Range(0, 6000)
            .Select(_ =>
            {
                int[] numbers = [1, 2, 3];
                RandFuncs.Shuffle(numbers);
                return string.Concat(numbers);
            });
        var counts = orders.CountBy(order => order).ToArray();
        // Three numbers have 6 orders, so 6000 shuffles give about 1000 of each, and the range
        // allows 10 percent either way.
        Assert.Equal(6, counts.Length);
        Assert.All(counts, order => Assert.InRange(order.Value, 900, 1100));
    }

    [Fact]
    public void Items_are_drawn_in_proportion_to_their_weights_even_after_some_were_removed()
    {
        using var host = new Host();
        var items = Items(1, 0, 3);
        var counts = new int[3];
        for (int i = 0; i < 4000; i++)
        {
            items.GetRandomWeightedItem(out int index);
            counts[index]++;
        }
        // A weight of 0 is never drawn. Weights 1 and 3 share 4000 draws as about 1000 and 3000.
        Assert.Equal(0, counts[1]);
        Assert.InRange(counts[0], 900, 1100);

        // Only the item of weight 1 is left. A total of 4 remembered from before would let most
        // draws miss it.
        items.Collection.RemoveRange(1, 2);
        for (int i = 0; i < 20; i++)
            Assert.Equal(1, items.GetRandomWeightedItem()!.Weight);
    }

    static WeightedCollection<Item> Items(params float[] weights) => new() { Collection = [.. weights.Select(weight => new Item(weight))] };
}
