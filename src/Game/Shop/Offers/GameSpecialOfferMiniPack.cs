using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Rewards;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A pack for coins, or a present.</summary>
public sealed class GameSpecialOfferMiniPack : SpecialOfferMiniPack
{
    const string Box = "giftbox_2";

    [JsonPropertyName("price")] public int Price;
    [JsonPropertyName("previousPrice")] public int PreviousPrice;

    public override string HistoryKey => $"offer {Offer.Id}";

    public override bool IsInitialized => true;

    public override string PriceText => Price == 0 ? Language.Get("Shop.Free") : Language.Number(Price);

    public override string OldPriceText => Percent > 0 ? Language.Number(PreviousPrice) : "";

    protected override bool SellsOnce => base.SellsOnce || Price == 0;

    public override bool Use()
    {
        if (IsSoldOut) return false;
        if (!GameController.Instance!.TrySpendCoins(Price))
        {
            // The offer is there again when the shop closes.
            UIGameWindow.Instance!.OnCurrencyButtonClick(SoftCurrencyType.Coins);
            return false;
        }
        StorageController.Part<IAPData>().IAPHistory.AddCoinPurchase(HistoryKey, Offer.OfferVersion);
        AnalyticsController.Track(new CoinsSpent(Price, "offer", Offer.Id));
        AudioManager.PlayUISound("purchase");
        UIMainController.Window<UIOpenGiftBoxPopup>().Open([.. RewardsList.Select(gift => gift.Owe())], SkeletalTitle.TitleType.Congratulaions, Box);
        return true;
    }
}
