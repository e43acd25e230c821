using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// Shows the progress of the current step of the pass, and its free gift. After the last step, shows the next coins for the bank or, if it is full, the bank.
/// </summary>
public class UIBattlePassMiniPanel : GoalSign
{
    const float RewardSide = 116;

    public UIBattlePassMiniPanel()
        : base(VintoPassController.TokenIcon, () => VintoPassController.Instance.SecondsLeft) { }

    public void Show(PassProgress progress)
    {
        var settings = VintoPassPresetSettings.Current;
        if (progress.IsBankFull)
            Bar.SetData(settings.bankMost, progress.CoinsInBank);
        else
            Bar.SetData(VintoPassController.GoalOf(progress.CompletedSteps), progress.Collected);
        Reward.DestroyChildren();
        SceneObject reward =
            progress.CompletedSteps < settings.steps.Count
                ? new PackIcon(settings.steps[progress.CompletedSteps].free, RewardSide)
                : new GoodsIcon(Goods.Coins, progress.IsBankFull ? progress.CoinsInBank : settings.bankCoins, RewardSide);
        Reward.Add(reward);
    }
}
