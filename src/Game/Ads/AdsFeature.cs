using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads.Acts;

namespace Hopreel.Game.Ads;

/// <summary>Acts of the fair that the player may watch for something, and a few that come by themselves.</summary>
public sealed class AdsFeature : Feature
{
    /// <summary>The act that comes by itself.</summary>
    public const string Interlude = "Act.Interlude";

    static readonly Dictionary<string, Func<SceneObject>> acts = new()
    {
        ["Act.JugglingBear"] = () => new JugglingBear(),
        ["Act.PopcornStall"] = () => new PopcornStall(),
        ["Act.FlyingBear"] = () => new FlyingBear(),
        ["Act.NightTrain"] = () => new NightTrain(),
        ["Act.HatTrick"] = () => new HatTrick(),
        ["Act.StrongRabbit"] = () => new StrongRabbit(),
    };

    /// <summary>Names of the acts, which <c>tools/Picture</c> draws too.</summary>
    public static string[] Acts => [.. acts.Keys];

    static AdvertisementData Data => StorageController.Part<AdvertisementData>();

    public override WindowTemplate[] Windows =>
    [
        WindowTemplate.Of<UIDailyRewardsWithWatchingAdsPopup>("DailyRewardsWithWatchingAds"),
    ];

    public override SavePart[] Save => [SavePart.Of<AdvertisementData>("adsData")];

    public override Action[] Managers => [AdvertisementManager.Wake];

    public override MapIcon[] Icons =>
    [
        new("icons/ads", "HUD.Icon.DailyAd")
        {
            Importance = Importance.High,
            Holds = () => AdvertisementManager.Instance!.LeftOnMap,
            When = () => AdvertisementManager.Instance!.SecondsLeft(PlayType.OnMapSceneDailyAds) != null,
            Opens = () => UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>(),
            SecondsLeft = () => AdvertisementManager.Instance!.SecondsToWait(PlayType.OnMapSceneDailyAds),
        },
    ];

    public override void Greet() => App.After(Banner.Delay, AdvertisementManager.Instance!.ShowBanner);

    // Only when an act may be shown at once.
    static KitButton? OfferMore(Action give) =>
        AdvertisementManager.Instance!.SecondsLeft(PlayType.OnUnlockBonus) == 0
            ? UIAdvertisementButton.Big("GiftBox.More", PlayType.OnUnlockBonus, give)
            : null;

    public override void Register()
    {
        foreach (var (name, build) in acts) App.Templates.Register(name, build);
        App.Templates.Register(Interlude, () => new Interlude());
        App.Templates.Register("Banner", () => new Banner());
        UIOpenGiftBoxPopup.OfferMore.Bring(OfferMore);
        Milestone.MoreFigures.Bring("acts", () => Data.advertisements.Sum(act => act.ever));
        foreach (var placement in Enum.GetValues<PlayType>()) Milestone.MoreFigures.Bring($"acts.{placement}", () => Data.Of(placement).ever);
    }
}
