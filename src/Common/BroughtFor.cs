namespace Hopreel.Common;

/// <summary>
/// Like <see cref="Brought{T}"/>, but with one value for each key. The values may come from different features:
/// <c>UIReceiveCurrencyPopup.Places.Bring(Goods.Coins, UIBankShopPopup.OpenAtCoins)</c>.
/// </summary>
public sealed class BroughtFor<TKey, T> where TKey : notnull where T : class
{
    readonly PerRun<Dictionary<TKey, T>> brought = new(() => []);

    /// <summary>Null if no feature has supplied a value for the key.</summary>
    public T? this[TKey key] => brought.Value.GetValueOrDefault(key);

    public void Bring(TKey key, T value) => brought.Value[key] = value;
}
