namespace Hopreel.Common.Core.State;

/// <summary>
/// The player's balances. Each change updates the value, saves the game (unless the caller does that later), and raises the event, in this order.
/// </summary>
public sealed partial class GameController
{
    public int GetCurrency(SoftCurrencyType type) => Progress?.GetCurrency(type) ?? 0;

    public int GetCoins() => GetCurrency(SoftCurrencyType.Coins);

    public int GetStars() => GetCurrency(SoftCurrencyType.Stars);

    public int getCarrots() => GetCurrency(SoftCurrencyType.Carrot);

    public bool HasCurrency(SoftCurrencyType type) => Progress?.HasCurrency(type) == true;

    public bool HasCurrencyAmount(int count, SoftCurrencyType type) => GetCurrency(type) >= count;

    /// <summary>Adds an amount, which may be negative. To spend, use the "Try" methods instead, which check the balance first.</summary>
    public void AddCurrency(int addValue, SoftCurrencyType type, bool ignoreSave)
    {
        int old = GetCurrency(type);
        Progress?.AddCurrency(addValue, type);
        if (!ignoreSave)
            Save();
        InvokeCurrencyChanged(type, new(old, GetCurrency(type)));
    }

    /// <summary>Adds an amount, which must not be negative. Does not save the game: the next save includes the change.</summary>
    public void AddCurrency(int currencyToAdd, SoftCurrencyType type)
    {
        if (currencyToAdd < 0)
            throw new ArgumentException("stars to add must be greater or equal than zero");
        AddCurrency(currencyToAdd, type, ignoreSave: true);
    }

    public void AddCoins(int addValue, bool ignoreSave)
    {
        if (addValue < 0)
            Progress?.SpendDevToDevCoins(-addValue);
        AddCurrency(addValue, SoftCurrencyType.Coins, ignoreSave);
    }

    public void AddStars(int addValue, bool ignoreSave) => AddCurrency(addValue, SoftCurrencyType.Stars, ignoreSave);

    public void AddRewardCoins(int amount) => AddCoins(amount, ignoreSave: false);

    public void AddRewardCarrots(int amount, bool ignoreSave) => AddCurrency(amount, SoftCurrencyType.Carrot, ignoreSave);

    public void AddRewardCurrency(int amount, SoftCurrencyType type) => AddCurrency(amount, type, ignoreSave: false);

    public bool TrySpendCoins(int amount)
    {
        if (amount < 0 || !HasCurrencyAmount(amount, SoftCurrencyType.Coins))
            return false;
        AddCoins(-amount, ignoreSave: false);
        return true;
    }

    public bool TrySubstractCurrency(int starsToSubstract, SoftCurrencyType type, bool ignoreSave)
    {
        if (starsToSubstract < 0)
            throw new ArgumentException("stars to substract must be greater or equal than zero");
        if (!HasCurrencyAmount(starsToSubstract, type))
            return false;
        AddCurrency(-starsToSubstract, type, ignoreSave);
        return true;
    }

    public void SetCurrency(int currencyToSet, SoftCurrencyType type) => AddCurrency(Math.Max(0, currencyToSet) - GetCurrency(type), type, ignoreSave: true);
}
