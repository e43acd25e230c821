using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// Offers the player the best prize that they have not picked: for watching an act (a short show in place of an ad), or in some mini-games for a heart.
/// </summary>
public abstract partial class SLMiniGamePopup
{
    /// <summary>Gap between the offer's button and the plate beside it, so that the amount on the plate stays readable.</summary>
    const float OfferGap = 30;

    const float WordsWidth = 420;

    /// <summary>Seconds until the mini-game closes by itself if nothing is offered. Also the time to look at a prize from an accepted offer.</summary>
    const float LookTime = 1.5f;

    /// <summary>
    /// Seconds until the mini-game closes by itself if a missed prize is offered during automatic spins. Long enough to read and decide. If the player has
    /// left, this delays the spins only once, because the next mini-game waits for their picks anyway.
    /// </summary>
    const float AutoOfferTime = 9;

    SceneObject? offer;

    /// <summary>Whether the next spin starts by itself. The mini-game then does not wait for long, because the player may have left.</summary>
    static bool IsAuto => SlotController.Instance is { controls.ShouldSpinAutomatically: true };

    /// <summary>Whether the player can pay for the missed prize with a heart instead of watching an act.</summary>
    protected virtual bool CanPayWithHeart => false;

    /// <summary>
    /// Offers the player the best prize that they have missed, if it is worth an offer. Then closes the mini-game when the player taps. Without an offer, or
    /// during automatic spins, it also closes by itself after some seconds.
    /// </summary>
    /// <param name="playOpening">
    /// Plays the animation that opens a figure. Called if the player accepts the offer, with the number of the figure that hides the prize.
    /// </param>
    protected IEnumerator<Wait> OfferMissedPrizeAndClose(PlayType placement, Action<int> playOpening)
    {
        tapToContinue.Active = true;
        IsShowingPick = false;
        bool hasOffer = TryOfferMissedPrize(placement, playOpening);
        double closesAt = App.Clock.Now + AutoOfferTime;
        if (hasOffer)
            yield return Wait.Until(() => !offer.Exists() || IsAuto && App.Clock.Now >= closesAt);
        else
            yield return Wait.Seconds(LookTime);
        yield return Wait.Until(() => !AdvertisementManager.Instance.IsShowing);
        // If the player has accepted the offer, leaves them time to see what it has brought.
        if (hasOffer && !offer.Exists())
            yield return Wait.Seconds(LookTime);
        CloseWindow();
    }

    bool TryOfferMissedPrize(PlayType placement, Action<int> playOpening)
    {
        int best = Enumerable.Range(0, plates.Count).Except(picks).MaxBy(figure => HiddenAmounts[figure]),
            amount = HiddenAmounts[best];
        var game = GameController.Instance;
        bool isForHeart = CanPayWithHeart && (game.IsInfiniteLives || game.GetHearts() > 0);
        // The player can watch an act only for a prize that is higher than each prize that they have picked.
        bool isForAct = amount > picks.Max(figure => HiddenAmounts[figure]) && AdvertisementManager.Instance.SecondsUntilAct(placement) == 0;
        if (amount == 0 || !(isForHeart || isForAct))
            return false;
        var goods = line!.Prize.Goods;
        var plate = plates[best].Parent!;
        plate.Opacity = 1;
        string words = isForHeart ? "SLMiniGamePopup.ForHeart" : "SLMiniGamePopup.ForAct";
        var accept = new KitIconButton(ButtonColour.Orange, isForHeart ? "icons/heart" : "icons/ads")
        {
            Name = "Missed",
            Position = plate.Position + new Vector2(PlateWidth / 2 + OfferGap, 0),
            Components = [new Pulsing()],
        };
        accept.AddComponent<Component>(isForHeart ? new HeartPrice(Give) : new UIAdvertisementButton(placement, word: null, Give));
        // A tap on the offered figure explains the offer. Otherwise it would close the mini-game, and the player would lose the offer.
        var figure = new Button
        {
            Name = "MissedFigure",
            Width = figureButtons[best].Size.X,
            Height = figureButtons[best].Size.Y,
            WhenClicked = Explain,
        };
        offer = plate.Parent!.Add(new SceneObject("Offer") { Children = [figure, accept] });
        figure.WorldPosition = figureButtons[best].WorldPosition;
        if (TooltipsController.TryMarkAsTold(words))
            Explain();
        return true;

        void Explain() => accept.Parent!.Add(new BubbleTip(accept, new Caption(words) { MaxWidth = WordsWidth }));

        void Give()
        {
            accept.Parent!.Destroy();
            WonAmount += amount;
            playOpening(best);
            UIAnimationAssistant.main.Fly(game.AddPendingReward(goods, amount), plate.WorldPosition, LaunchSeconds);
            if (goods == Goods.Carrots)
                MachineStatistics.Instance.OnAddCarrotiAA(amount);
            else
                MachineStatistics.Instance.OnLineCoins(amount);
        }
    }
}
