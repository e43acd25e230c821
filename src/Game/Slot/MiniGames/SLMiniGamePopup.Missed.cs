using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>The player may have the best of what he has missed, too: now and then for an act, in some games for a heart.</summary>
public abstract partial class SLMiniGamePopup
{
    /// <summary>How far the button hangs beside its plate, whose number is to be read.</summary>
    const float OfferGap = 30, WordsWidth = 420;

    /// <summary>Seconds in which the player may look at what there was, and at what is offered; less while the machine spins by itself.</summary>
    const float LookTime = 1.5f, OfferTime = 5, AutoOfferTime = 3;

    KitIconButton? offer;
    bool isExplained;

    /// <summary>The machine spins by itself, and the player would rather not be held up for long.</summary>
    static bool IsAuto => SlotController.Instance is { controls.Auto: true };

    /// <summary>Whether a heart will do in place of an act.</summary>
    protected virtual bool TakesHearts => false;

    /// <summary>Ends the game after a while or with a tap, and before that makes the offer, if there is one.</summary>
    /// <param name="open">Lets that figure show that it was picked after all.</param>
    protected IEnumerator<Wait> End(PlayType placement, Action<int> open)
    {
        tapToContinue.Active = true;
        bool hasOffer = OfferMissed(placement, open);
        yield return Wait.Seconds(!hasOffer ? LookTime : IsAuto && !isExplained ? AutoOfferTime : OfferTime);
        yield return Wait.Until(() => !AdvertisementManager.Instance!.IsShowing);
        // What it has brought is to be seen.
        if (hasOffer && !offer.Exists()) yield return Wait.Seconds(LookTime);
        CloseWindow();
    }

    bool OfferMissed(PlayType placement, Action<int> open)
    {
        int best = Enumerable.Range(0, plates.Count).Except(picks).MaxBy(figure => Hidden[figure]), amount = Hidden[best];
        var game = GameController.Instance!;
        bool isForHeart = TakesHearts && (game.IsInfiniteLives || game.GetHearts() > 0);
        // An act is worth it for more than he has found.
        bool isForAct = amount > picks.Max(figure => Hidden[figure]) && AdvertisementManager.Instance!.SecondsLeft(placement) == 0;
        if (amount == 0 || !(isForHeart || isForAct)) return false;
        var goods = line!.Prize.Goods;
        var plate = plates[best].Parent!;
        plate.Opacity = 1;
        offer = plate.Parent!.Add(new KitIconButton(ButtonColour.Orange, isForHeart ? "icons/heart" : "icons/ads")
        {
            Name = "Missed", Position = plate.Position + new Vector2(PlateWidth / 2 + OfferGap, 0), Components = [new Inviting()],
        });
        offer.AddComponent<Component>(isForHeart ? new HeartPrice(Give) : new UIAdvertisementButton(placement, word: null, Give));
        string words = isForHeart ? "SLMiniGamePopup.ForHeart" : "SLMiniGamePopup.ForAct";
        isExplained = TooltipsController.Note(words);
        if (isExplained) plate.Parent.Add(new BubbleTip(offer, new Caption(words) { MaxWidth = WordsWidth }));
        return true;

        void Give()
        {
            offer.Destroy();
            open(best);
            UIAnimationAssistant.main.Fly(game.Owe(goods, amount), plate.WorldPosition);
            if (goods == Goods.Carrots) MachineStatistics.Instance!.OnAddCarrotiAA(amount);
            else MachineStatistics.Instance!.OnLineCoins(amount);
        }
    }
}
