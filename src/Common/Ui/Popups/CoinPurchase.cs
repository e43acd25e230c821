namespace Hopreel.Common.Ui.Popups;

/// <summary>The way to buy anything for coins. The player must confirm a large purchase if it takes more than half of their coins.</summary>
public static class CoinPurchase
{
    /// <summary>Cheaper purchases need no confirmation.</summary>
    const int LargePrice = 50_000;

    /// <param name="thing">What the player buys, in words for them to read.</param>
    /// <param name="buy">Takes the price. It also has to tell the player if they have too few coins.</param>
    public static void Begin(int price, string thing, Action buy)
    {
        int coins = GameController.Instance!.GetCoins();
        if (price < LargePrice || price > coins || price <= coins / 2)
            buy();
        else
            UIAlertWindowPopup.Ask(
                new()
                {
                    TitleText = Language.Get("CoinPurchase.Title"),
                    DescriptionText = Language.Get("CoinPurchase.Text", thing, Language.FormatNumber(price), Language.FormatNumber(coins)),
                },
                answer =>
                {
                    if (answer.CallbackType == PopupCallbackType.Accepted)
                        buy();
                }
            );
    }
}
