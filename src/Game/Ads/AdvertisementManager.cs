using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Phone;

namespace Hopreel.Game.Ads;

/// <summary>Knows when an act may be offered, shows one at a time, counts it, and calls back whoever has offered it.</summary>
public sealed class AdvertisementManager : SceneSingleton<AdvertisementManager>
{
    /// <summary>Whoever has as many carrots goes on playing without help.</summary>
    const int Enough = 10;

    readonly AdvertisementSettings settings = ResourceManager.GetSettings<AdvertisementSettings>();
    readonly Dictionary<PlayType, int> rests = [];

    static AdvertisementData Data => StorageController.Part<AdvertisementData>();

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    /// <summary>Since the last act anywhere, or since the start.</summary>
    static double SecondsSinceAny =>
        Data.advertisements.Select(last => DateTimeUtils.GetCurrentTime() - (double)last.time).Append(App.Clock.Now).Min();

    IAdvertisement Source => new FairActs(AdsFeature.Acts, AdsFeature.Interlude, settings.actsFail);

    /// <summary>An act would keep the player going. Nobody else is asked where he wants something else; he finds the acts in places of their own.</summary>
    public static bool Helps => GameController.Instance!.getCarrots() < Enough;

    /// <summary>Whether an act is on, or its curtain still moves.</summary>
    public bool IsShowing { get; private set; }

    /// <summary>Which of its day the last act was, counted where it was shown: 1 for the first.</summary>
    public int Number { get; private set; }

    /// <summary>How many of the map's own the player may still watch today, once the next one can begin.</summary>
    public int LeftOnMap => SecondsLeft(PlayType.OnMapSceneDailyAds) == 0
        ? settings.placements[PlayType.OnMapSceneDailyAds].watchLimitsEachDay - CountToday(PlayType.OnMapSceneDailyAds)
        : 0;

    /// <summary>Seconds until one may be shown there, 0 for now; null when this player gets none there.</summary>
    public int? SecondsLeft(PlayType placement)
    {
        if (settings.placements.GetValueOrDefault(placement) is not { } row || !IsFor(row)) return null;
        if (CountToday(placement) >= row.watchLimitsEachDay) return DateTimeUtils.GetCurrentLocalDate24HourTimeUtc() - DateTimeUtils.GetCurrentLocalTime();
        int now = DateTimeUtils.GetCurrentTime();
        var last = Data.Of(placement);
        // After a clock that ran ahead was set right, nobody waits longer than usual.
        last.time = Math.Min(last.time, now);
        return Math.Max(now, last.time + row.time) - now;
    }

    /// <summary>For a countdown: null when there is nothing to wait for.</summary>
    public int? SecondsToWait(PlayType placement) => SecondsLeft(placement) is > 0 and var left ? left : null;

    /// <summary>How many were shown there today.</summary>
    public int CountToday(PlayType placement) => Data.Of(placement).Today;

    /// <summary>
    /// Shows an act that the player has asked for, and calls back when it is over, however long he has watched it. If there is
    /// none, he is told so and may try again.
    /// </summary>
    public void Show(PlayType placement, Action whenOver)
    {
        if (!IsShowing && SecondsLeft(placement) == 0) Show(AdKind.Rewarded, placement, whenOver);
    }

    /// <summary>The player rests. Now and then a short act comes by itself, and brings something.</summary>
    /// <param name="placement">After what: a mini-game, the machine, or a spin that he could not pay.</param>
    public void ShowInterlude(PlayType placement)
    {
        var config = RemoteConfig.Current;
        int interval = placement switch
        {
            PlayType.ILLevelQuit => config.RT_IL_LevelQuit_INTERVAL,
            PlayType.ILOutOfMove => config.RT_IL_OutOfMove_INTERVAL,
            _ => config.RT_IL_LEVELCOMPLETE_INTERVAL,
        };
        if (interval <= 0 || IsShowing || SecondsLeft(placement) != 0 || GameController.Instance!.GetSpinCount() < config.RT_IL_LEVELCOMPLETE) return;
        int rested = rests[placement] = rests.GetValueOrDefault(placement) + 1;
        if (rested < interval || SecondsSinceAny < settings.placements[placement].time) return;
        rests[placement] = 0;
        Show(AdKind.Interstitial, placement, () =>
        {
            foreach (var reward in GiftPack.Of("AdsGifts").Owe()) UIAnimationAssistant.main.Fly(reward);
        });
    }

    /// <summary>Tells of the day's acts, once on each day, unless the player has bought something, is busy or knows them by now.</summary>
    public void ShowBanner()
    {
        bool isTime = RemoteConfig.Current.RT_BANNER_ON_LVL is > 0 and var spins && GameController.Instance!.GetSpinCount() >= spins;
        bool isNews = CountToday(PlayType.OnMapSceneDailyAds) == 0 && SecondsLeft(PlayType.OnMapSceneDailyAds) == 0;
        if (isTime && isNews && !History.IsDepositor() && UIGameWindow.IsQuiet && DateTimeUtils.MoveOn(ref Data.bannerDay)) App.Scenes.Current?.Add(new Banner());
    }

    static bool IsFor(AdvertisementSettings.Placement row) =>
        !ResourceManager.GetGeneralSettings().DisableWatchAD
        && GameController.Instance!.HighestLevel >= row.levelUnlock
        && DateTimeUtils.GetCurrentTime() >= History.FirstLaunchUnixTime + row.daysFromRegistraton * DateTimeUtils.SECONDS_IN_DAY
        && (row.iAPUserCanWatch || !History.IsDepositor());

    void Show(AdKind kind, PlayType placement, Action whenOver)
    {
        List<PendingReward> amends = [];
        IsShowing = true;
        Source.Show(kind, status =>
        {
            AnalyticsController.Track(new AdStatusChanged(kind, $"{placement}", status));
            switch (status)
            {
                case AdStatus.Displayed:
                    Number = Data.Of(placement).Count();
                    // Whoever is torn out of it finds something at the next start. Hardly anybody gets it, so nobody is told that it was given.
                    amends = [.. GiftPack.Of("UnfinishedAct").Draw().Select(gift => gift.Owe())];
                    AudioManager.Instance!.SetADVolume = 0;
                    break;
                case AdStatus.Clicked:
                    AudioManager.Instance!.PlayAdSound("applause");
                    break;
                case AdStatus.Hidden:
                    IsShowing = false;
                    AudioManager.Instance!.SetADVolume = 1;
                    foreach (var reward in amends) reward.Become(0);
                    whenOver();
                    break;
                case AdStatus.Failed:
                    IsShowing = false;
                    if (kind == AdKind.Rewarded) UILostConnectionPopup.Tell(PopupMessage.FailedToGetAd);
                    break;
            }
        });
    }
}
