using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Map;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Shop.Bank;

/// <summary>The bear's stall: what coins buy, and the deals of the day.</summary>
public sealed class UIBankShopPopup : UIPopupWindow
{
    /// <summary>Seconds between one row and the next, and in which each grows.</summary>
    const float RowDelay = .15f, Growing = .2f;

    const float PanelY = -222, ListHeight = 846, TabWidth = 310, TabX = 200, TabY = 40, AwningY = 376, PostX = 372, PostY = 180, SignY = 414, BearY = -76;

    readonly KitList list = new(PopupPanel.ContentWidth, ListHeight);
    readonly KitTab goods, deals;
    readonly Lively shopkeeper = new("bear", "idle", "wave");
    readonly UICurrencyController counters = new(36, onTap: null, SoftCurrencyType.Coins, SoftCurrencyType.Carrot) { Anchor = Anchor.Top, Y = UIGameWindow.TopBarY };

    public UIBankShopPopup()
    {
        var tabs = new ToggleGroup();
        goods = new("Shop.Goods", tabs, TabWidth) { Anchor = Anchor.Top, X = -TabX, Y = TabY, On = true };
        deals = new("Shop.Deals", tabs, TabWidth) { Anchor = Anchor.Top, X = TabX, Y = TabY };
    }

    static DailyDealsController Deals => DailyDealsController.Instance!;

    // A gift is the first thing to see.
    public override void OpenWindow()
    {
        (Deals.HasGift ? deals : goods).On = true;
        // In front of the dimmed ones, wherever those are here.
        if (!IsWindowVisible() && UIAnimationAssistant.CounterOf(SoftCurrencyType.Coins) is { } behind)
        {
            counters.WorldPosition = behind.WorldPosition;
            counters.X += (UICurrencyItem.UsualWidth + counters.Gap) / 2;
        }
        base.OpenWindow();
        ShowItems();
    }

    protected internal override void Layout()
    {
        var panel = new PopupPanel("HUD.Icon.Shop")
        {
            Y = PanelY, Gap = 16, Padding = new(80, 70, 80, 66),
            Children =
            [
                list,
                new Row(12)
                {
                    Children =
                    [
                        new KitIcon("icons/clock", 54), new Caption("Shop.NextIn"),
                        new Caption("", Styles.Body) { Components = [new Countdown(() => Deals.SecondsLeft)] },
                    ],
                },
            ],
        };
        // The stall stands behind the paper, its sign in front of the awning.
        panel.Frame.Insert(0, new SceneObject("Stall")
        {
            Anchor = Anchor.Top,
            Children =
            [
                new Image("shop/post") { X = -PostX, Y = PostY }, new Image("shop/post") { X = PostX, Y = PostY },
                new Skeleton("bear") { Y = BearY, Components = [shopkeeper] },
                new Image("shop/awning") { Y = AwningY },
            ],
        });
        panel.Ribbon.Y = SignY;
        panel.Frame.Add(goods, deals);
        Show(panel);
        Add(counters);
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        goods.Changed += _ => ShowItems();
        Deals.DayChanged += ShowItems;
    }

    protected override void OnDestroy()
    {
        if (DailyDealsController.Instance is { } controller) controller.DayChanged -= ShowItems;
        base.OnDestroy();
    }

    void ShowItems()
    {
        if (!IsWindowVisible()) return;
        StopRoutines();
        list.Rows.DestroyChildren();
        var items = goods.On ? ResourceManager.GetSettings<ShopSettings>().items : Deals.Deals;
        var rows = items.Select(item => (SceneObject)new ShopItemRow(item, shopkeeper.Act));
        Run(ShowItemSync(goods.On ? rows : rows.Append(new ShopActRow())));
    }

    IEnumerator<Wait> ShowItemSync(IEnumerable<SceneObject> rows)
    {
        foreach (var row in rows)
        {
            list.Rows.Add(row).ScaleFrom(0, Growing).Ease(Ease.OutQuad);
            yield return Wait.Seconds(RowDelay);
        }
    }
}
