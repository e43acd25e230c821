using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>The window of the treasure hunt: a shaft into the ground below the fair, where a mole digs for treasures.</summary>
public sealed class UIEndlessTreasurePopup : UIPopupWindow
{
    const float ShaftWidth = 980,
        ShaftHeight = 1500,
        ShaftY = -84,
        Timber = 56,
        Corner = 50,
        RibbonY = -4,
        TimeY = 8,
        TimeWidth = 300,
        ClockSide = 62;

    /// <summary>
    /// Seconds that the window takes to scroll up from the deepest treasure. It does so when the player first sees the hunt of a new week.
    /// </summary>
    const float MoveUpSeconds = 2.8f;

    readonly Burrow burrow = new();
    readonly ScrollView shaft = new()
    {
        Anchor = Anchor.Fill,
        Width = -Timber,
        Height = -Timber,
    };
    int windowsBelow;

    static EndlessTreasureController Hunt => EndlessTreasureController.Instance;

    bool IsInFront => IsWindowCompletelyOpen() && UIMainController.Instance.WindowCountInQueue() == windowsBelow + 1;

    public override void OpenWindow()
    {
        windowsBelow = UIMainController.Instance.WindowCountInQueue();
        base.OpenWindow();
        ShowHunt();
    }

    protected internal override void Layout()
    {
        shaft.Viewport.ClipRadius = Corner;
        shaft.Content = burrow;
        var frame = new SceneObject("Shaft")
        {
            Width = ShaftWidth,
            Height = ShaftHeight,
            Y = ShaftY,
            Children =
            [
                shaft,
                new Image("treasure/frame") { Anchor = Anchor.Fill },
                new Ribbon("Treasure.Title") { Anchor = Anchor.Top, Y = RibbonY },
                new KitIconButton(ButtonColour.Blue, "icons/keys")
                {
                    Anchor = Anchor.TopLeft,
                    Position = new(26, -26),
                    WhenClicked = () => UIGameWindow.Instance!.OnCurrencyButtonClick(SoftCurrencyType.Keys),
                },
                new Button("kit/button-close")
                {
                    Name = PopupPanel.CloseName,
                    Anchor = Anchor.TopRight,
                    Position = new(-26, -26),
                    WhenClicked = CloseWindow,
                },
            ],
        };
        var time = frame.Add(
            new Plate
            {
                Anchor = Anchor.Bottom,
                Y = TimeY,
                Width = TimeWidth,
            }
        );
        time.Words.AddComponent(new Countdown(() => Hunt.SecondsLeft));
        time.Add(new KitIcon("icons/clock", ClockSide) { Anchor = Anchor.Left });
        ShowCustomPanel(frame, showsCounters: true);
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        burrow.Tapped += Take;
        var hunt = Hunt;
        hunt.HuntBegan += OnHuntBegan;
        WhenDestroyed(() => hunt.HuntBegan -= OnHuntBegan);
    }

    void OnHuntBegan()
    {
        if (!IsWindowVisible())
            return;
        // Closes the mole's speech bubble, because the mole was talking about the old hunt.
        UIGameWindow.Instance!.DisableAllBubbleTips();
        ShowHunt();
    }

    void ShowHunt()
    {
        StopRoutines();
        burrow.Show();
        shaft.ScrollTo(burrow.NextTreasure);
        Run(FollowMole());
    }

    // Lets the mole dig on when the player has taken a treasure. After a purchase, the mole waits until the shop's windows in front of this one are
    // closed.
    IEnumerator<Wait> FollowMole()
    {
        if (Hunt.MarkAsSeen())
            yield return Wait.For(Run(MoveViewUp()));
        while (true)
        {
            yield return Wait.Until(() => IsInFront);
            if (burrow.MoleIndex == Hunt.NextIndex)
                burrow.HintAtFreeTreasures();
            yield return Wait.Until(() => burrow.MoleIndex < Hunt.NextIndex && IsInFront);
            yield return Wait.For(Run(burrow.DigToNext(treasure => shaft.ScrollTo(treasure, smooth: true))));
        }
    }

    IEnumerator<Wait> MoveViewUp()
    {
        float end = shaft.NormalisedPosition;
        for (float passed = 0; passed < MoveUpSeconds && !App.Touches.HasTouchOn(shaft); passed += App.Clock.RealDelta)
        {
            shaft.NormalisedPosition = end * Ease.InOutCubic.At(passed / MoveUpSeconds);
            yield return Wait.Frame;
        }
        // If the player has touched the shaft, scrolls straight to the next treasure, because the player does not want to wait.
        shaft.ScrollTo(burrow.NextTreasure, smooth: true);
    }

    void Take(EndlessTreasureRewardItem treasure)
    {
        if (treasure.Index > burrow.MoleIndex)
            burrow.ShowNotYet(treasure);
        else if (Hunt.Claim(treasure.Index) is { Count: > 0 } rewards)
            treasure.Give(rewards);
        else
            Hunt.Buy(treasure.Index);
    }
}
