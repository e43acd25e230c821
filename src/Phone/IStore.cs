namespace Hopreel.Phone;

/// <summary>A phone's store. Its answers come later, perhaps twice, perhaps never.</summary>
public interface IStore
{
    /// <summary>
    /// Something is paid for. The store keeps it until <see cref="Confirm"/>, and hands it in again after each <see cref="Connect"/> until then;
    /// what the player owns for good always.
    /// </summary>
    event Action<StorePurchase>? Purchased;

    /// <summary>Whichever save of the player lacks a purchase is handed it in again: none need come along from the one before.</summary>
    bool FollowsSaves => false;

    /// <summary>Asks for products, at the game's own prices in dollars. Each answer has those that are sold, at what this player pays.</summary>
    void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer);

    /// <summary>Lets the player buy a product. If it comes to nothing, it says why.</summary>
    /// <param name="note">Comes back with the purchase, whenever that is.</param>
    void Buy(string productId, string note, Action<StoreFailure> fail);

    /// <summary>Whether the player has so much, or will have when so many more days have begun. A store that does not know it says yes.</summary>
    bool CanPay(decimal price, int days = 0) => true;

    /// <summary>The game has handed over what was bought, for good.</summary>
    void Confirm(string transaction);
}

/// <summary>Why nothing was bought.</summary>
public enum StoreFailure
{
    /// <summary>The player has changed his mind.</summary>
    Cancelled,
    Declined,
    NotSold,
    NoConnection,
}
