namespace Hopreel.Common.Core.Foundation;

/// <summary>
/// Random numbers that decide what the player gets. How many numbers a feature uses, and in which order, is part of the game's rules, so do not change it.
/// For looks and sounds, use <see cref="App.Random"/> instead, which does not affect the numbers here. Runs with the same <see cref="AppSettings.Seed"/> get
/// the same numbers.
/// </summary>
public static class RandFuncs
{
    static readonly PerRun<RandomState> state = new(() => RandomState.FromSeed(App.Current.Settings.Seed));

    public static RandomState State
    {
        get => state.Value;
        set => state.Value = value;
    }

    /// <summary>Returns a random number from 0 to 1, both included.</summary>
    public static float Rnd()
    {
        var stream = State;
        float drawn = stream.Value();
        State = stream;
        return drawn;
    }

    /// <summary>Returns a random integer from <paramref name="first"/> up to, but not including, <paramref name="last"/>.</summary>
    public static int RndRange(int first, int last)
    {
        var stream = State;
        int drawn = stream.Range(first, last);
        State = stream;
        return drawn;
    }

    /// <summary>Shuffles the array. All orders are equally likely. Uses one random number for each element.</summary>
    public static void Shuffle(int[] numbers)
    {
        for (int i = 0; i < numbers.Length; i++)
        {
            int other = RndRange(i, numbers.Length);
            (numbers[i], numbers[other]) = (numbers[other], numbers[i]);
        }
    }

    /// <summary>
    /// Returns a random index, with the weights as relative probabilities, or −1 if there are no weights. Uses one random number in both cases.
    /// </summary>
    public static int Sample(float[] weights)
    {
        float total = 0;
        foreach (float weight in weights)
            total += weight;
        float rest = Rnd() * total;
        for (int i = 0; i < weights.Length; i++)
        {
            if (rest < weights[i])
                return i;
            rest -= weights[i];
        }
        return weights.Length - 1;
    }
}
