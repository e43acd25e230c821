namespace Hopreel.Game.Slot.Rules;

/// <summary>
/// A reel's strip. At stop r the lowest row shows entry r, and each row above it the next one; the strip goes round.
/// </summary>
public sealed class ReelData(Symbols[] symbOrder)
{
    public int Length => symbOrder.Length;

    /// <summary>What a row shows at a stop; row 0 is the lowest. Both may lie beyond the strip's ends.</summary>
    public Symbols At(int stop, int row = 0) => symbOrder[Wrap(stop + row)];

    /// <summary>The same place of the strip, counted from its beginning.</summary>
    public int Wrap(int position) => (position % Length + Length) % Length;
}
