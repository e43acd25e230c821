using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// The window of the season pass: a road of steps with gifts on both sides. Animations show what has changed since the player last looked: padlocks open
/// on the golden side, and the traveller (a small character) hops from step to step.
/// </summary>
public sealed partial class UIVintoPassPopup : UIPopupWindow
{
    /// <summary>Seconds in which the player can look at the window before an animation begins.</summary>
    const float LookSeconds = 1;

    /// <summary>Seconds for one hop of the traveller.</summary>
    const float HopSeconds = .55f;

    /// <summary>Seconds for all hops together, at most. If there are many, each hop is faster.</summary>
    const float AllHopsSeconds = 3;

    /// <summary>
    /// Seconds from one opening padlock to the next. Only the first <see cref="LocksInSight"/> padlocks open one by one, because the others are further
    /// down in the list.
    /// </summary>
    const float LockInterval = .2f;

    const int LocksInSight = 5;

    const float HopHeight = 90;

    /// <summary>How many padlocks the running animation has opened. 0 when it is not running.</summary>
    int openedLocks;

    static VintoPassController Pass => VintoPassController.Instance;

    static PassProgress SeenProgress => Pass.SeenProgress;

    public override void OpenWindow()
    {
        ShowSeason();
        // Cancels the announcement of the season, because the player already looks at the pass. New tokens count at once, without their flight on the
        // map.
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
        StopAnimations();
        Run(AnimateNews());
    }

    public override void CloseWindow()
    {
        StopAnimations();
        road.KillTweens();
        traveller.KillTweens();
        Pass.SeenProgress = Pass.Progress;
        base.CloseWindow();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var pass = Pass;
        pass.Changed += Refresh;
        // Closes the window because the player is looking at the old season. The window keeps the look of that season until it opens again.
        pass.SeasonBegan += CloseWindow;
        WhenDestroyed(() =>
        {
            pass.Changed -= Refresh;
            pass.SeasonBegan -= CloseWindow;
        });
    }

    SceneObject RowOf(int step) => step < rows.Length ? rows[step] : bank;

    // The traveller stands on the step that is being filled.
    float GetTravellerY(int step) => TravellerRise - Headroom - VintoPassRewardPanel.RowHeight / 2 - StepLength * Math.Min(step, rows.Length - 1);

    void ShowSeason()
    {
        var season = PassSeason.Current;
        picture.Show(season);
        panel.Ribbon.Title.Key = season.name;
        (paper.Tint, road.Colour) = (season.paper, season.road);
        traveller.Picture = App.Art.Get(season.traveller);
    }

    // Shows a message if there is no offer yet, because the offer comes from the game server and its price from the store.
    internal static void OfferTicket()
    {
        var offers = SpecialOffersController.Instance;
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
        completedSteps.Text = $"{SeenProgress.CompletedSteps}/{rows.Length}";
        (golden.Active, activate.Active) = (SeenProgress.HasGoldenTicket, !SeenProgress.HasGoldenTicket);
        traveller.Y = GetTravellerY(SeenProgress.CompletedSteps);
    }

    void StopAnimations()
    {
        StopRoutines();
        openedLocks = 0;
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
        // Shows the rest of the progress without an animation: tokens for the current step, or coins in the bank.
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
        // Fills the bar of the completed step. Otherwise, the bar would go straight to the next step.
        int goal = VintoPassController.GoalOf(SeenProgress.CompletedSteps);
        sign.Bar.SetData(goal, goal, SeenProgress.Collected, needAnimation: true);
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
