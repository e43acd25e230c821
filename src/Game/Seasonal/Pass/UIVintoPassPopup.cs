using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using SkiaSharp;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// The window of the season pass: a road of steps with gifts on both sides. It remembers what the player saw last, and shows with animations what has
/// changed since: the golden side is unlocked, and a traveller hops from step to step.
/// </summary>
public sealed partial class UIVintoPassPopup : UIPopupWindow
{
    /// <summary>Seconds before the animations begin, for one hop, and for all hops together at most.</summary>
    const float LookSeconds = 1,
        HopSeconds = .55f,
        AllHopsSeconds = 3;

    /// <summary>Seconds from one opening padlock to the next. Only the first padlocks are opened one by one, as the others are out of view.</summary>
    const float LockInterval = .2f;

    const int LocksInSight = 5;

    const float HopHeight = 90;

    /// <summary>How many padlocks the running animation has opened. 0 when it is not running.</summary>
    int openedLocks;

    static VintoPassController Pass => VintoPassController.Instance!;

    static PassProgress SeenProgress => Pass.SeenProgress;

    public override void OpenWindow()
    {
        // A player who opens the pass needs no announcement of the season any more. The tokens that would arrive on the map arrive here at once.
        Pass.MarkSeasonAsShown();
        Pass.Advance();
        base.OpenWindow();
        Refresh();
        list.ScrollTo(RowOf(SeenProgress.CompletedSteps), smooth: true);
        ShowNews();
        VintoPassController.ShowEndedSeason();
    }

    /// <summary>Shows with animations what has changed since the player last looked at the pass.</summary>
    public void ShowNews()
    {
        StopRoutines();
        Run(AnimateNews());
    }

    public override void CloseWindow()
    {
        StopRoutines();
        road.KillTweens();
        traveller.KillTweens();
        Pass.SeenProgress = Pass.Progress;
        base.CloseWindow();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        BeginSeason();
        var pass = Pass;
        pass.Changed += Refresh;
        pass.SeasonBegan += BeginSeason;
        WhenDestroyed(() =>
        {
            pass.Changed -= Refresh;
            pass.SeasonBegan -= BeginSeason;
        });
    }

    SceneObject RowOf(int step) => step < rows.Length ? rows[step] : bank;

    // The traveller stands on the step that is being filled.
    float GetTravellerY(int step) => TravellerRise - Headroom - VintoPassRewardPanel.RowHeight / 2 - StepLength * Math.Min(step, rows.Length - 1);

    // If the window is open, the player is looking at the old season, so it closes.
    void BeginSeason()
    {
        if (IsWindowVisible())
            CloseWindow();
        var season = PassSeason.Current;
        picture.Show(season);
        panel.Ribbon.Title.Key = season.name;
        (paper.Tint, road.Colour) = (SKColor.Parse(season.paper), SKColor.Parse(season.road));
        traveller.Picture = App.Art.Get(season.traveller);
    }

    // There may be no offer yet: it comes from the game server, and its price from the store.
    internal static void OfferTicket()
    {
        var offers = SpecialOffersController.Instance!;
        if (offers.GetShownOffers(SpecialOfferLocation.BattlePass).FirstOrDefault() is { } offer)
            offers.ShowSpecialOffer(offer);
        else
            UILostConnectionPopup.Tell(IapController.UnavailableMessage);
    }

    void Refresh()
    {
        if (!IsWindowVisible())
            return;
        for (int step = 0; step < rows.Length; step++)
            rows[step].Show(step < SeenProgress.CompletedSteps, SeenProgress.HasGoldenTicket || step < openedLocks);
        road.SetData(rows.Length, SeenProgress.CompletedSteps);
        bank.Show(SeenProgress);
        sign.Show(SeenProgress);
        (golden.Active, activate.Active) = (SeenProgress.HasGoldenTicket, !SeenProgress.HasGoldenTicket);
        traveller.Y = GetTravellerY(SeenProgress.CompletedSteps);
    }

    IEnumerator<Wait> AnimateNews()
    {
        yield return Wait.Seconds(LookSeconds);
        if (Pass.Progress.HasGoldenTicket && !SeenProgress.HasGoldenTicket)
            yield return Wait.For(Run(OpenLocks()));
        float seconds = Math.Min(HopSeconds, AllHopsSeconds / Math.Max(1, Pass.Progress.CompletedSteps - SeenProgress.CompletedSteps));
        while (SeenProgress.CompletedSteps < Pass.Progress.CompletedSteps)
            yield return Wait.For(Run(Hop(seconds)));
        if (SeenProgress == Pass.Progress)
            yield break;
        // What remains are tokens for the current step or coins in the bank, which need no animation.
        Pass.SeenProgress = Pass.Progress;
        Refresh();
    }

    IEnumerator<Wait> Hop(float seconds)
    {
        int next = SeenProgress.CompletedSteps + 1;
        list.ScrollTo(RowOf(next), smooth: true);
        Tweens.Value(road.Reached, UIProgressLine.ShareOf(next, rows.Length), seconds, part => road.Reached = part, road);
        var (from, to) = (GetTravellerY(SeenProgress.CompletedSteps), GetTravellerY(next));
        Tweens.Value(0, 1, seconds, part => traveller.Y = float.Lerp(from, to, part) + 4 * HopHeight * part * (1 - part), traveller).Ease(Ease.InOutSine);
        AudioManager.PlayUISound("traveller");
        yield return Wait.Seconds(seconds);
        Pass.SeenProgress = SeenProgress with { CompletedSteps = next, Collected = 0 };
        Refresh();
    }

    IEnumerator<Wait> OpenLocks()
    {
        list.ScrollTo(rows[0]);
        foreach (var row in rows.Take(LocksInSight))
        {
            Flight.Burst(this, row.LockPosition, .5f);
            openedLocks++;
            Refresh();
            AudioManager.PlayUISound("lock_open");
            yield return Wait.Seconds(LockInterval);
        }
        openedLocks = 0;
        Pass.SeenProgress = SeenProgress with { HasGoldenTicket = true };
        Refresh();
        AudioManager.PlayUISound("taskhit");
        list.ScrollTo(RowOf(SeenProgress.CompletedSteps), smooth: true);
        yield return Wait.Seconds(LookSeconds);
    }
}
