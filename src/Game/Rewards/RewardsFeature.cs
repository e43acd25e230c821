using Hopreel.Game.Rewards.Daily;
using Hopreel.Game.Rewards.Gifts;
using Hopreel.Game.Rewards.Quests;
using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Rewards;

/// <summary>Something new every day: the daily bonus, quests and the bonus wheel.</summary>
public sealed class RewardsFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIOpenGiftBoxPopup>("OpenGiftBoxPopup")];

    public override SavePart[] Save => [SavePart.Of<DailyBonusData>("dailyBonusData"), SavePart.Of<DailyQuestData>("dailyQuestData")];

    public override MapIcon[] Icons => [new("icons/bonus-wheel", "HUD.Icon.Wheel", "Turnplate")];
}
