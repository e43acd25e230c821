using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Social.Sharing;

/// <summary>What players can tell others outside the game: photographs of great moments, a rating, and the game's page in the social network.</summary>
public sealed class SharingFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [
            WindowTemplate.Of<UISysSharePopup>("SysSharePopup"),
            WindowTemplate.Of<UIFollowUsPopup>("FollowUSPopup"),
            WindowTemplate.Of<UIRateUsPopup>("RateUsPopup"),
        ];

    public override TooltipData[] Tooltips =>
        [
            new WindowTooltip("FollowUSPopup", game => Links.HasOurPages && game.GetSpinCount() >= 100 && !StorageController.Progress.EverFollowUs)
            {
                MaxTimes = 2,
            },
            new WindowTooltip("RateUsPopup", UIRateUsPopup.IsGoodMoment) { MaxTimes = UIRateUsPopup.MaxTimesAsked },
        ];
}
