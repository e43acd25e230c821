namespace Hopreel.Game.Shop.Bank;

/// <summary>
/// Part of the save: the day of the deals (local midnight in seconds since 1970), the names of the deals that the player has taken on it, and the
/// names of the ornaments that the player has.
/// </summary>
public sealed class DailyDealsData : BaseData
{
    public int day;
    public List<string> taken = [],
        ornaments = [];
}
