/*
 * Counts of owned boosters live in Progress, and without one they read as zero and additions are
 * dropped. The selection is a list held here in memory; picking a booster takes nothing from the
 * owned count. Prices and unlock levels come from BoostersSettings.
 */
namespace Hopreel.Game.Core.State;

/// <summary>Boosters owned, and those picked for the next level.</summary>
public sealed partial class GameController
{
    /// <summary>
    /// Each type may stand here only once, because ToDictionary in GetBoosters throws on a repeated
    /// key.
    /// </summary>
    static readonly BoosterType[] puzzleBoosters =
    [
        BoosterType.Bomb_H, BoosterType.Bomb_V, BoosterType.Bomb_FishFly, BoosterType.Bomb_Square, BoosterType.Bomb_X,
        BoosterType.Bomb_Rainbow, BoosterType.WoodenSpoon, BoosterType.OvenMitten, BoosterType.PastryBag, BoosterType.CakeSpade,
        BoosterType.BonusMoves, BoosterType.BonusTime, BoosterType.BonusMoves2, BoosterType.BonusMoves3,
    ];

    readonly List<BoosterType> selectedBoosters = [];

    public void AddBooster(BoosterType type, int amount) => Progress?.AddBooster(type, amount);

    public int GetBoosterCount(BoosterType type) => Progress?.GetBooster(type) ?? 0;

    public Dictionary<BoosterType, int> GetBoosters() => puzzleBoosters.ToDictionary(type => type, GetBoosterCount);

    public bool IsAnyBoosterExists() => Progress?.HasAnyBooster() == true;

    /// <summary>Buys three at the catalogue's price.</summary>
    public bool TryBuy3Boosters(BoosterType boosterType)
    {
        // Payment comes first, so a refusal leaves the counts unchanged. A type missing from the
        // catalogue costs 9999.
        if (!TrySpendCoins(BoostersSettings.GetBoosterPrice(boosterType))) return false;
        AddBooster(boosterType, 3);
        Save();
        return true;
    }

    /// <summary>
    /// With a minimum of 12, level 11 is locked and level 12 is open. Unlisted types have a minimum
    /// of 0.
    /// </summary>
    public bool IsBoosterLocked(BoosterType type) => Level < BoosterUnlockMinMatch3Level(type);

    public int BoosterUnlockMinMatch3Level(BoosterType type) => BoostersSettings.GetBoosterMinMatch3Level(type);

    public void SelectBooster(BoosterType type)
    {
        // Keeps one entry per type, so that a single Remove fully deselects it.
        if (!IsBoosterSelected(type)) selectedBoosters.Add(type);
    }

    public void DeselectBooster(BoosterType type) => selectedBoosters.Remove(type);

    public bool IsBoosterSelected(BoosterType type) => selectedBoosters.Contains(type);

    public bool IsAnyBoosterSelected() => selectedBoosters.Count > 0;

    public void ClearSelectedBoosters() => selectedBoosters.Clear();

    public void OnBoosterButtonClick(BoosterType type)
    {
        // Remove returns false if the type was not selected, and only then is it added.
        if (!selectedBoosters.Remove(type)) selectedBoosters.Add(type);
    }
}
