namespace Hopreel.Common.Core.State;

/// <summary>
/// Rewards and purchases that the player has not received yet. The save records each reward as soon as it is decided, so that it cannot be lost. If this run
/// ends before the player gets the reward, the next start gives it, unless a window hands it over (<see cref="PendingReward.KeptFor"/>).
/// </summary>
public sealed partial class GameController
{
    /// <summary>
    /// Rewards that the player got when the save was loaded, because an earlier run ended too soon. The counters leave them out until the player has seen them
    /// arrive there (<see cref="CountLateReward"/>).
    /// </summary>
    public Dictionary<Goods, int> LateRewards { get; } = [];

    /// <summary>
    /// Records in the save that the player is owed a reward. When the player has seen the reward, call <see cref="PendingReward.Give"/> on the result or
    /// pass it to <c>UIAnimationAssistant.Fly</c>.
    /// </summary>
    public PendingReward AddPendingReward(Goods goods, int amount)
    {
        StorageController.Progress.Deeds++;
        var reward = new PendingReward(goods);
        reward.SetAmount(amount);
        return reward;
    }

    /// <summary>Returns what the counter of a currency shows: the player's balance without <see cref="LateRewards"/>.</summary>
    public int GetShownCurrency(SoftCurrencyType type) => Math.Max(0, GetCurrency(type) - LateRewards.GetValueOrDefault(Goods.Of(type)));

    /// <summary>Lets the counters include a part of a late reward. Call this when the player has seen that part arrive.</summary>
    public void CountLateReward(Goods goods, int part)
    {
        // Another save may have been loaded meanwhile.
        if (!LateRewards.TryGetValue(goods, out int left))
            return;
        if (left > part)
            LateRewards[goods] = left - part;
        else
            LateRewards.Remove(goods);
        if (goods.Currency is { } type)
            InvokeCurrencyChanged(type, new(GetCurrency(type), GetCurrency(type)));
    }

    void GivePendingRewards()
    {
        foreach (var reward in StorageController.Progress.PendingRewards.ToArray())
        {
            if (reward is not { Goods: { } goods, AmountLeft: > 0 } || App.Templates.Has(reward.KeptFor))
                continue;
            LateRewards[goods] = LateRewards.GetValueOrDefault(goods) + reward.AmountLeft;
            reward.GiveAll();
        }
    }

    /// <summary>Gives the player at once all rewards that are still flying to their counters. The player has seen them already.</summary>
    /// <param name="goods">The kind of reward; null for all.</param>
    public void GiveFlyingRewards(Goods? goods = null)
    {
        foreach (var reward in StorageController.Progress.PendingRewards.ToArray())
            if (reward.IsFlying && (goods == null || reward.Goods == goods))
                reward.GiveAll();
    }
}
