namespace Hopreel.Phone;

/// <summary>
/// The store of the fair (the game's map). Players do not pay with real money, but with pocket money that they get every day. Otherwise the store
/// behaves like that of a phone. The purse is saved in its own file, so that players cannot refill it with another saved game or a new
/// game.
/// </summary>
/// <param name="askPlayer">Asks the player to confirm a purchase. Gets the product, the note that the game has added, the purse and a callback.</param>
/// <param name="today">Returns the midnight with which the player's current day began, as Unix time. 0 if it is not known yet.</param>
/// <param name="failure">Makes every purchase fail for this reason, to test how the game handles that. Usually null.</param>
public sealed class FairStore(Action<StoreProduct, string, Purse, Action<bool>> askPlayer, PocketMoney pocketMoney, Func<int> today, StoreFailure? failure)
    : IStore
{
    /// <summary>Simulated delay in seconds until the store responds.</summary>
    const float ResponseSeconds = .3f;

    /// <summary>Simulated delay in seconds until a payment is complete.</summary>
    const float PaymentSeconds = .7f;

    const int SecondsInDay = 86400;

    readonly Dictionary<string, StoreProduct> products = [];
    readonly Storage storage = new(pocketMoney.first);

    public event Action<StorePurchase>? Purchased;

    // Only the currency depends on the language. A price is the same number in dollars and in euros, which is usual for small amounts.
    static string Currency => Device.Current.Language is "de" or "es" or "fr" or "it" ? "EUR" : "USD";

    public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer) => App.After(ResponseSeconds, () =>
        {
            var payable = products.Where(product => product.Price <= pocketMoney.most);
            StoreProduct[] sold = failure == StoreFailure.NoConnection ? [] : [.. payable.Select(product => product with { Currency = Currency })];
            foreach (var product in sold)
                this.products[product.Id] = product;
            // Also updates the purse when the game connects, so that pocket money adds up from the first start, not from the first visit to the shop.
            UpdatePurse();
            answer(sold);
            foreach (var purchase in storage.Data.kept.ToArray())
                Purchased.Raise(purchase);
        });

    public void Buy(string productId, string note, Action<StoreFailure> fail) => App.After(ResponseSeconds, () =>
        {
            if (failure is { } reason)
                fail(reason);
            else if (
                !products.TryGetValue(productId, out var product) || storage.Data.kept.Exists(purchase => purchase.productId == productId && purchase.isOwned)
            )
                fail(StoreFailure.NotSold);
            else
                askPlayer(product, note, UpdatePurse(), isBought =>
                {
                    if (isBought && product.Price > storage.Data.purse)
                        fail(StoreFailure.Declined);
                    else if (isBought)
                        Pay(
                            product.Price,
                            new()
                            {
                                transaction = $"{Guid.NewGuid()}",
                                productId = productId,
                                isOwned = product.Type == ProductType.NonConsumable,
                                note = note,
                            }
                        );
                    else
                        fail(StoreFailure.Cancelled);
                });
        });

    public bool CanPay(decimal price, int days) => UpdatePurse().DaysUntil(price) <= days;

    public void Confirm(string transaction)
    {
        if (storage.Data.kept.RemoveAll(purchase => purchase.transaction == transaction && !purchase.isOwned) > 0)
            storage.File.Save();
    }

    // Saves the purchase before reporting it, so that a crash cannot lose it.
    void Pay(decimal price, StorePurchase purchase)
    {
        storage.Data.purse -= price;
        storage.Data.kept.Add(purchase);
        storage.File.Save();
        App.After(PaymentSeconds, () => Purchased.Raise(purchase));
    }

    // Adds the pocket money of the days that have begun since it was last paid, up to the limit of the purse. Returns the purse.
    Purse UpdatePurse()
    {
        var data = storage.Data;
        int now = today(),
            days = data.day == 0 ? 0 : (now - data.day) / SecondsInDay;
        if (days > 0)
            data.purse = Math.Max(data.purse, Math.Min(pocketMoney.most, data.purse + days * pocketMoney.aDay));
        // Keeps a saved day that is one day ahead, so that no day is paid twice: after a journey to the west, it can be yesterday again.
        // Replaces a saved day that is further ahead, because it came from a wrong clock.
        if (now > 0 && (data.day == 0 || days is > 0 or < -1))
        {
            data.day = now;
            storage.File.Save();
        }
        return new(data.purse, pocketMoney);
    }

    /// <summary>The data that a phone's store would keep on its servers.</summary>
    sealed class Storage
    {
        /// <param name="first">The amount in a new purse.</param>
        public Storage(decimal first)
        {
            File = new DataFile("store.json", () => FieldJson.WriteBytes(Data));
            Data = File.Read(static (content, _) => FieldJson.Read<StoredData>(content)).Value ?? new() { purse = first };
        }

        public DataFile File { get; }

        public StoredData Data { get; }
    }

    sealed class StoredData
    {
        /// <summary>Purchases that the game has not confirmed yet, and those that the player owns for good.</summary>
        public List<StorePurchase> kept = [];

        public decimal purse;

        /// <summary>Midnight of the last day for which pocket money was paid, as Unix time. 0 if no day is known yet.</summary>
        public int day;
    }
}
