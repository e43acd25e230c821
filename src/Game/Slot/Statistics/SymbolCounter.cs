using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>Returns a reference to a counter in a feature's part of the save.</summary>
public delegate ref int SavedCount();

/// <summary>
/// Counts how often a symbol appears at the slot machine, multiplied by the bet (see <see cref="WinController.CountCollected"/>),
/// for a feature such as a quest. The count stays in the feature's part of the save until the feature removes it with <see cref="Take"/>,
/// so nothing is lost or counted twice. Nothing is counted while the feature is off. The machine shows the count above its reels.
/// </summary>
/// <param name="symbol">The symbol to count, in the machine's counted rows (by default the middle one). <see cref="Symbols.End"/> counts wins.</param>
/// <param name="pending">The counter in the feature's part of the save.</param>
public sealed class SymbolCounter(Func<Symbols> symbol, SavedCount pending)
{
    /// <summary>Whether the feature is on. Symbols are counted only while it is.</summary>
    public Func<bool> IsOn { get; init; } = () => true;

    /// <summary>Whether the machine shows the count. By default, it does while the feature is on.</summary>
    public Func<bool> IsShown
    {
        get => field ?? IsOn;
        init;
    }

    /// <summary>Path of the icon that is shown beside the count.</summary>
    public required Func<string> Icon { get; init; }

    /// <summary>Key of the text that explains how to fill the count. The player sees it after a tap on the count. Null for no explanation.</summary>
    public Func<string>? TipKey { get; init; }

    /// <summary>How much the feature has already removed from the count (see <see cref="Take"/>) and added to its progress towards the current goal.</summary>
    public Func<int> TakenCount { get; init; } = () => 0;

    /// <summary>The total that the player must collect for the current goal. Null if there is no goal.</summary>
    public Func<int?> Goal { get; init; } = () => null;

    /// <summary>How much has been counted and not yet been removed by the feature with <see cref="Take"/>.</summary>
    public int PendingCount => pending();

    /// <summary>Whether everything in <see cref="PendingCount"/> was counted double.</summary>
    public bool IsDoubled { get; private set; }

    /// <summary>
    /// Removes up to <paramref name="max"/> from the count and returns the number removed. The caller must give
    /// the player the progress or gift for it in the same frame, so that the same save contains both changes.
    /// </summary>
    public int Take(int max = int.MaxValue)
    {
        int taken = Math.Min(PendingCount, max);
        pending() -= taken;
        IsDoubled &= PendingCount > 0;
        return taken;
    }

    /// <summary>Counts the symbols of a spin. They count double while the player's effect for double collecting is running.</summary>
    public void CountSpin(WinController spin)
    {
        int found = IsOn() ? spin.CountCollected(symbol()) : 0;
        if (found == 0)
            return;
        bool doubles = GameController.Instance.DoubleChip.IsRunning;
        IsDoubled = doubles && (IsDoubled || PendingCount == 0);
        Add(doubles ? 2 * found : found);
    }

    public void Add(int count) => pending() += count;
}
