using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A pack of an offer that costs coins or nothing.</summary>
public sealed class GameSpecialOfferMiniPack : SpecialOfferMiniPack
{
    const string Box = "giftbox_2";

    [JsonPropertyName("price")]
    public int Price;

    [JsonPropertyName("previousPrice")]
    public int PreviousPrice;

    public override string HistoryKey => $"offer {Offer.Id}";

    // A pack without goods is a mistake, or means that this build does not know them. The player would pay for nothing.
    public override bool IsInitialized => RewardsList.Count > 0;

    public override bool IsPayable => GameController.Instance.HasCurrencyAmount(Price, SoftCurrencyType.Coins);

    public override string PriceText => Price == 0 ? Language.Get("Shop.Free") : Language.FormatNumber(Price);

    public override string OldPriceText => Percent > 0 ? Language.FormatNumber(PreviousPrice) : "";

    protected override bool SellsOnce => base.SellsOnce || Price == 0;

    // An offer that is shown as a part of another window has no title.
    public override void Use(Action? whenBought = null) =>
        CoinPurchase.Begin(Price, Language.Get(SpecialOfferSO.Of(Offer)?.titleTextKey ?? "HUD.Icon.Offer"), () => Buy(whenBought));

    void Buy(Action? whenBought)
    {
        if (IsSoldOut)
            return;
        if (!GameController.Instance.TrySpendCoins(Price))
        {
            // Shows the player where to get coins. The offer is visible again when the shop closes.
            UIGameWindow.Instance!.OnCurrencyButtonClick(SoftCurrencyType.Coins);
            return;
        }
        StorageController.Part<IAPData>().IAPHistory.AddCoinPurchase(HistoryKey, Offer.OfferVersion);
        AnalyticsController.Track(new CoinsSpent(Price, "iap", Offer.Id));
        AudioManager.PlayUISound("purchase");
        var rewards = new GiftPack { gifts = [.. RewardsList] }.RecordAsPending();
        UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, SkeletalTitle.TitleType.Congratulaions, Box);
        whenBought?.Invoke();
    }
}
