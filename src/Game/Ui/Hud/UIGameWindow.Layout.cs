using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Ui.Hud;

public sealed partial class UIGameWindow
{
    /// <summary>The row of the counters, below the upper edge, and that of their countdowns; windows in front of the HUD put theirs there too.</summary>
    public const float TopBarY = -96, TimesY = -166, CountersGap = 36;

    /// <summary>A sign hangs below them, and the features' icons down both sides.</summary>
    const float SignY = -286, IconColumnX = 102, IconColumnY = -216;

    /// <summary>Stars and hearts stand in the row of the countdowns.</summary>
    const float SmallScale = .7f, SmallWidth = 200, SmallGap = 40, HeartsTimeX = 170, TimesX = 350, BubbleTextWidth = 520;

    /// <summary>As wide as the window shows of the fair, so that its middle stays free.</summary>
    readonly SceneObject sides = new("Sides") { Anchor = Anchor.Fill };

    readonly SceneObject bubbles = new("Bubbles") { Anchor = Anchor.Fill };
    UIElementGroupAnimation hudElements = null!, besideCounters = null!;
    SceneObject infinityLivesIcon = null!;
    UICurrencyItem stars = null!;
    UIBottomSlideMenu bottomMenu = null!;

    protected internal override void Layout()
    {
        EffectTime rainbow = EffectTime.OfRainbow(), doubleCollect = EffectTime.OfDoubleCollect();
        (rainbow.Anchor, rainbow.Position, doubleCollect.Anchor, doubleCollect.Position) = (Anchor.Top, new(-TimesX, TimesY), Anchor.Top, new(TimesX, TimesY));
        SceneObject[] counters = [SmallBar(), TopBar(), rainbow, doubleCollect];
        sides.Add(Side(Icons.Left, Anchor.TopLeft, IconColumnX), Side(Icons.Right, Anchor.TopRight, -IconColumnX));
        bottomMenu = new UIBottomSlideMenu(MapParts.All.Tabs) { Interactable = false };
        SceneObject[] others = [.. sides.Children, Signs, bottomMenu];
        Add(new SceneObject("HudElements") { Anchor = Anchor.Fill, Children = [.. counters, sides, Signs, bottomMenu] });
        besideCounters = AddComponent(new UIElementGroupAnimation([.. others.Select(LeavingByItsEdge)]));
        hudElements = AddComponent(new UIElementGroupAnimation([besideCounters, .. counters.Select(LeavingByItsEdge)]));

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

    SceneObject TopBar() => CurrencyController = new(CountersGap, OnCurrencyButtonClick, SoftCurrencyType.Coins, SoftCurrencyType.Carrot, SoftCurrencyType.Keys)
    {
        Name = "TopBar", Anchor = Anchor.Top, Y = TopBarY, Beside = stars,
    };

    // Of these there are few, and they are not spent with every spin.
    SceneObject SmallBar()
    {
        stars = Small(new(SoftCurrencyType.Stars), "HUD.Stars");
        Hearts = Small(new("Hearts", "icons/heart"), "HUD.Hearts");
        Hearts.Add(infinityLivesIcon = new Image("icons/infinite") { X = 8, Width = 76, Height = 76, Active = false });
        Hearts.Add(new Caption(() => "", Styles.Time) { X = HeartsTimeX, Components = [new Countdown(HeartsTimeLeft)] });
        return new Row(SmallGap) { Name = "SmallBar", Anchor = Anchor.Top, Y = TimesY, Scale = SmallScale, Children = [stars, Hearts] };
    }

    /// <param name="textKey">Says what they are for, to whoever taps it and lacks none.</param>
    UICurrencyItem Small(UICurrencyItem counter, string textKey)
    {
        counter.Width = SmallWidth;
        counter.Clicked += () =>
        {
            if (counter.ShowsPlus) UIReceiveCurrencyPopup.Places.GetValueOrDefault(Goods.Hearts)?.Invoke();
            else ShowBubble(counter, textKey);
        };
        return counter;
    }

    static Column Side(Column icons, Anchor corner, float x)
    {
        (icons.Anchor, icons.Pivot, icons.X, icons.Y) = (corner, new(.5f, 1), x, IconColumnY);
        return icons;
    }
}
