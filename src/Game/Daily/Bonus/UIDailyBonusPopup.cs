using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>The window for daily gifts: today's box, which a tap opens, the seven days of the cycle, and the gift for betting enough carrots.</summary>
public sealed class UIDailyBonusPopup : UIPopupWindow
{
    const int DaysInRow = 4;
    const float BoxHeight = 400,
        BoxScale = 1.1f,
        TargetSide = 116;

    /// <summary>Seconds in which the player can watch a gift fly to its counter, before the window opens again.</summary>
    const float FlyingSeconds = 1.5f;

    readonly Skeleton box = new("giftbox") { Anchor = Anchor.Bottom, Scale = BoxScale };
    readonly Caption words = PopupPanel.Paragraph("DailyBonus.Tap");
    readonly Row[] days = [new(14), new(14)];
    readonly SceneObject targetGift = new("TargetGift") { Width = TargetSide, Height = TargetSide };
    readonly Caption played = new("", Styles.Small with { Size = 32 });
    readonly KitBar target = new(384, BarColour.Violet);
    readonly KitSmallButton take = new(ButtonColour.Green, "DailyBonus.Take", 200);

    /// <summary>The player's local date that the window shows, as the Unix time of 00:00 UTC on that date.</summary>
    int shownDate;

    static DailyBonusController Bonus => DailyBonusController.Instance;

    static int Today => DateTimeUtils.GetCurrentLocalDate0HourTimeUtc();

    public override void OpenWindow()
    {
        Refresh();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        take.Clicked += () => Take(() => Bonus.GiveTargetGift(targetGift.WorldPosition));
        Show(
            new PopupPanel("DailyBonus.Title")
            {
                Gap = 26,
                Children =
                [
                    new Button
                    {
                        Name = "Box",
                        Width = 420,
                        Height = BoxHeight,
                        WhenClicked = OnClickButtonOpen,
                        Children = [Sparkle.Rays(620), box],
                    },
                    words,
                    new Column(14) { Children = days },
                    new Row(20) { Children = [targetGift, new Column(gap: 4) { Align = Anchor.Left, Children = [played, target] }, take] },
                ],
            }
        );
    }

    // Refreshes the window at midnight. Another box is ready then: the next one or, if the player has not opened the last one, the first. The carrots are
    // counted anew.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (shownDate != Today)
            Refresh();
    }

    void OnClickButtonOpen()
    {
        if (!Bonus.IsBoxReady)
        {
            box.Player.Play("jump");
            box.Player.Queue("idle");
            AudioManager.PlayUISound("chestjump");
            return;
        }
        Take(Bonus.ApplyReward);
    }

    // Closes the window and gives a gift. If the player can take another gift, the window opens again.
    void Take(Action give)
    {
        CloseWindow(PopupCallbackType.Accepted);
        give();
        if (Bonus.IsBoxReady || Bonus.IsTargetGiftReady)
            InvokeHelper.Invoke(OpenWindowInQueue, Wait.Seconds(FlyingSeconds));
    }

    void Refresh()
    {
        shownDate = Today;
        box.Player.Skin = Bonus.PackOf(Bonus.Day).box;
        box.Player.Play(Bonus.IsBoxReady ? "jump" : "idle", loop: true);
        words.Key =
            Bonus.HasCycleRestarted ? "DailyBonus.Missed"
            : Bonus.IsBoxReady ? "DailyBonus.Tap"
            : "DailyBonus.Tomorrow";
        foreach (var row in days)
            row.DestroyChildren();
        for (int day = 1; day <= DailyBonusController.CircleSize; day++)
            days[(day - 1) / DaysInRow].Add(new DayCard(day, Bonus.Day) { WhenClicked = OnClickButtonOpen });
        // Shows the gift anew each time, because it grows with the player's level.
        targetGift.DestroyChildren();
        targetGift.Add(new PackIcon(GiftPack.Of(DailyBonusController.TargetPack), TargetSide));
        played.Key = Bonus.HasEarlierTargetGift ? "DailyBonus.PlayedBefore" : "DailyBonus.Played";
        target.SetData(DailyBonusController.TargetCarrots, Bonus.TargetProgress);
        take.Interactable = Bonus.IsTargetGiftReady;
        take.Word.Key = Bonus.HasTakenAllTargetGifts ? "DailyBonus.Taken" : "DailyBonus.Take";
    }
}
