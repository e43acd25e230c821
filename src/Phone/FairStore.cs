namespace Hopreel.Phone;

/// <summary>Sells without taking money, and behaves as a phone's store in everything else.</summary>
/// <param name="ask">Asks the player whether he buys that, told what the game has written on it.</param>
/// <param name="failure">Nothing can be bought, for this reason: to try what the game says then.</param>
public sealed class FairStore(Action<StoreProduct, string, Action<bool>> ask, StoreFailure? failure) : IStore
{
    /// <summary>Seconds that it takes to answer, and to pay.</summary>
    const float Answering = .3f, Paying = .7f;

    readonly Dictionary<string, StoreProduct> products = [];
    readonly Book book = new();

    public event Action<StorePurchase>? Purchased;

    // They have the same figures everywhere, as is usual for small prices.
    static string Currency => Device.Current.Language is "de" or "es" or "fr" or "it" ? "EUR" : "USD";

    public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer) => App.After(Answering, () =>
    {
        StoreProduct[] sold = failure == StoreFailure.NoConnection ? [] : [.. products.Select(product => product with { Currency = Currency })];
        foreach (var product in sold) this.products[product.Id] = product;
        answer(sold);
        foreach (var purchase in book.Kept.ToArray()) Purchased.Raise(purchase);
    });

    public void Buy(string productId, string note, Action<StoreFailure> fail) => App.After(Answering, () =>
    {
        if (failure is { } reason) fail(reason);
        else if (!products.TryGetValue(productId, out var product) || book.Kept.Exists(purchase => purchase.productId == productId && purchase.isOwned))
            fail(StoreFailure.NotSold);
        else ask(product, note, isBought =>
        {
            if (isBought) Pay(new() { transaction = $"{Guid.NewGuid()}", productId = productId, isOwned = product.Type == ProductType.NonConsumable, note = note });
            else fail(StoreFailure.Cancelled);
        });
    });

    public void Confirm(string transaction)
    {
        if (book.Kept.RemoveAll(purchase => purchase.transaction == transaction && !purchase.isOwned) > 0) book.File.Save();
    }

    // It stands in the book before anybody hears of it.
    void Pay(StorePurchase purchase)
    {
        book.Kept.Add(purchase);
        book.File.Save();
        App.After(Paying, () => Purchased.Raise(purchase));
    }

    /// <summary>What a phone's store would keep on its own computers.</summary>
    sealed class Book
    {
        public Book()
        {
            File = new KeptFile("store.json", () => FieldJson.WriteBytes(Kept));
            Kept = File.Read((content, _) => FieldJson.Read<List<StorePurchase>>(content)).Value ?? [];
        }

        public KeptFile File { get; }

        /// <summary>What the game has not confirmed yet, and what players own for good.</summary>
        public List<StorePurchase> Kept { get; }
    }
}
