namespace Hopreel.Game.Social.Sharing;

/// <summary>Asks whether the player likes the game. Those who do are sent to a page where they can rate it. Those who do not can write to support.</summary>
public sealed class UIRateUsPopup : UIPopupWindow
{
    /// <summary>
    /// Value of <see cref="ProgressData.EverRatedUs"/> after the player has gone on to rate the game, or has said that they do not like it. Until then, it
    /// counts how often they were asked.
    /// </summary>
    const int AnsweredValue = 10;

    /// <summary>How many times a player is asked at most, with some days in between.</summary>
    public const int MaxTimesAsked = 3;

    const int Stars = 5,
        MinDaysBetween = 3,
        MinDaysPlayed = 3,
        MinSpins = 60;
    const float RabbitHeight = 330,
        RabbitScale = .8f,
        StarSide = 112,
        SecondsBetweenStars = .14f,
        GrowSeconds = .4f;

    readonly RabbitInHat rabbit = new() { Anchor = Anchor.Bottom, Scale = RabbitScale };
    readonly Row stars = new(14) { Height = StarSide };
    readonly Column question = new(24),
        request = new(24);
    string source = "";

    /// <summary>
    /// Whether there is a page for ratings, and the player has known the game for some days and many spins, was not asked too often or too recently, has just
    /// played, and has won with the last spin.
    /// </summary>
    public static bool IsGoodMoment(GameController game)
    {
        var progress = StorageController.Progress;
        return Links.HasRating
            && progress.EverRatedUs < MaxTimesAsked
            && DateTimeUtils.GetCurrentTime() - progress.LastRateUsReminderTime >= MinDaysBetween * DateTimeUtils.SECONDS_IN_DAY
            && game.GetSpinCount() >= MinSpins
            && game.SpinsSinceStart > 0
            && game.SpinsInRow.Won > 0
            && StorageController.Part<IAPData>().IAPHistory.GetDaysFromFirstLaunch() >= MinDaysPlayed;
    }

    public override void OpenWindow()
    {
        var progress = StorageController.Progress;
        if (progress.EverRatedUs < AnsweredValue)
            progress.EverRatedUs++;
        progress.LastRateUsReminderTime = DateTimeUtils.GetCurrentTime();
        source = UIMainController.Instance.GetWindow("Settings")?.IsWindowVisible() == true ? "settings" : $"episode_rewards{progress.HighestLevel}";
        Show(isLiked: false);
        rabbit.StartIdling();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        for (int i = 0; i < Stars; i++)
            stars.Add(new KitIcon("icons/stars", StarSide));
        question.Add(
            PopupPanel.Paragraph("RateUs.Question"),
            new KitButton(ButtonColour.Green, "RateUs.Great", 480) { WhenClicked = AskForRating },
            new KitButton(ButtonColour.Blue, "RateUs.NotGood", 480) { WhenClicked = OfferSupport },
            new KitButton(ButtonColour.Blue, "RateUs.Later", 480) { WhenClicked = CloseWindow }
        );
        request.Add(stars, PopupPanel.Paragraph("RateUs.Request"), new KitButton(ButtonColour.Orange, "RateUs.Rate", 480) { WhenClicked = Rate });
        rabbit.JumpWhenTapped();
        Show(
            new PopupPanel("RateUs.Title")
            {
                Gap = 24,
                Children =
                [
                    new SceneObject("Rabbit")
                    {
                        Width = PopupPanel.ContentWidth,
                        Height = RabbitHeight,
                        Children = [rabbit],
                    },
                    question,
                    request,
                ],
            }
        );
    }

    void Show(bool isLiked) => (question.Active, request.Active) = (!isLiked, isLiked);

    void AskForRating()
    {
        Show(isLiked: true);
        rabbit.PlayOnce("hatjump2");
        AudioManager.PlayUISound("rewardshow");
        for (int i = 0; i < Stars; i++)
            stars.Children[i].ScaleFrom(0, GrowSeconds).Delay(i * SecondsBetweenStars).Ease(Ease.OutBack);
        rabbit.Add(Sparkle.StarBurst());
    }

    void Rate()
    {
        StorageController.Progress.EverRatedUs = AnsweredValue;
        AnalyticsController.Track(new RateApp(source));
        Links.OpenRating();
        CloseWindow(PopupCallbackType.Accepted);
    }

    void OfferSupport()
    {
        StorageController.Progress.EverRatedUs = AnsweredValue;
        CloseWindow(PopupCallbackType.Denied);
        if (Links.HasSupport)
            Links.MailSupport(
                Language.Get("Mail.NotGood.Subject"),
                Language.Get("Mail.NotGood.Text", AppUtils.GetUserTag(), GameController.Instance.Level, AppUtils.GetGameVersion())
            );
        else
            UIInformationWindowPopup.Tell("RateUs.Noted");
    }
}
