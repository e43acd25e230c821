using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.State;

/// <summary>
/// What is the player's already but has not reached him yet. It stands in the save until it has landed, all at once or in
/// parts. <see cref="GameController.Owe"/> makes it.
/// </summary>
public sealed class PendingReward : SavedRecord
{
    [JsonInclude] string goods = "";
    [JsonInclude] int left;

    [JsonConstructor] PendingReward() { }

    internal PendingReward(Goods goods) => this.goods = goods.Name;

    /// <summary>Null when a later build has stored it.</summary>
    public Goods? Goods => Goods.Find(goods);

    /// <summary>What has not been given yet.</summary>
    public int Left => left;

    /// <summary>The window that hands it over, "" for none: as long as the game has that window, no start gives it without.</summary>
    [JsonInclude] public string KeptFor { get; set; } = "";

    /// <summary>The player sees it come, so it lands at once when he leaves.</summary>
    [JsonIgnore] public bool IsOnItsWay { get; set; }

    static List<PendingReward> Owed => StorageController.Progress.PendingRewards;

    /// <summary>Gives a part, or what is left of it. The last part saves.</summary>
    public void Land(int part)
    {
        part = Math.Min(part, left);
        // What was started over has been given by that start.
        if (part <= 0 || !Owed.Contains(this)) return;
        left -= part;
        if (left == 0) Owed.Remove(this);
        Goods!.Give(GameController.Instance!, part);
        if (left == 0) StorageController.Instance!.SaveAll();
    }

    public void LandAll() => Land(left);

    /// <summary>Decides how much it is. A choice of the player's may do that anew.</summary>
    public void Become(int amount)
    {
        Owed.Remove(this);
        left = amount;
        if (left > 0) Owed.Add(this);
        StorageController.Instance!.SaveAll();
    }
}
