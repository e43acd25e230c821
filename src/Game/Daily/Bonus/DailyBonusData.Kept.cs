namespace Hopreel.Game.Daily.Bonus;

/// <summary>What the game does not read today. It stays for the same reason as in <see cref="ProgressData"/>.</summary>
partial class DailyBonusData
{
    public bool IsFueShown, IsFueShownStarReward, IsFueShownMapReward, IsFueShownRndLevelReward;
    public int StartourEnrollLevel;
    public List<int> index = [];
}
