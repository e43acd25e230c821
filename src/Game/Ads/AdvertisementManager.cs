using Hopreel.Common.Gifts;
using Hopreel.Phone;

namespace Hopreel.Game.Ads;

/// <summary>
/// Decides when an act (a short show in place of an ad) may be offered, shows it and counts it. Only one act runs at a time. When the act is over, this
/// class calls back the code that offered it.
/// </summary>
public sealed class AdvertisementManager : SceneSingleton<AdvertisementManager>
{
    /// <summary>With at least this many carrots, a player can go on playing without the help of an act.</summary>
    const int EnoughCarrots = 10;

    readonly AdvertisementSettings settings = ResourceManager.GetNewestSettings<AdvertisementSettings>();
    readonly Dictionary<PlayType, int> breakCounts = [];

    static AdvertisementData Data => StorageController.Part<AdvertisementData>();

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    /// <summary>
    /// Seconds since the last act in any placement, or since the start of the game if that is less. Ignores times in the future, which were stored while the
    /// computer's clock was ahead.
    /// </summary>
    static double SecondsSinceLastAct =>
        Data.advertisements.Select(last => DateTimeUtils.GetCurrentTime() - (double)last.time).Where(seconds => seconds >= 0).Append(App.Clock.Now).Min();

    IAdvertisement Source => new FairActs(AdsFeature.Acts, AdsFeature.Interlude, settings.actsFail);

    /// <summary>
    /// Whether the player is short of carrots, so that an act would let them go on playing. Only then does the slot machine show its button that offers
    /// carrots for an act.
    /// </summary>
    public static bool IsShortOfCarrots => GameController.Instance.getCarrots() < EnoughCarrots;

    /// <summary>Whether acts ever start by themselves, until the player makes a larger purchase.</summary>
    public static bool HasInterludes =>
        !ResourceManager.GetGeneralSettings().DisableWatchAD
        && RemoteConfig.Current is { RT_IL_LEVELCOMPLETE_INTERVAL: > 0 } or { RT_IL_LevelQuit_INTERVAL: > 0 } or { RT_IL_OutOfMove_INTERVAL: > 0 };

    /// <summary>Whether an act is running or its curtain is still moving.</summary>
    public bool IsShowing { get; private set; }

    /// <summary>The position of the last act among the acts of its placement on that day. The first act is 1.</summary>
    public int LastActNumber { get; private set; }

    /// <summary>How many acts a day the player can watch from the icon on the map.</summary>
    public int ActsADayOnMap => settings.placements[PlayType.OnMapSceneDailyAds].watchLimitsEachDay;

    /// <summary>How many more acts the player can watch today from the icon on the map; 0 until the next one can start.</summary>
    public int ActsLeftOnMap => SecondsUntilAct(PlayType.OnMapSceneDailyAds) == 0 ? ActsADayOnMap - CountToday(PlayType.OnMapSceneDailyAds) : 0;

    /// <summary>Seconds until an act may be shown in this placement, 0 if it may be shown now. Null if this player gets no acts there.</summary>
    public int? SecondsUntilAct(PlayType placement)
    {
        if (settings.placements.GetValueOrDefault(placement) is not { watchLimitsEachDay: > 0 } row || !IsAllowed(row))
            return null;
        var last = Data.Of(placement);
        // Counts from the stored day, which is tomorrow if the player has travelled west.
        if (last.Today >= row.watchLimitsEachDay)
            return last.day + DateTimeUtils.SECONDS_IN_DAY - DateTimeUtils.GetCurrentLocalTime();
        int now = DateTimeUtils.GetCurrentTime();
        // Corrects a time in the future, which was stored while the computer's clock was ahead. Otherwise the player would have to wait longer than
        // usual.
        last.time = Math.Min(last.time, now);
        return Math.Max(now, last.time + row.time) - now;
    }

    /// <summary>
    /// Seconds until an act may be shown in this placement, for a countdown. Null if an act may be shown now, or if this player gets no acts there.
    /// </summary>
    public int? CountdownToAct(PlayType placement) => SecondsUntilAct(placement) is > 0 and var left ? left : null;

    /// <summary>How many acts were shown in this placement today.</summary>
    public int CountToday(PlayType placement) => Data.Of(placement).Today;

    /// <summary>
    /// Shows an act that the player has asked for, and calls back when it is over, even if the player left early. Does nothing if another act is running, or
    /// if none may be shown in this placement now. If the act cannot start, the player is told so and may try again; then there is no callback.
    /// </summary>
    public void Show(PlayType placement, Action whenOver)
    {
        if (!IsShowing && SecondsUntilAct(placement) == 0)
            Show(AdKind.Rewarded, placement, whenOver);
    }

    /// <summary>
    /// Called when the player takes a break. After some of these breaks a short act starts by itself, and the player gets a gift for it.
    /// </summary>
    /// <param name="placement">What came before the break: a mini-game, the slot machine, or a spin that the player could not pay for.</param>
    public void ShowInterlude(PlayType placement)
    {
        if (ResourceManager.GetGeneralSettings() is { EnableGodFinger: true, _disableAdIL: true })
            return;
        var config = RemoteConfig.Current;
        int interval = placement switch
        {
            PlayType.ILLevelQuit => config.RT_IL_LevelQuit_INTERVAL,
            PlayType.ILOutOfMove => config.RT_IL_OutOfMove_INTERVAL,
            _ => config.RT_IL_LEVELCOMPLETE_INTERVAL,
        };
        if (interval <= 0 || IsShowing || SecondsUntilAct(placement) is not { } wait || GameController.Instance.GetSpinCount() < config.RT_IL_LEVELCOMPLETE)
            return;
        int breaks = breakCounts[placement] = breakCounts.GetValueOrDefault(placement) + 1;
        if (breaks < interval || wait > 0 || SecondsSinceLastAct < settings.placements[placement].time)
            return;
        breakCounts[placement] = 0;
        Show(AdKind.Interstitial, placement, () =>
        {
            foreach (var reward in GiftPack.Of("AdsGifts").RecordAsPending())
                UIAnimationAssistant.main.Fly(reward);
        });
    }

    /// <summary>
    /// Shows a banner for today's acts, at most once a day. Newcomers, players who have ever made a larger purchase, and players who have
    /// already watched one of these acts today do not see it.
    /// </summary>
    public void ShowBanner()
    {
        bool isTime = RemoteConfig.Current.RT_BANNER_ON_LVL is > 0 and var spins && GameController.Instance.GetSpinCount() >= spins;
        bool isNews = CountToday(PlayType.OnMapSceneDailyAds) == 0 && SecondsUntilAct(PlayType.OnMapSceneDailyAds) == 0;
        if (isTime && isNews && !History.IsDepositor() && DateTimeUtils.TryStartNewDay(ref Data.bannerDay))
            App.Scenes.Current?.Add(new Banner());
    }

    /// <summary>Reports what happens to an act or its banner. <see cref="Ad"/> lists the texts and numbers for it.</summary>
    public void Report(PlayType placement, string target, int end) => AnalyticsController.Track(new Ad(target, end, $"{placement}", CountToday(placement)));

    static bool IsAllowed(AdvertisementSettings.Placement row) =>
        !ResourceManager.GetGeneralSettings().DisableWatchAD
        && GameController.Instance.HighestLevel >= row.levelUnlock
        && History.GetDaysFromFirstLaunch() >= row.daysFromRegistraton
        && (row.iAPUserCanWatch || !History.IsDepositor());

    void Show(AdKind kind, PlayType placement, Action whenOver)
    {
        List<PendingReward> compensation = [];
        IsShowing = true;
        Source.Show(kind, status =>
        {
            switch (status)
            {
                case AdStatus.Displayed:
                    Report(placement, kind == AdKind.Rewarded ? "RewardVideo" : "buttonClick", kind == AdKind.Rewarded ? 3 : 7);
                    // Operators' reports count the acts also as clicks of this name.
                    AnalyticsController.Click("ShowAD");
                    LastActNumber = Data.Of(placement).Count();
                    // Records a gift that the player gets at the next start if the game ends during the act. If the act ends normally, the gift is
                    // cancelled. That is the usual case, so the gift is not reported as given.
                    compensation = [.. GiftPack.Of("UnfinishedAct").Draw().Select(gift => gift.RecordAsPending())];
                    AudioManager.Instance.SetADVolume = 0;
                    break;
                case AdStatus.Clicked:
                    Report(placement, kind == AdKind.Rewarded ? "RewardVideo" : "Intertitial", 4);
                    AudioManager.Instance.PlayAdSound("applause");
                    break;
                case AdStatus.Hidden:
                    IsShowing = false;
                    AudioManager.Instance.SetADVolume = 1;
                    foreach (var reward in compensation)
                        reward.SetAmount(0);
                    AnalyticsController.GiveForAct($"{placement}", whenOver);
                    break;
                case AdStatus.Failed:
                    IsShowing = false;
                    if (kind != AdKind.Rewarded)
                        break;
                    Report(placement, "buttonFailed", 6);
                    UILostConnectionPopup.Tell(PopupMessage.FailedToGetAd);
                    break;
            }
        });
    }
}
