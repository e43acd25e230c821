namespace Hopreel.Common.Ui.Popups;

/// <summary>Whatever the player buys for coins goes this way: before a great purchase takes most of what he has saved, he is asked.</summary>
public static class CoinPurchase
{
    /// <summary>Nobody minds less than this.</summary>
    const int Great = 50_000;

    /// <param name="thing">What the player reads that he buys.</param>
    /// <param name="buy">Takes the price. If the coins do not reach, it says so.</param>
    public static void Begin(int price, string thing, Action buy)
    {
        int coins = GameController.Instance!.GetCoins();
        if (price < Great || price > coins || price <= coins / 2) buy();
        else UIAlertWindowPopup.Ask(
            new() { TitleText = Language.Get("CoinPurchase.Title"), DescriptionText = Language.Get("CoinPurchase.Text", thing, Language.Number(price), Language.Number(coins)) },
            answer => { if (answer.CallbackType == PopupCallbackType.Accepted) buy(); });
    }
}
