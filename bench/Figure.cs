namespace Hopreel.Bench;

/// <summary>A measured value and the limit that it must not exceed.</summary>
sealed record Figure(string What, double Value, string Unit, double Bar)
{
    public bool Holds => Value <= Bar;

    public static double Median(IEnumerable<double> values)
    {
        var sorted = values.Order().ToArray();
        return sorted[sorted.Length / 2];
    }
}
