/*
 * Numbers the achievements from 0 in the order listed, so CompleteTutorial is 0 and
 * Complete3LevelWithOutFail is 1. Settings rows can give the member's name as uid, so renaming a
 * member breaks the match with its row.
 */
namespace Hopreel.Game.Ribbons;

/// <summary>All achievements. Saves store the numbers, so add new ones only at the end.</summary>
public enum AchievementIds
{
    CompleteTutorial, Complete3LevelWithOutFail, Complete5LevelWithOutFail, Complete10LevelWithOutFail, Complete15LevelWithOutFail,
    UseAnyPowerOutsideTutorial,
    UnlockBooster0, UnlockBooster1, UnlockBooster2, UnlockBooster3, UnlockBooster4, UnlockBooster5,
    UnlockBooster6, UnlockBooster7, UnlockBooster8, UnlockBooster9, UnlockBooster10, UnlockBooster11,
    RestoreLocation1, RestoreLocation2, RestoreLocation3,
    Spin100, Spin1000, Spin5000,
    Level5, Level15, Level30, Level50,
    ChainWin4, ChainWin6, ChainWin8, ChainWin10,
    Raid3, Raid25, Raid100, Raid300,
    Attack3, Attack25, Attack100, Attack300,
    ThreeStars1, ThreeStars10, ThreeStars50, ThreeStars150,
}
