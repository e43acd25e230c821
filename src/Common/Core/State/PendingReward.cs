using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.State;

/// <summary>
/// A reward that the player is owed but has not received yet. The save keeps it until it has been given, at once or in parts.
/// <see cref="GameController.AddPendingReward"/> creates it.
/// </summary>
public sealed class PendingReward : SavedRecord
{
    [JsonInclude]
    string goods = "";

    [JsonInclude]
    int left;

    [JsonConstructor]
    PendingReward() { }

    internal PendingReward(Goods goods) => this.goods = goods.Name;

    /// <summary>Null if a later build has stored goods that this one does not know.</summary>
    public Goods? Goods => Goods.Find(goods);

    /// <summary>The amount that has not been given yet.</summary>
    public int AmountLeft => left;

    /// <summary>False if the player has received the whole reward, or if another save has replaced the one that contained it.</summary>
    public bool IsOwed => AllPending.Contains(this);

    /// <summary>
    /// The name of the window that hands over the reward. Empty if there is none. If the game has this window, the next start leaves the reward to it.
    /// </summary>
    [JsonInclude]
    public string KeptFor { get; set; } = "";

    /// <summary>Whether the reward is flying to its counter on the screen. If the player leaves the game meanwhile, they get the reward at once.</summary>
    [JsonIgnore]
    public bool IsFlying { get; set; }

    static List<PendingReward> AllPending => StorageController.Progress.PendingRewards;

    /// <summary>Gives the player a part of the reward, or the rest if that is less. Saves the game after the last part.</summary>
    public void Give(int part)
    {
        part = Math.Min(part, left);
        // Does nothing if the reward is no longer in the save, because a soft reset has given it or has loaded another save.
        if (part <= 0 || !AllPending.Contains(this))
            return;
        left -= part;
        if (left == 0)
            AllPending.Remove(this);
        Goods!.Give(GameController.Instance, part);
        if (left == 0)
            StorageController.Instance.SaveAll();
    }

    public void GiveAll() => Give(left);

    /// <summary>Sets the amount and saves the game. May be called again if the amount depends on a choice of the player.</summary>
    public void SetAmount(int amount)
    {
        AllPending.Remove(this);
        left = amount;
        if (left > 0)
            AllPending.Add(this);
        StorageController.Instance.SaveAll();
    }
}
