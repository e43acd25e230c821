namespace Hopreel.Common;

/// <summary>
/// Like <see cref="Supplied{T}"/>, but with one value for each key. The values may come from different features:
/// <c>UIReceiveCurrencyPopup.RefillWindows.Supply(Goods.Hearts, UIBankShopPopup.OpenAtGoods)</c>.
/// </summary>
public sealed class SuppliedPerKey<TKey, T>
    where TKey : notnull
    where T : class
{
    readonly PerRun<Dictionary<TKey, T>> supplied = new(() => []);

    /// <summary>The value for the key. Null if no feature has supplied one.</summary>
    public T? this[TKey key] => supplied.Value.GetValueOrDefault(key);

    public void Supply(TKey key, T value) => supplied.Value[key] = value;
}
