using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Shop.Bank;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>
/// The window of the bonus wheel. A player's very first turn is free. The first turn of each day costs no coins, but the player
/// watches an act (a short show in place of an ad) for it. After these turns, the window stays open for turns that cost coins.
/// The prize is decided and saved when the wheel starts, so the player gets it even if the game ends before the wheel stops.
/// </summary>
public sealed class UIWheelWindow : UIPopupWindow
{
    const float WheelY = 110,
        StandY = -470,
        TitleY = 740,
        ButtonY = -646,
        PriceX = 110,
        PriceWidth = 170,
        CloseX = 430,
        WordsBelow = -170,
        TimeBelow = -222;

    /// <summary>Seconds from the stop of the wheel until the gift is shown.</summary>
    const float RewardDelay = 1;

    /// <summary>Seconds from the moment when the player takes the gift until the next turn is offered or the window closes.</summary>
    const float EndDelay = 1.5f;

    /// <summary>
    /// Seconds for which the button for a turn that costs coins ignores taps when it appears after a turn. Otherwise players who keep tapping to take their
    /// prize pay for another turn.
    /// </summary>
    const float PayDelay = 1;

    readonly WheelSettings settings = ResourceManager.GetSettings<WheelSettings>();
    readonly Caption wish = new("", Styles.Title) { Y = ButtonY, Active = false };
    BonusWheel wheel = null!;
    KitButton payButton = null!,
        actButton = null!,
        freeButton = null!;
    Label price = null!;
    int shownPrice;
    double payableFrom;
    PendingReward? won;

    public override void OpenWindow()
    {
        ShowButtons();
        base.OpenWindow();
        // The player may have come from the window for players without carrots.
        TooltipsController.MarkAsKnown(WheelFeature.Icon);
    }

    /// <summary>Closes the window. If the wheel is still turning, the player gets the prize at once.</summary>
    public override void CloseWindow()
    {
        StopRoutines();
        base.CloseWindow();
        if (won != null)
            UIAnimationAssistant.main.Fly(won);
        won = null;
    }

    protected internal override void Layout()
    {
        var stand = new SceneObject("Stand") { Anchor = Anchor.Fill };
        wheel = new BonusWheel(settings.rewards) { Y = WheelY };
        stand.Add(new Image("wheel/stand") { Y = StandY }, wheel, new Ribbon("Turnplate.Title") { Y = TitleY });
        stand.Add(
            new Button("kit/button-close")
            {
                Name = PopupPanel.CloseName,
                X = CloseX,
                Y = TitleY,
                WhenClicked = CloseWindow,
            }
        );
        stand.Add(wish);
        payButton = stand.Add(
            new KitButton(ButtonColour.Orange, "Turnplate.Spin", 540)
            {
                Y = ButtonY,
                Height = 180,
                WhenClicked = () => CoinPurchase.Begin(WheelController.Instance.Price, Language.Get("Turnplate.Title"), OnStopClick),
            }
        );
        payButton.Word.X = -PriceX;
        payButton.Word.Width -= 2 * PriceX;
        payButton.Add(
            new KitIcon("icons/coins", 84) { X = PriceX - 80, Y = 12 },
            price = new Label("", Styles.Button)
            {
                X = PriceX + 48,
                Y = 14,
                Width = PriceWidth,
                Height = 80,
            }
        );
        payButton.Add(
            new Caption("Turnplate.Dearer", Styles.Tag with { Size = 36 }) { Y = WordsBelow },
            new Caption("", Styles.Tag with { Size = 36 })
            {
                Y = TimeBelow,
                Components = [new Countdown(() => AdvertisementManager.Instance.CountdownToAct(PlayType.OnTurnplate), "Turnplate.Next")],
            }
        );
        actButton = stand.Add(UIAdvertisementButton.CreateLarge("Turnplate.Watch", PlayType.OnTurnplate, () => Turn(ShowButtons)));
        actButton.Y = ButtonY;
        freeButton = stand.Add(
            new KitButton(ButtonColour.Orange, "Turnplate.FreeSpin", 540)
            {
                Name = "Present",
                Y = ButtonY,
                Height = 180,
                WhenClicked = () => Turn(ShowButtons),
            }
        );
        ShowCustomPanel(stand, showsCounters: true);
    }

    // Updates the buttons at midnight, because the next turn then costs no coins, and the price of further turns is the lowest again.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (payButton.Active && (WheelController.CanPayWithAct || shownPrice != WheelController.Instance.Price))
            ShowButtons();
        payButton.IsPayable = GameController.Instance.HasCurrencyAmount(shownPrice, SoftCurrencyType.Coins);
        payButton.Touchable = App.Clock.Now >= payableFrom;
    }

    void ShowButtons()
    {
        shownPrice = WheelController.Instance.Price;
        price.Text = Language.FormatNumber(shownPrice);
        freeButton.Active = WheelController.IsNextTurnFree;
        actButton.Active = !freeButton.Active && WheelController.CanPayWithAct;
        payButton.Active = !freeButton.Active && !actButton.Active;
        wish.Active = false;
        wheel.TurnSlowly();
    }

    void OnStopClick()
    {
        if (WheelController.Instance.TryPay())
            Turn(CloseWindow);
        else
            UIBankShopPopup.OpenAtCoins(new(ShopVisit.Wheel, "coin_turnplate_"));
    }

    void Turn(Action afterwards)
    {
        payButton.Active = actButton.Active = freeButton.Active = false;
        (int field, won) = WheelController.Instance.Turn();
        if (IsWindowVisible())
            Run(Play(field, afterwards));
        // If the player has closed the window during the act, CloseWindow gives them the prize.
        else
            CloseWindow();
    }

    IEnumerator<Wait> Play(int field, Action afterwards)
    {
        AudioManager.PlayUISound("Turnplate");
        (wish.Key, wish.Active) = ("Slot.GoodLuck", true);
        yield return Wait.For(Run(wheel.SpinTo(field)));
        wish.Key = "SkeletalTitle.Rewards";
        yield return Wait.Seconds(RewardDelay);
        var reward = won!;
        won = null;
        bool isTaken = false;
        UIMainController
            .Window<UIOpenGiftBoxPopup>()
            .Open([reward], SkeletalTitle.TitleType.Rewards, look: "", () => isTaken = true, settings.rewards[field].TextKey);
        yield return Wait.Until(() => isTaken);
        yield return Wait.Seconds(EndDelay);
        payableFrom = App.Clock.Now + PayDelay;
        afterwards();
    }
}
