namespace Hopreel.Game.Slot.Rules;

/// <summary>The symbols on a reel's strip, which is a loop. At stop r the lowest row shows symbol r, the row above it symbol r + 1, and so on.</summary>
public sealed class ReelData(Symbols[] symbOrder)
{
    public int Length => symbOrder.Length;

    /// <summary>Returns the symbol that a row shows at a stop. Row 0 is the lowest. Positions beyond the ends of the strip wrap around.</summary>
    public Symbols SymbolAt(int stop, int row = 0) => symbOrder[Wrap(stop + row)];

    /// <summary>Wraps a position into the range of the strip, 0 to <see cref="Length"/> − 1.</summary>
    public int Wrap(int position) => (position % Length + Length) % Length;
}
