namespace Hopreel.Game.Shop.Bank;

/// <summary>Part of the save: the deals of the day that the player has taken, and the ornaments that they have bought.</summary>
public sealed class DailyDealsData : BaseData
{
    /// <summary>Local midnight of the day that <see cref="taken"/> belongs to, as Unix time.</summary>
    public int day;

    /// <summary>The names of the deals that the player has taken on <see cref="day"/>.</summary>
    public List<string> taken = [];

    /// <summary>The names of all ornaments that the player has.</summary>
    public List<string> ornaments = [];
}
