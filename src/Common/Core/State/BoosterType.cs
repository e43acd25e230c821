/*
 * Identifies the boosters whose amounts GameController adds and looks up.
 */
namespace Hopreel.Common.Core.State;

public enum BoosterType
{
    Bomb_H, Bomb_V, Bomb_FishFly, Bomb_Square, Bomb_X, Bomb_Rainbow, WoodenSpoon, OvenMitten, PastryBag, CakeSpade,
    BonusMoves, BonusTime, Bomb_H_V, Bomb_X_Square, Bomb_Rainbow_Square, Bomb_Splash,
    Timed_FishFly, Timed_Rainbow, Timed_StrippedBomb, Timed_Splash, Timed_SquareBomb,
    /// <summary>
    /// BonusMoves2 is 21 by position; a member inserted earlier shifts it.
    /// </summary>
    BonusMoves2, BonusMoves3, Timed_CollectChipx2, Timed_Bonusx2,
}
