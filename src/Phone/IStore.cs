namespace Hopreel.Phone;

/// <summary>A phone's store. It responds later, and a callback may be called once, twice or never.</summary>
public interface IStore
{
    /// <summary>
    /// Raised when a purchase is paid. Until the game calls <see cref="Confirm"/>, the store raises it again after each <see cref="Connect"/>.
    /// For products that the player owns for good, it does so forever.
    /// </summary>
    event Action<StorePurchase>? Purchased;

    /// <summary>
    /// Whether the store itself delivers a purchase again to any of the player's saved games that lacks it. If not, the game has to carry
    /// purchases over when it switches to another saved game.
    /// </summary>
    bool RestoresPurchases => false;

    /// <summary>Asks which products are sold. Each answer contains those that are, at the price for this player.</summary>
    /// <param name="products">The products with the game's own prices in dollars.</param>
    void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer);

    /// <summary>Lets the player buy a product. Success is reported by <see cref="Purchased"/>.</summary>
    /// <param name="note">Any text. It is stored with the purchase and returned with it, even after a restart.</param>
    /// <param name="fail">Called with the reason if the product is not bought.</param>
    void Buy(string productId, string note, Action<StoreFailure> fail);

    /// <summary>
    /// Whether the player can pay this price, now or after the given number of days. A store that does not know the player's money returns true.
    /// </summary>
    bool CanPay(decimal price, int days = 0) => true;

    /// <summary>Tells the store that the player has received a purchase for good.</summary>
    void Confirm(string transaction);
}

/// <summary>Why a product was not bought.</summary>
public enum StoreFailure
{
    /// <summary>The player has changed their mind.</summary>
    Cancelled,
    Declined,
    NotSold,
    NoConnection,
}
