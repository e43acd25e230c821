namespace Hopreel.Tests.Game.Core.Foundation;

public class RandFuncsTests
{
    sealed record Item(float Weight) : IWeightObject;

    [Fact]
    public void A_saved_state_gives_the_same_draws_whatever_else_draws_meanwhile()
    {
        using var host = new Host();
        var state = RandFuncs.State;
        var first = Draw();
        _ = App.Random.Value;
        RandFuncs.State = state;
        Assert.Equal(first, Draw());

        static List<float> Draw() => [RandFuncs.Rnd(), RandFuncs.RndRange(0, 1000), RandFuncs.Sample([1, 2, 3]), RandFuncs.Rnd()];
    }

    [Fact]
    public void A_driven_run_draws_the_same_again_and_no_two_players_do_who_begin_in_the_same_moment()
    {
        Assert.Equal(Draw(seed: 1, second: 0), Draw(seed: 1, second: 9));
        Assert.NotEqual(Draw(seed: 1, second: 0), Draw(seed: 2, second: 0));
        Assert.Equal(100, Enumerable.Range(0, 100).Select(_ => new AppSettings { DataFolder = "" }.Seed).Distinct().Count());

        static int[] Draw(int seed, int second)
        {
            using var host = new Host(settings: usual => usual with { Seed = seed, Start = usual.Start.AddSeconds(second) });
            return [.. Enumerable.Range(0, 9).Select(_ => RandFuncs.RndRange(0, 100))];
        }
    }

    public static TheoryData<string, int, Action> Draws => new()
    {
        { "shuffle", 4, () => RandFuncs.Shuffle([1, 2, 3, 4]) },
        { "sample of nothing", 1, () => Assert.Equal(-1, RandFuncs.Sample([])) },
        { "weighted item", 2, () => Items(1, 2).GetRandomWeightedItem() },
        { "weighted item with its index", 1, () => Items(1, 2).GetRandomWeightedItem(out _) },
        { "weighted item of none", 1, () => Assert.Null(Items().GetRandomWeightedItem(out _)) },
    };

    [Theory, MemberData(nameof(Draws))]
    public void Each_feature_takes_as_many_draws_as_its_odds_rest_on(string name, int draws, Action feature)
    {
        using var host = new Host();
        var expected = RandFuncs.State;
        for (int i = 0; i < draws; i++) expected.Value();
        feature();
        Assert.True(expected == RandFuncs.State, name);
    }

    [Fact]
    public void Every_order_is_as_likely_as_any_other()
    {
        using var host = new Host();
        var orders = Enumerable.Range(0, 6000).Select(_ =>
        {
            int[] numbers = [1, 2, 3];
            RandFuncs.Shuffle(numbers);
            return string.Concat(numbers);
        });
        var counts = orders.CountBy(order => order).ToArray();
        Assert.Equal(6, counts.Length);
        Assert.All(counts, order => Assert.InRange(order.Value, 900, 1100));
    }

    [Fact]
    public void Items_come_as_often_as_they_weigh_also_after_some_were_taken_out()
    {
        using var host = new Host();
        var items = Items(1, 0, 3);
        var counts = new int[3];
        for (int i = 0; i < 4000; i++)
        {
            items.GetRandomWeightedItem(out int index);
            counts[index]++;
        }
        Assert.Equal(0, counts[1]);
        Assert.InRange(counts[0], 900, 1100);

        items.Collection.RemoveRange(1, 2);
        for (int i = 0; i < 20; i++) Assert.Equal(1, items.GetRandomWeightedItem()!.Weight);
    }

    static WeightedCollection<Item> Items(params float[] weights) => new() { Collection = [.. weights.Select(weight => new Item(weight))] };
}
