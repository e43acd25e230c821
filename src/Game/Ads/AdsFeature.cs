using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads.Acts;

namespace Hopreel.Game.Ads;

/// <summary>Acts: short animated scenes in place of video ads, each with a reward. The player asks for most of them; one starts by itself.</summary>
public sealed class AdsFeature : Feature
{
    /// <summary>Template name of the act that starts by itself.</summary>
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

    /// <summary>Template names of the acts that the player can ask for. The game picks one at random. <c>tools/Picture</c> can draw them by name.</summary>
    public static string[] Acts => [.. acts.Keys];

    static AdvertisementData Data => StorageController.Part<AdvertisementData>();

    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIDailyRewardsWithWatchingAdsPopup>("DailyRewardsWithWatchingAds")];

    public override SavePart[] SaveParts => [SavePart.Of<AdvertisementData>("adsData")];

    public override Action[] Managers => [AdvertisementManager.EnsureCreated];

    public override MapIcon[] Icons =>
        [
            new("icons/ads", "HUD.Icon.DailyAd")
            {
                Importance = Importance.High,
                NewsCount = () => AdvertisementManager.Instance.ActsLeftOnMap,
                ShouldShow = () => AdvertisementManager.Instance.SecondsUntilAct(PlayType.OnMapSceneDailyAds) != null,
                OpenWindow = () => UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>(),
                SecondsLeft = () => AdvertisementManager.Instance.CountdownToAct(PlayType.OnMapSceneDailyAds),
            },
        ];

    public override void QueueAnnouncements() => UIGameWindow.Instance!.Run(AnnounceActs());

    // Waits until the player looks at the map, because they may be at the slot machine by then.
    static IEnumerator<Wait> AnnounceActs()
    {
        yield return Wait.Seconds(Banner.Delay);
        yield return Wait.For(UIGameWindow.Instance!.Run(UIGameWindow.WaitUntilMayShowReward(Banner.QuietSeconds)));
        AdvertisementManager.Instance.ShowBanner();
    }

    // Returns null if no act can be shown now.
    static KitButton? CreateExtraGiftButton(Action give) =>
        AdvertisementManager.Instance.SecondsUntilAct(PlayType.OnUnlockBonus) == 0
            ? UIAdvertisementButton.CreateLarge("GiftBox.More", PlayType.OnUnlockBonus, give)
            : null;

    public override void Register()
    {
        foreach (var (name, build) in acts)
            App.Templates.Register(name, build);
        App.Templates.Register(Interlude, () => new Interlude());
        App.Templates.Register("Banner", () => new Banner());
        UIOpenGiftBoxPopup.CreateExtraGiftButton.Supply(CreateExtraGiftButton);
        AnalyticsController.MoreFigures.Supply("rew_today", () => Data.CountToday(isInterlude: false));
        AnalyticsController.MoreFigures.Supply("il_today", () => Data.CountToday(isInterlude: true));
        AnalyticsController.MoreFigures.Supply("ads", () => Data.advertisements.Sum(act => act.ever));
        foreach (var placement in Enum.GetValues<PlayType>())
        {
            AnalyticsController.MoreFigures.Supply($"acts.{placement}", () => Data.Of(placement).ever);
            AnalyticsController.MoreFigures.Supply($"offers.{placement}", () => Data.Of(placement).offered);
        }
    }
}
