namespace Hopreel.Common.Core.State;

/// <summary>
/// What the player has won or bought and does not have yet. From the moment it is decided it stands in the save, so it
/// comes whatever happens: in this run, or at the next start.
/// </summary>
public sealed partial class GameController
{
    /// <summary>What this start has given because an earlier run ended too soon. Whoever tells the player empties it.</summary>
    public Dictionary<Goods, int> Arrived { get; } = [];

    /// <summary>Promises the player something, and saves that. Let it land when he has seen it, or let it fly.</summary>
    public PendingReward Owe(Goods goods, int amount)
    {
        StorageController.Progress.Deeds++;
        var reward = new PendingReward(goods);
        reward.Become(amount);
        return reward;
    }

    void GiveWhatIsOwed()
    {
        foreach (var reward in StorageController.Progress.PendingRewards.ToArray())
        {
            if (reward is not { Goods: { } goods, Left: > 0 } || App.Templates.Has(reward.KeptFor)) continue;
            Arrived[goods] = Arrived.GetValueOrDefault(goods) + reward.Left;
            reward.LandAll();
        }
    }

    // The player has seen it.
    void LandWhatIsOnItsWay()
    {
        foreach (var reward in StorageController.Progress.PendingRewards.ToArray())
            if (reward.IsOnItsWay) reward.LandAll();
    }
}
