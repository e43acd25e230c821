namespace Hopreel.Common;

/// <summary>
/// The same as <see cref="Brought{T}"/> for each of several things, which different features may know:
/// <c>UIReceiveCurrencyPopup.Places.Bring(Goods.Coins, UIBankShopPopup.OpenAtCoins)</c>.
/// </summary>
public sealed class BroughtFor<TKey, T> where TKey : notnull where T : class
{
    readonly PerRun<Dictionary<TKey, T>> brought = new(() => []);

    /// <summary>Null where nobody has brought anything.</summary>
    public T? this[TKey key] => brought.Value.GetValueOrDefault(key);

    public void Bring(TKey key, T value) => brought.Value[key] = value;
}
