using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>Now and then the player may have the best of what he has missed, too: for an act.</summary>
public abstract partial class SLMiniGamePopup
{
    /// <summary>How far the button hangs beside its plate, whose number is to be read.</summary>
    const float OfferGap = 30;

    /// <summary>Seconds in which the player may look at what there was, and at what is offered.</summary>
    const float LookTime = 1.5f, OfferTime = 4;

    SceneObject? offer;

    /// <summary>Ends the game after a while or with a tap, and before that makes the offer, if there is one.</summary>
    /// <param name="open">Lets that figure show that it was picked after all.</param>
    protected IEnumerator<Wait> End(PlayType placement, Action<int> open)
    {
        tapToContinue.Active = true;
        yield return Wait.Seconds(OfferMissed(placement, open) ? OfferTime : LookTime);
        if (AdvertisementManager.Instance!.IsShowing)
        {
            yield return Wait.Until(() => !AdvertisementManager.Instance.IsShowing);
            // What the act has brought is to be seen.
            yield return Wait.Seconds(LookTime);
        }
        CloseWindow();
    }

    bool OfferMissed(PlayType placement, Action<int> open)
    {
        int best = Enumerable.Range(0, plates.Count).Except(picks).MaxBy(figure => Hidden[figure]), amount = Hidden[best];
        if (amount == 0 || AdvertisementManager.Instance!.SecondsLeft(placement) != 0) return false;
        var goods = line!.Prize.Goods;
        var plate = plates[best].Parent!;
        plate.Opacity = 1;
        offer = plate.Parent!.Add(new KitIconButton(ButtonColour.Orange, "icons/ads")
        {
            Name = "Missed", Position = plate.Position + new Vector2(PlateWidth / 2 + OfferGap, 0), Components = [new Inviting()],
        });
        offer.AddComponent(new UIAdvertisementButton(placement, word: null, () =>
        {
            offer.Destroy();
            open(best);
            UIAnimationAssistant.main.Fly(GameController.Instance!.Owe(goods, amount), plate.WorldPosition);
            if (goods == Goods.Carrots) SlotMachineAnalyiticsController.Instance!.OnAddCarrotiAA(amount);
        }));
        return true;
    }
}
