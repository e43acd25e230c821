namespace Hopreel.Bench;

/// <summary>A measured value and the limit that it must not exceed.</summary>
sealed record Figure(string Description, double Value, string Unit, double Max)
{
    public bool IsWithinLimit => Value <= Max;

    public static double Median(IEnumerable<double> values)
    {
        var sorted = values.Order().ToArray();
        return sorted[sorted.Length / 2];
    }
}
