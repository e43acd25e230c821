using Hopreel.Game.Gifts;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Ui.Rewards;
using SkiaSharp;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// The season pass: a road of steps with gifts on both sides. It knows what the player saw there last, and shows him what has come
/// since: the golden side opens, and a traveller hops on from step to step.
/// </summary>
public sealed partial class UIVintoPassPopup : UIPopupWindow
{
    /// <summary>Seconds that the player has to look first, for a hop, and for all hops at the most.</summary>
    const float LookSeconds = 1, HopSeconds = .55f, AllHopsSeconds = 3;

    /// <summary>Seconds between one lock and the next, of those in sight.</summary>
    const float LockGap = .2f;

    const int LocksInSight = 5;

    const float HopHeight = 90;

    PassPlace seen;

    /// <summary>How many steps have their golden side open, as far as the player has seen.</summary>
    int opened;

    static VintoPassController Pass => VintoPassController.Instance!;

    public override void OpenWindow()
    {
        // The map need not be waited for.
        Pass.Advance();
        base.OpenWindow();
        Refresh();
        list.ScrollTo(RowOf(seen.Step), glide: true);
        Run(ShowNews());
    }

    public override void CloseWindow()
    {
        StopRoutines();
        road.KillTweens();
        traveller.KillTweens();
        SeeAll();
        base.CloseWindow();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        BeginSeason();
        SeeAll();
        Pass.Changed += Refresh;
        Pass.SeasonBegan += BeginSeason;
    }

    protected override void OnDestroy()
    {
        if (VintoPassController.Instance is { } pass)
        {
            pass.Changed -= Refresh;
            pass.SeasonBegan -= BeginSeason;
        }
        base.OnDestroy();
    }

    SceneObject RowOf(int step) => step < rows.Length ? rows[step] : bank;

    // He stands on the step that is being filled.
    float PlaceOf(int step) => TravellerRise - VintoPassRewardPanel.RowHeight / 2 - stepLength * Math.Min(step, rows.Length - 1);

    // What the player looks at is over.
    void BeginSeason()
    {
        if (IsWindowVisible()) CloseWindow();
        var season = PassSeason.Current;
        picture.Show(season);
        panel.Ribbon.Title.Key = season.name;
        (paper.Tint, road.Colour) = (SKColor.Parse(season.paper), SKColor.Parse(season.road));
        traveller.Picture = App.Art.Get(season.traveller);
        (seen, opened) = (default, 0);
    }

    // It comes from the game server, and its price from the store.
    static void OfferTicket()
    {
        var offers = SpecialOffersController.Instance!;
        if (offers.GetShownOffers(SpecialOfferLocation.BattlePass).FirstOrDefault() is { } offer) offers.ShowSpecialOffer(offer);
        else UILostConnectionPopup.Tell(PopupMessage.WaitForIAPInitialized);
    }

    void SeeAll() => (seen, opened) = (Pass.Place, Pass.IsPayedThisMonth ? rows.Length : 0);

    void Refresh()
    {
        if (!IsWindowVisible()) return;
        bool isGolden = opened == rows.Length;
        for (int step = 0; step < rows.Length; step++) rows[step].Show(step < seen.Step, step < opened);
        road.SetData(rows.Length, seen.Step);
        bank.Show(seen, isGolden);
        ShowGoal();
        (golden.Active, activate.Active) = (isGolden, !isGolden);
        traveller.Y = PlaceOf(seen.Step);
    }

    void ShowGoal()
    {
        var settings = VintoPassPresetSettings.Current;
        sign.Bar.SetData(VintoPassController.GoalOf(seen.Step), seen.Collected);
        sign.Reward.DestroyChildren();
        SceneObject reward = seen.Step < rows.Length ? new PackIcon(settings.steps[seen.Step].free, RewardSide) : new GoodsIcon(Goods.Coins, settings.bankCoins, RewardSide);
        sign.Reward.Add(reward);
    }

    IEnumerator<Wait> ShowNews()
    {
        yield return Wait.Seconds(LookSeconds);
        if (Pass.IsPayedThisMonth && opened < rows.Length) yield return Wait.For(Run(OpenLocks()));
        float seconds = Math.Min(HopSeconds, AllHopsSeconds / Math.Max(1, Pass.Place.Step - seen.Step));
        while (seen.Step < Pass.Place.Step) yield return Wait.For(Run(Hop(seconds)));
        if (seen == Pass.Place) yield break;
        // Tokens for the running step, or coins in the bank.
        seen = Pass.Place;
        Refresh();
    }

    IEnumerator<Wait> Hop(float seconds)
    {
        int next = seen.Step + 1;
        list.ScrollTo(RowOf(next), glide: true);
        Tweens.Value(road.Reached, UIProgressLine.ShareOf(next, rows.Length), seconds, part => road.Reached = part, road);
        var (from, to) = (PlaceOf(seen.Step), PlaceOf(next));
        Tweens.Value(0, 1, seconds, part => traveller.Y = float.Lerp(from, to, part) + 4 * HopHeight * part * (1 - part), traveller).Ease(Ease.InOutSine);
        AudioManager.PlayUISound("traveller");
        yield return Wait.Seconds(seconds);
        seen = new(next, 0, seen.Bank);
        Refresh();
    }

    IEnumerator<Wait> OpenLocks()
    {
        list.ScrollTo(rows[0]);
        for (opened = 1; opened <= LocksInSight; opened++)
        {
            Refresh();
            Flight.Burst(this, rows[opened - 1].LockPlace, .5f);
            AudioManager.PlayUISound("lock_open");
            yield return Wait.Seconds(LockGap);
        }
        opened = rows.Length;
        Refresh();
        AudioManager.PlayUISound("taskhit");
        list.ScrollTo(RowOf(seen.Step), glide: true);
        yield return Wait.Seconds(LookSeconds);
    }
}
