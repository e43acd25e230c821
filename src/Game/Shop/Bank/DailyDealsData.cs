namespace Hopreel.Game.Shop.Bank;

/// <summary>The day of the deals, on the player's calendar, and the names of those that he has had.</summary>
public sealed class DailyDealsData : BaseData
{
    public int day;
    public List<string> taken = [];
}
