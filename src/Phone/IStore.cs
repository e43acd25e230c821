namespace Hopreel.Phone;

/// <summary>A phone's store. Its methods return before the store responds. The store may call a callback once, twice or never.</summary>
public interface IStore
{
    /// <summary>
    /// Raised when a purchase is paid, and again after each <see cref="Connect"/> until the game calls <see cref="Confirm"/>.
    /// Purchases of products that the player owns for good are reported after every <see cref="Connect"/>, even if they are confirmed.
    /// </summary>
    event Action<StorePurchase>? Purchased;

    /// <summary>
    /// Whether the store reports earlier purchases again when the player switches to a saved game that does not contain them yet.
    /// If not, the game itself must add these purchases to the other saved game.
    /// </summary>
    bool RestoresPurchases => false;

    /// <summary>Asks the store which products it sells. The answer contains only the products that are sold, with the prices for this player.</summary>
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

    /// <summary>Tells the store that a purchase has been delivered to the player and saved.</summary>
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
