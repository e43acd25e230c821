using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>Offers the player the best prize that they have not picked: for watching an act, or in some games for a heart.</summary>
public abstract partial class SLMiniGamePopup
{
    /// <summary>Gap between the offer's button and the plate beside it, so that the amount on the plate stays readable.</summary>
    const float OfferGap = 30,
        WordsWidth = 420;

    /// <summary>Seconds until the mini-game closes by itself: without an offer, with one, and with one during automatic spins.</summary>
    const float LookTime = 1.5f,
        OfferTime = 5,
        AutoOfferTime = 3;

    KitIconButton? offer;
    bool isExplained;

    /// <summary>Whether automatic spins are on. The mini-game then closes sooner, so that it does not hold them up for long.</summary>
    static bool IsAuto => SlotController.Instance is { controls.Auto: true };

    /// <summary>Whether the player can pay for the missed prize with a heart instead of watching an act.</summary>
    protected virtual bool CanPayWithHeart => false;

    /// <summary>Offers the best missed prize, if there is one worth it. Then closes the mini-game after some seconds or when the player taps.</summary>
    /// <param name="playOpening">Plays the animation of a figure whose prize the player gets after all.</param>
    protected IEnumerator<Wait> OfferMissedPrizeAndClose(PlayType placement, Action<int> playOpening)
    {
        tapToContinue.Active = true;
        bool hasOffer = TryOfferMissedPrize(placement, playOpening);
        yield return Wait.Seconds(
            !hasOffer ? LookTime
            : IsAuto && !isExplained ? AutoOfferTime
            : OfferTime
        );
        yield return Wait.Until(() => !AdvertisementManager.Instance!.IsShowing);
        // The player has taken the offer. Leaves time to see what it has brought.
        if (hasOffer && !offer.Exists())
            yield return Wait.Seconds(LookTime);
        CloseWindow();
    }

    bool TryOfferMissedPrize(PlayType placement, Action<int> playOpening)
    {
        int best = Enumerable.Range(0, plates.Count).Except(picks).MaxBy(figure => HiddenAmounts[figure]),
            amount = HiddenAmounts[best];
        var game = GameController.Instance!;
        bool isForHeart = CanPayWithHeart && (game.IsInfiniteLives || game.GetHearts() > 0);
        // An act is only offered for more than the best prize that the player has picked.
        bool isForAct = amount > picks.Max(figure => HiddenAmounts[figure]) && AdvertisementManager.Instance!.SecondsLeft(placement) == 0;
        if (amount == 0 || !(isForHeart || isForAct))
            return false;
        var goods = line!.Prize.Goods;
        var plate = plates[best].Parent!;
        plate.Opacity = 1;
        offer = plate.Parent!.Add(
            new KitIconButton(ButtonColour.Orange, isForHeart ? "icons/heart" : "icons/ads")
            {
                Name = "Missed",
                Position = plate.Position + new Vector2(PlateWidth / 2 + OfferGap, 0),
                Components = [new Pulsing()],
            }
        );
        offer.AddComponent<Component>(isForHeart ? new HeartPrice(Give) : new UIAdvertisementButton(placement, word: null, Give));
        string words = isForHeart ? "SLMiniGamePopup.ForHeart" : "SLMiniGamePopup.ForAct";
        isExplained = TooltipsController.TryMarkAsTold(words);
        if (isExplained)
            plate.Parent.Add(new BubbleTip(offer, new Caption(words) { MaxWidth = WordsWidth }));
        return true;

        void Give()
        {
            offer.Destroy();
            playOpening(best);
            UIAnimationAssistant.main.Fly(game.AddPendingReward(goods, amount), plate.WorldPosition);
            if (goods == Goods.Carrots)
                MachineStatistics.Instance!.OnAddCarrotiAA(amount);
            else
                MachineStatistics.Instance!.OnLineCoins(amount);
        }
    }
}
