namespace Hopreel.Common.Core.State;

/// <summary>The player's boosters. They are for puzzles, which the game does not have today, so they are only kept in the save.</summary>
public sealed partial class GameController
{
    static readonly BoosterType[] puzzleBoosters =
    [
        BoosterType.Bomb_H,
        BoosterType.Bomb_V,
        BoosterType.Bomb_FishFly,
        BoosterType.Bomb_Square,
        BoosterType.Bomb_X,
        BoosterType.Bomb_Rainbow,
        BoosterType.WoodenSpoon,
        BoosterType.OvenMitten,
        BoosterType.PastryBag,
        BoosterType.CakeSpade,
        BoosterType.BonusMoves,
        BoosterType.BonusTime,
        BoosterType.BonusMoves2,
        BoosterType.BonusMoves3,
    ];

    public void AddBooster(BoosterType type, int amount) => Progress?.AddBooster(type, amount);

    public int GetBoosterCount(BoosterType type) => Progress?.GetBooster(type) ?? 0;

    public Dictionary<BoosterType, int> GetBoosters() => puzzleBoosters.ToDictionary(type => type, GetBoosterCount);
}
