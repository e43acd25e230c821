using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Shop.Bank;

/// <summary>A row of the shop: an item, and a button with its price that buys it. Goods without a box fly from here to the player's counters.</summary>
sealed class ShopItemRow : ShopRow
{
    const float CoinSide = 52,
        CoinX = -72,
        CoinY = 9,
        MaxGoodsSide = 76;

    /// <summary>Seconds after a purchase for which the button ignores taps, so that a double click does not buy twice.</summary>
    const float BuyAgainDelay = .5f;

    static readonly TextStyle boxName = Styles.Body with { Size = 30 };

    readonly ShopItem item;
    readonly Action thank;
    readonly SceneObject picture;
    readonly KitSmallButton buy;
    readonly KitIcon coin = new("icons/coins", CoinSide) { X = CoinX, Y = CoinY };

    /// <param name="thank">Called after a purchase, to make the shopkeeper wave.</param>
    public ShopItemRow(ShopItem item, Action thank)
    {
        (this.item, this.thank, IsHighlighted) = (item, thank, item.price == 0);
        picture = item.ornament is { } ornament ? new KitIcon(ornament.name, PictureSide) : new PackIcon(item.pack, PictureSide, item.icon);
        buy = new(ButtonColour.Green, "Shop.Free", ButtonWidth)
        {
            Name = item.name,
            WhenClicked = () => CoinPurchase.Begin(item.Price, Language.Get(item.name), Buy),
        };
        buy.Add(coin);
        coin.Active = item.price > 0;
        if (item.price > 0)
        {
            buy.Word.SetText(() => Language.FormatNumber(item.Price));
            buy.Word.X = CoinSide / 2;
            buy.Word.Width -= CoinSide;
        }
        if (item.pack.gifts.Count == 0 || item.pack.box == "" || item.pack.draws > 0)
            Show(picture, item.discount, buy, CreateText(item.name), IsTaken ? null : CreateCountdown(() => item.SecondsLeft));
        else
        {
            // Also shows what the box contains. This is possible because its contents are not random.
            var words = Show(
                picture,
                item.discount,
                buy,
                new Caption(item.name, boxName) { Width = NameWidth, Align = Anchor.Left },
                UISpecialOfferElement.CreateGoodsRow(item.pack.gifts, MaxGoodsSide, NameWidth)
            );
            (words.Gap, words.Padding) = (6, new(0, 0, 0, 8));
        }
    }

    bool IsTaken => DailyDealsController.Instance.IsTaken(item);

    protected override void OnUpdate()
    {
        if (IsTaken && buy.Interactable)
            (buy.Word.Key, buy.Word.X, coin.Active, IsHighlighted) = ("Offer.Taken", 0, false, false);
        buy.Interactable = !IsTaken && item.SecondsLeft != 0;
        buy.IsPayable = GameController.Instance.HasCurrencyAmount(item.Price, SoftCurrencyType.Coins);
    }

    void Buy()
    {
        if (!DailyDealsController.Instance.TryBuy(item))
        {
            // Tells the player if the sale of the item has ended while they were asked whether to buy it.
            if (item.SecondsLeft == 0)
                UIInformationWindowPopup.Tell("Shop.Missed");
            else if (!IsTaken && ShopFeature.SellsForMoney)
                UIBankShopPopup.OpenAtCoins();
            else if (!IsTaken)
                UIReceiveCurrencyPopup.Tell(SoftCurrencyType.Coins, item.Price - GameController.Instance.GetCoins(), Language.Get(item.name));
            return;
        }
        buy.Touchable = false;
        App.After(BuyAgainDelay, () => buy.Touchable = true);
        AnalyticsController.Track(new CoinsSpent(item.Price, "shop", item.name));
        AudioManager.PlayUISound("purchase");
        thank();
        if (item.ornament != null)
        {
            // Closes the shop, so that the player sees the ornament come down to its place. At the slot machine, they would only see the shop disappear.
            if (!UIGameWindow.IsMachineOpen)
                GetInParents<UIBankShopPopup>()!.CloseWindow();
        }
        else if (item.pack.box != "")
            UIOpenGiftBoxPopup.Give(item.pack, SkeletalTitle.TitleType.Congratulaions);
        else
            foreach (var reward in item.pack.RecordAsPending())
                UIAnimationAssistant.main.Fly(reward, picture.WorldPosition);
    }
}
