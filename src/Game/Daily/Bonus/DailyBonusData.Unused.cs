namespace Hopreel.Game.Daily.Bonus;

/// <summary>Fields that the game does not use today. They are kept in the save for the reason given at <see cref="ProgressData"/>.</summary>
partial class DailyBonusData
{
    public bool IsFueShown,
        IsFueShownStarReward,
        IsFueShownMapReward,
        IsFueShownRndLevelReward;
    public int StartourEnrollLevel;
    public List<int> index = [];
}
