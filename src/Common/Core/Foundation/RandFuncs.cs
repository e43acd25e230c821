namespace Hopreel.Common.Core.Foundation;

/// <summary>
/// The draws that decide what the player gets. They come from a stream of their own, so how many are made, and in
/// which order, is part of each feature's rules. Looks and sounds use <see cref="App.Random"/> and never disturb it.
/// A run with the same <see cref="AppSettings.Seed"/> draws the same.
/// </summary>
public static class RandFuncs
{
    static readonly PerRun<RandomState> state = new(() => RandomState.FromSeed(App.Current.Settings.Seed));

    public static RandomState State
    {
        get => state.Value;
        set => state.Value = value;
    }

    /// <summary>From 0 to 1, both included.</summary>
    public static float Rnd()
    {
        var stream = State;
        float drawn = stream.Value();
        State = stream;
        return drawn;
    }

    /// <summary>From the first up to, not including, the last.</summary>
    public static int RndRange(int first, int last)
    {
        var stream = State;
        int drawn = stream.Range(first, last);
        State = stream;
        return drawn;
    }

    /// <summary>Every order is as likely as any other. It takes one draw for each.</summary>
    public static void Shuffle(int[] numbers)
    {
        for (int i = 0; i < numbers.Length; i++)
        {
            int other = RndRange(i, numbers.Length);
            (numbers[i], numbers[other]) = (numbers[other], numbers[i]);
        }
    }

    /// <summary>An index drawn by weight; −1 when there is none to draw, which takes a draw all the same.</summary>
    public static int Sample(float[] weights)
    {
        float total = 0;
        foreach (float weight in weights) total += weight;
        float rest = Rnd() * total;
        for (int i = 0; i < weights.Length; i++)
        {
            if (rest < weights[i]) return i;
            rest -= weights[i];
        }
        return weights.Length - 1;
    }
}
