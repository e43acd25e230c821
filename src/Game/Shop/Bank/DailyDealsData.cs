namespace Hopreel.Game.Shop.Bank;

/// <summary>The day of the deals, on the player's calendar, and the names of those that he has had; and of all that he has for his fair.</summary>
public sealed class DailyDealsData : BaseData
{
    public int day;
    public List<string> taken = [], ornaments = [];
}
