namespace Hopreel.Common.Ui.Popups;

/// <summary>Lets the player buy something for coins. They must confirm a large purchase if it takes more than half of their coins.</summary>
public static class CoinPurchase
{
    /// <summary>The lowest price that may need a confirmation, in coins.</summary>
    const int LargePrice = 50_000;

    /// <param name="thing">What the player buys, as a text in their language.</param>
    /// <param name="buy">Makes the purchase: takes the coins from the player or, if they have too few, tells them so.</param>
    public static void Begin(int price, string thing, Action buy)
    {
        // Coins that are still flying to their counter can be spent, too, because the player has seen them already.
        GameController.Instance.GiveFlyingRewards(Goods.Coins);
        int coins = GameController.Instance.GetCoins();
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
