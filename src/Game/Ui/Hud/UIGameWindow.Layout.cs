using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Ui.Hud;

public sealed partial class UIGameWindow
{
    /// <summary>The row of the counters, below the upper edge, and that of their countdowns; windows in front of the HUD put theirs there too.</summary>
    public const float TopBarY = -96, TimesY = -166, CountersGap = 36;

    /// <summary>A sign hangs below them, and the features' icons down both sides.</summary>
    const float SignY = -204, IconColumnX = 102, IconColumnY = -208;

    readonly SceneObject bubbles = new("Bubbles") { Anchor = Anchor.Fill };
    UIElementGroupAnimation hudElements = null!, besideCounters = null!;
    SceneObject infinityLivesIcon = null!;
    UIBottomSlideMenu bottomMenu = null!;

    protected internal override void Layout()
    {
        SceneObject[] counters = [TopBar(), new DoubleCollectTime { Anchor = Anchor.Top, Y = TimesY }];
        SceneObject[] others =
        [
            Side(Icons.Left, Anchor.TopLeft, IconColumnX),
            Side(Icons.Right, Anchor.TopRight, -IconColumnX),
            Signs,
            bottomMenu = new UIBottomSlideMenu(MapParts.All.Tabs) { Interactable = false },
        ];
        Add(new SceneObject("HudElements") { Anchor = Anchor.Fill, Children = [.. counters, .. others] });
        besideCounters = AddComponent(new UIElementGroupAnimation([.. others.Select(LeavingByItsEdge)]));
        hudElements = AddComponent(new UIElementGroupAnimation([besideCounters, .. counters.Select(LeavingByItsEdge)]));

        ContainerForChilds = Add(new SceneObject("ChildWindows") { Anchor = Anchor.Fill });
        ContainerForPopups = Add(new SceneObject("Popups") { Anchor = Anchor.Fill });
        Add(Icons.Behind, bubbles);
        AddComponent(Icons);
        Add(TopContainerForFlyingTrans);
    }

    UIElementBaseAnimation LeavingByItsEdge(SceneObject element)
    {
        const float far = 520;
        var edge = element.Anchor.Min;
        var (x, y) = edge.X == 0 && edge.Y == 1 ? (-far, 0f) : edge.X == 1 ? (far, 0) : (0, edge.Y == 1 ? far : -far);
        return element.AddComponent(new UITweenMoveAnimationWithDisable(x, y));
    }

    SceneObject TopBar()
    {
        Hearts = new UICurrencyItem("Hearts", "icons/heart");
        Hearts.Clicked += () => UIReceiveCurrencyPopup.Places.GetValueOrDefault(Goods.Hearts)?.Invoke();
        Hearts.Add(infinityLivesIcon = new Image("icons/heart-infinite") { X = 12, Width = 66, Height = 66, Active = false });
        Hearts.Add(new Caption("HUD.HeartsFull", Styles.Time) { Y = TimesY - TopBarY, Components = [new Countdown(HeartsTimeLeft)] });
        CurrencyController = new UICurrencyController(CountersGap, OnCurrencyButtonClick, SoftCurrencyType.Coins, SoftCurrencyType.Carrot, SoftCurrencyType.Keys)
        {
            Name = "TopBar", Anchor = Anchor.Top, Y = TopBarY, Children = [Hearts],
        };
        return CurrencyController;
    }

    static Column Side(Column icons, Anchor corner, float x)
    {
        (icons.Anchor, icons.Pivot, icons.X, icons.Y) = (corner, new(.5f, 1), x, IconColumnY);
        return icons;
    }
}
