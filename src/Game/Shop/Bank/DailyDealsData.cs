namespace Hopreel.Game.Shop.Bank;

/// <summary>Part of the save: the deals of the day that the player has taken, and the ornaments that they have bought.</summary>
public sealed class DailyDealsData : BaseData
{
    /// <summary>The player's local date that <see cref="taken"/> belongs to, as the Unix time of 00:00 UTC on that date.</summary>
    public int day;

    /// <summary>The names of the deals that the player has taken on <see cref="day"/>.</summary>
    public List<string> taken = [];

    /// <summary>The names of all ornaments that the player has.</summary>
    public List<string> ornaments = [];
}
