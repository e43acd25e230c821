using Hopreel.Game.Ui.Hud;

namespace Hopreel.Game.Ads;

/// <summary>Ads that pay, and those that do not.</summary>
public sealed class AdsFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<AdvertisementData>("adsData")];

    public override MapIcon[] Icons => [new("icons/ads", "HUD.Icon.DailyAd", "DailyRewardsWithWatchingAds", UINotificationNames.WatchAdIcon)];
}
