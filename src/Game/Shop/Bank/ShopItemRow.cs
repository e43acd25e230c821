using Hopreel.Game.Gifts;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Shop.Bank;

/// <summary>An item of the shop with its price, which buys it. What comes without a box flies home from here.</summary>
sealed class ShopItemRow : KitRow
{
    public const float RowHeight = 158, PictureSide = 124, NameWidth = 260, PriceWidth = 244, PartsGap = 14;

    const float CoinSide = 52, CoinX = -72, CoinY = 9;

    static readonly TextStyle tooMuch = Styles.SmallButton with { Colour = Styles.Missing, FootColour = Styles.Missing };

    readonly ShopItem item;
    readonly Action thank;
    readonly SceneObject picture;
    readonly KitSmallButton buy;

    /// <param name="thank">The shopkeeper is glad.</param>
    public ShopItemRow(ShopItem item, Action thank) : base(PopupPanel.ContentWidth, RowHeight)
    {
        (this.item, this.thank, Gap, IsOwn) = (item, thank, PartsGap, item.price == 0);
        var gift = item.pack.gifts[0];
        picture = item.icon == ""
            ? new PackIcon(item.pack, PictureSide)
            : new GoodsIcon(gift.Goods, gift.Count, PictureSide) { Picture = App.Art.Get(item.icon) };
        buy = new(ButtonColour.Green, "Shop.Free", PriceWidth) { Name = item.name, WhenClicked = Buy };
        var words = new Column(2) { Width = NameWidth, Align = Anchor.Left, Children = [new Caption(item.name) { Width = NameWidth, Wrap = true, Align = Anchor.Left }] };
        if (item.discount > 0)
        {
            picture.Add(new Burst($"−{item.discount}%", 84) { Anchor = Anchor.TopLeft, X = 8, Y = -16 });
            words.Add(new Caption(() => Language.Get("Shop.Instead", Language.Number(item.price)), Styles.Small));
        }
        if (item.price > 0)
        {
            buy.Word.Say(() => Language.Number(item.Price));
            buy.Word.X = CoinSide / 2;
            buy.Word.Width -= CoinSide;
            buy.Add(new KitIcon("icons/coins", CoinSide) { X = CoinX, Y = CoinY });
        }
        Children = [picture, words, new Space(), buy];
    }

    protected override void OnUpdate()
    {
        buy.Interactable = !DailyDealsController.Instance!.IsTaken(item);
        buy.Word.Style = GameController.Instance!.HasCurrencyAmount(item.Price, SoftCurrencyType.Coins) ? Styles.SmallButton : tooMuch;
    }

    void Buy()
    {
        if (!DailyDealsController.Instance!.TryPay(item))
        {
            if (!DailyDealsController.Instance.IsTaken(item)) UIReceiveCurrencyPopup.Tell(SoftCurrencyType.Coins);
            return;
        }
        AnalyticsController.Track(new CoinsSpent(item.Price, "shop", item.name));
        AudioManager.PlayUISound("purchase");
        thank();
        if (item.pack.box != "") UIOpenGiftBoxPopup.Give(item.pack, SkeletalTitle.TitleType.Congratulaions);
        else foreach (var reward in item.pack.Owe()) UIAnimationAssistant.main.Fly(reward, picture.WorldPosition);
    }
}
