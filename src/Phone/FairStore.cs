namespace Hopreel.Phone;

/// <summary>
/// Takes no real money, but pocket money that comes with the days. It behaves as a phone's store in everything else, and the purse is its own:
/// no save, account or new game fills it again.
/// </summary>
/// <param name="ask">Asks the player whether he buys that, told what the game has written on it and what is in his purse.</param>
/// <param name="today">The beginning of the player's day: seconds since 1970, or 0 as long as it is not known.</param>
/// <param name="failure">Nothing can be bought, for this reason: to try what the game says then.</param>
public sealed class FairStore(Action<StoreProduct, string, Purse, Action<bool>> ask, PocketMoney pocketMoney, Func<int> today, StoreFailure? failure) : IStore
{
    /// <summary>Seconds that it takes to answer, and to pay.</summary>
    const float Answering = .3f, Paying = .7f;

    const int SecondsInDay = 86400;

    readonly Dictionary<string, StoreProduct> products = [];
    readonly Book book = new(pocketMoney.first);

    public event Action<StorePurchase>? Purchased;

    // They have the same figures everywhere, as is usual for small prices.
    static string Currency => Device.Current.Language is "de" or "es" or "fr" or "it" ? "EUR" : "USD";

    public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer) => App.After(Answering, () =>
    {
        var payable = products.Where(product => product.Price <= pocketMoney.most);
        StoreProduct[] sold = failure == StoreFailure.NoConnection ? [] : [.. payable.Select(product => product with { Currency = Currency })];
        foreach (var product in sold) this.products[product.Id] = product;
        // Days count from the first start, whenever he looks at something.
        LookIntoPurse();
        answer(sold);
        foreach (var purchase in book.Pages.kept.ToArray()) Purchased.Raise(purchase);
    });

    public void Buy(string productId, string note, Action<StoreFailure> fail) => App.After(Answering, () =>
    {
        if (failure is { } reason) fail(reason);
        else if (!products.TryGetValue(productId, out var product) || book.Pages.kept.Exists(purchase => purchase.productId == productId && purchase.isOwned))
            fail(StoreFailure.NotSold);
        else ask(product, note, LookIntoPurse(), isBought =>
        {
            if (isBought && product.Price > book.Pages.purse) fail(StoreFailure.Declined);
            else if (isBought) Pay(product.Price, new() { transaction = $"{Guid.NewGuid()}", productId = productId, isOwned = product.Type == ProductType.NonConsumable, note = note });
            else fail(StoreFailure.Cancelled);
        });
    });

    public bool CanPay(decimal price, int days) => LookIntoPurse().DaysUntil(price) <= days;

    public void Confirm(string transaction)
    {
        if (book.Pages.kept.RemoveAll(purchase => purchase.transaction == transaction && !purchase.isOwned) > 0) book.File.Save();
    }

    // It stands in the book before anybody hears of it.
    void Pay(decimal price, StorePurchase purchase)
    {
        book.Pages.purse -= price;
        book.Pages.kept.Add(purchase);
        book.File.Save();
        App.After(Paying, () => Purchased.Raise(purchase));
    }

    Purse LookIntoPurse()
    {
        var pages = book.Pages;
        int now = today(), days = pages.day == 0 ? 0 : (now - pages.day) / SecondsInDay;
        if (days > 0) pages.purse = Math.Max(pages.purse, Math.Min(pocketMoney.most, pages.purse + days * pocketMoney.aDay));
        // Further west it may be yesterday again, which brings nothing twice. A clock that ran far ahead is forgotten.
        if (now > 0 && (pages.day == 0 || days is > 0 or < -1))
        {
            pages.day = now;
            book.File.Save();
        }
        return new(pages.purse, pocketMoney);
    }

    /// <summary>What a phone's store would keep on its own computers.</summary>
    sealed class Book
    {
        /// <param name="first">What is in a new purse.</param>
        public Book(decimal first)
        {
            File = new KeptFile("store.json", () => FieldJson.WriteBytes(Pages));
            Pages = File.Read((content, _) => Read(content, first)).Value ?? new() { purse = first };
        }

        public KeptFile File { get; }

        public Pages Pages { get; }

        // Before there was a purse, it had the purchases only.
        static Pages Read(byte[] content, decimal first) =>
            content is [(byte)'[', ..] ? new() { kept = FieldJson.Read<List<StorePurchase>>(content), purse = first } : FieldJson.Read<Pages>(content);
    }

    sealed class Pages
    {
        /// <summary>What the game has not confirmed yet, and what players own for good.</summary>
        public List<StorePurchase> kept = [];

        public decimal purse;

        /// <summary>Up to which pocket money has come; 0 before the first day is known.</summary>
        public int day;
    }
}
