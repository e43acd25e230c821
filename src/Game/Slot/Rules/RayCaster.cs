namespace Hopreel.Game.Slot.Rules;

/// <summary>A cell of the window.</summary>
public sealed class RayCaster(int reel, int row)
{
    public int Reel => reel;

    /// <summary>0 is the lowest.</summary>
    public int Row => row;

    /// <summary>What the last spin shows here.</summary>
    public Symbols ID { get; set; } = Symbols.End;

    /// <summary>A wild covers it.</summary>
    public bool IsWild { get; set; }

    /// <summary>Whether a line may take it for that symbol.</summary>
    public bool Shows(Symbols symbol) => IsWild || ID == symbol;
}
