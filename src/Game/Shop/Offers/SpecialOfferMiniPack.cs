using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;

namespace Hopreel.Game.Shop.Offers;

/// <summary>Goods that an offer sells together, and their price.</summary>
public abstract class SpecialOfferMiniPack
{
    /// <summary>How much less it costs now; 0 when it never cost more.</summary>
    [JsonPropertyName("percent")] public int Percent;

    [JsonInclude, JsonPropertyName("rewards")] public List<StoreGift> RewardsList { get; private set; } = [];

    /// <summary>The one that it belongs to.</summary>
    [JsonIgnore] public SpecialOffer Offer { get; internal set; } = null!;

    /// <summary>Whether it can be bought by now.</summary>
    public abstract bool IsInitialized { get; }

    /// <summary>The player has had it, and there is no more.</summary>
    public bool IsSoldOut => SellsOnce && StorageController.Part<IAPData>().IAPHistory.IsProductPurchased(HistoryKey, Offer.OfferVersion);

    /// <summary>Whether the player has what it costs. Nobody is talked into what he cannot pay.</summary>
    public abstract bool IsPayable { get; }

    /// <summary>Whether he can have that when so many more days have begun. Coins can be won at any time.</summary>
    public virtual bool CanPayIn(int days) => true;

    /// <summary>What it is called in the player's history.</summary>
    public abstract string HistoryKey { get; }

    public abstract string PriceText { get; }

    /// <summary>"" if it never cost more.</summary>
    public abstract string OldPriceText { get; }

    /// <summary>Nobody gets it twice.</summary>
    protected virtual bool SellsOnce => Offer.SellsOnce;

    /// <summary>Lets the player buy it.</summary>
    /// <param name="whenBought">Called when he has it for coins. What the store sells is told by itself.</param>
    public abstract void Use(Action? whenBought = null);
}
