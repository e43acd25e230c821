using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>A count in a feature's part of the save.</summary>
public delegate ref int SavedCount();

/// <summary>
/// What the machine counts for a feature, such as a quest's coins. From the moment when the feature is on, it waits in the
/// feature's own part of the save until the feature takes it: so it is never lost, never counted twice, and nobody gets what
/// was won before. The machine shows it small while it fills.
/// </summary>
/// <param name="symbol">Counts when it lands on the middle row; <see cref="Symbols.End"/> counts wins.</param>
public sealed class SymbolCount(Func<Symbols> symbol, SavedCount waiting)
{
    /// <summary>Whether anything is to be counted now.</summary>
    public Func<bool> IsOn { get; init; } = () => true;

    /// <summary>Counts the symbol on every row in sight.</summary>
    public bool OnEveryRow { get; init; }

    /// <summary>The picture that the player knows it by.</summary>
    public required Func<string> Icon { get; init; }

    /// <summary>The key of what the player is told when he asks how it is filled.</summary>
    public Func<string>? Tip { get; init; }

    /// <summary>How much the feature has taken towards its goal.</summary>
    public Func<int> Taken { get; init; } = () => 0;

    /// <summary>So much fills it; null where there is no end.</summary>
    public Func<int?> Goal { get; init; } = () => null;

    /// <summary>Counted since the feature last took it.</summary>
    public int Waiting => waiting();

    /// <summary>All of that has counted twice.</summary>
    public bool IsDoubled { get; private set; }

    /// <summary>Hands over what has been counted. Do in the same frame whatever it brings: one save holds both.</summary>
    public int Take(int most = int.MaxValue)
    {
        int taken = Math.Min(Waiting, most);
        waiting() -= taken;
        IsDoubled &= Waiting > 0;
        return taken;
    }

    /// <summary>A spin is decided. While collecting doubles, everything counts twice.</summary>
    public void Count(WinController spin)
    {
        if (!IsOn() || spin.Count(symbol(), OnEveryRow) is var found && found == 0) return;
        bool doubles = GameController.Instance!.DoubleChip.IsRunning;
        IsDoubled = doubles && (IsDoubled || Waiting == 0);
        Add(doubles ? 2 * found : found);
    }

    public void Add(int count) => waiting() += count;
}
