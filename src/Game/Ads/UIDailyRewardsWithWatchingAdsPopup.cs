using Hopreel.Common.Gifts;
using Hopreel.Game.Ads.Acts;

namespace Hopreel.Game.Ads;

/// <summary>
/// Offers up to three acts (short shows in place of ads) a day, each for a better gift than the one before. A bear juggles the gifts that are left.
/// </summary>
public sealed class UIDailyRewardsWithWatchingAdsPopup : UIPopupWindow
{
    const PlayType Placement = PlayType.OnMapSceneDailyAds;
    const float StageHeight = 520,
        BearScale = .8f,
        CardWidth = 220,
        CardHeight = 180,
        BoxSide = 120,
        TickSide = 84;

    /// <summary>Seconds that the bar takes to reach the next step.</summary>
    const float BarTime = 1;

    /// <summary>Seconds that a tick takes to appear.</summary>
    const float TickTime = .5f;

    /// <summary>The objects that the bear juggles: small pictures of the steps' gift boxes.</summary>
    static readonly string[] boxes = ["icons/gift-green", "icons/gift-blue", "icons/gift"];

    readonly KitBar bar = new(PopupPanel.ContentWidth, BarColour.Violet);
    readonly Image[] ticks =
    [
        .. Enumerable
            .Range(0, Steps)
            .Select(_ => new KitIcon("icons/tick", TickSide)
            {
                Anchor = Anchor.TopRight,
                X = -12,
                Y = -12,
                Fill = Fill.ToRight,
            }),
    ];
    readonly SceneObject stage = new("Stage")
    {
        Width = PopupPanel.ContentWidth,
        Height = StageHeight,
        Children = [Sparkle.Rays(700)],
    };
    Juggler bear = new();
    int watchedInLastFrame;

    /// <summary>How many acts the player can watch a day. There are no more than three gifts, even if the settings allow more acts.</summary>
    static int Steps => Math.Clamp(AdvertisementManager.Instance.ActsADayOnMap, 1, boxes.Length);

    static int Watched => Math.Clamp(AdvertisementManager.Instance.CountToday(Placement), 0, Steps);

    public override void OpenWindow()
    {
        ShowToday();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        Show(
            new PopupPanel("DailyAds.Title")
            {
                Gap = 30,
                Children =
                [
                    stage,
                    new Row(40) { Children = [.. ticks.Select(Card)] },
                    bar,
                    UIAdvertisementButton.CreateLarge("DailyAds.Watch", Placement, GiveStep),
                ],
            }
        );
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // Starts again from the first act when a new day has begun. An act that is still running counts for the old day, and the window closes after its
        // gift.
        if (Watched < watchedInLastFrame && !AdvertisementManager.Instance.IsShowing)
            ShowToday();
        watchedInLastFrame = Watched;
    }

    static GiftPack PackOf(int step) => GiftPack.Of($"DailyAct{step}");

    static Image Card(Image tick, int step) =>
        new("kit/row")
        {
            Width = CardWidth,
            Height = CardHeight,
            Children = [new PackIcon(PackOf(step + 1), BoxSide), tick],
        };

    void ShowToday()
    {
        ShowSteps(Watched);
        bar.SetData(Steps, Watched);
    }

    void ShowSteps(int done)
    {
        bear.Destroy();
        bear = stage.Add(new Juggler { Anchor = Anchor.Bottom, Scale = BearScale });
        for (int step = done; step < Steps; step++)
            bear.Give(new KitIcon(boxes[step], BoxSide), ago: (step - done) * 2 * Juggler.ThrowSeconds / (Steps - done));
        if (done == Steps)
            bear.Player.Play("wave", loop: true);
        for (int step = 0; step < Steps; step++)
            ticks[step].FillAmount = step < done ? 1 : 0;
    }

    void GiveStep()
    {
        // Uses the number of the act instead of today's count, because midnight may have passed during the act. An act counts for the day on which it
        // began.
        int step = Math.Clamp(AdvertisementManager.Instance.LastActNumber, 1, Steps);
        var pack = PackOf(step);
        // The player owns the rewards from here on. The rest only shows them, even if the player has closed the window.
        var rewards = pack.RecordAsPending();
        InvokeHelper.Invoke(Play());

        IEnumerator<Wait> Play()
        {
            bar.GrowTo(step, BarTime);
            yield return Wait.Seconds(BarTime);
            bar.SetData(Steps, step);
            ticks[step - 1].FillTo(1, TickTime);
            yield return Wait.Seconds(TickTime);
            ShowSteps(step);
            // Closes the window after the last step, because there is nothing more to show. Also closes it if a new day has begun, because it still shows
            // the old day.
            Action? whenTaken = Watched == 0 || Watched == Steps ? CloseWindow : null;
            // The texts say how many gifts are still to come. If there are fewer than three a day, the first texts are left out.
            string text = PackOf(step + boxes.Length - Steps).text;
            UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, SkeletalTitle.TitleType.Rewards, pack.box, whenTaken, text);
        }
    }
}
