using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>Shows the current step of the pass: its progress and its gift.</summary>
public class UIBattlePassMiniPanel : GoalSign
{
    const float RewardSide = 116;

    public UIBattlePassMiniPanel() : base(VintoPassController.TokenIcon, () => VintoPassController.Instance!.SecondsLeft) { }

    public void Show(PassPlace place)
    {
        var settings = VintoPassPresetSettings.Current;
        Bar.SetData(VintoPassController.GoalOf(place.Step), place.Collected);
        Reward.DestroyChildren();
        SceneObject reward = place.Step < settings.steps.Count
            ? new PackIcon(settings.steps[place.Step].free, RewardSide)
            : new GoodsIcon(Goods.Coins, settings.bankCoins, RewardSide);
        Reward.Add(reward);
    }
}
