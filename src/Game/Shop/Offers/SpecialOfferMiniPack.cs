using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A pack of an offer: some goods, and the price for all of them.</summary>
public abstract class SpecialOfferMiniPack
{
    /// <summary>The discount in percent; 0 for none.</summary>
    [JsonPropertyName("percent")]
    public int Percent;

    [JsonInclude, JsonPropertyName("rewards")]
    public List<StoreGift> RewardsList { get; private set; } = [];

    [JsonIgnore]
    public SpecialOffer Offer { get; internal set; } = null!;

    /// <summary>Whether the pack is ready to be bought. A pack for money needs the store's answer first.</summary>
    public abstract bool IsInitialized { get; }

    /// <summary>Whether the player has bought the pack and cannot buy it again.</summary>
    public bool IsSoldOut => SellsOnce && StorageController.Part<IAPData>().IAPHistory.IsProductPurchased(HistoryKey, Offer.OfferVersion);

    /// <summary>Whether the player can pay for the pack now.</summary>
    public abstract bool IsPayable { get; }

    /// <summary>
    /// Whether the player can pay for the pack after this number of days, each of which brings pocket money (the play money of the built-in store).
    /// Always true for packs that cost coins, because coins can be won at any time.
    /// </summary>
    public virtual bool CanPayIn(int days) => true;

    /// <summary>The key of the pack in the player's purchase history.</summary>
    public abstract string HistoryKey { get; }

    public abstract string PriceText { get; }

    /// <summary>The price without the discount, as text for the player. Empty if there is no discount.</summary>
    public abstract string OldPriceText { get; }

    /// <summary>Whether each player can buy the pack only once.</summary>
    protected virtual bool SellsOnce => Offer.SellsOnce;

    /// <summary>Lets the player buy the pack.</summary>
    /// <param name="whenBought">
    /// Called when the player has bought the pack for coins. Purchases for money are reported by <see cref="Store.IapController.ProductPurchased"/>
    /// instead.
    /// </param>
    public abstract void Use(Action? whenBought = null);
}
