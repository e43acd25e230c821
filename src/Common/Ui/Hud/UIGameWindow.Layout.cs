namespace Hopreel.Common.Ui.Hud;

public sealed partial class UIGameWindow
{
    /// <summary>
    /// Vertical position of the counters, from the upper edge of the screen. Windows in front of the HUD put their own counters in the same place.
    /// </summary>
    public const float TopBarY = -80;

    /// <summary>Distance between two counters, in the HUD and in the windows in front of it.</summary>
    public const float CountersGap = 36;

    const float SignY = -286,
        IconColumnX = 102,
        IconColumnY = -216;

    /// <summary>
    /// Layout of the second row of counters: stars, hearts and two timed effects. With these sizes all four fit in, even when the times include hours.
    /// </summary>
    const float SmallBarY = -162,
        SmallScale = .88f,
        StarsWidth = 250,
        HeartsWidth = 290,
        SmallGap = 26;

    const float BubbleTextWidth = 520;

    /// <summary>
    /// Contains the icons on both sides. This object is as wide as the visible part of the fair (the map), so that the icons are at its edges and the middle
    /// stays free.
    /// </summary>
    readonly SceneObject sides = new("Sides") { Anchor = Anchor.Fill };

    readonly SceneObject bubbles = new("Bubbles") { Anchor = Anchor.Fill };
    readonly EffectCountdown doubleCollect = EffectCountdown.OfDoubleCollect(),
        rainbow = EffectCountdown.OfRainbow();
    UIElementGroupAnimation hudElements = null!,
        besideCounters = null!;
    SceneObject infinityLivesIcon = null!;
    Label heartsCount = null!;
    UICurrencyItem stars = null!;
    UIBottomSlideMenu bottomMenu = null!;

    protected internal override void Layout()
    {
        SceneObject[] counters = [SmallBar(), TopBar()];
        sides.Add(Side(Icons.Left, Anchor.TopLeft, IconColumnX), Side(Icons.Right, Anchor.TopRight, -IconColumnX));
        bottomMenu = new UIBottomSlideMenu([.. MapParts.All.Tabs, CreateMapTab()]) { Interactable = false };
        SceneObject[] others = [.. sides.Children, Signs, bottomMenu];
        // The signs are behind the counters, because they slide in from the upper edge of the screen.
        Add(new SceneObject("HudElements") { Anchor = Anchor.Fill, Children = [Signs, .. counters, sides] });
        besideCounters = AddComponent(new UIElementGroupAnimation([.. others.Select(AddHidingAnimation)]));
        hudElements = AddComponent(new UIElementGroupAnimation([besideCounters, .. counters.Select(AddHidingAnimation)]));

        // The tabs are among the popups, because they are in front of a tab's own window, so that the player can go from there to another tab.
        ContainerForPopups = Add(new SceneObject("Popups") { Anchor = Anchor.Fill, Children = [bottomMenu] });
        Add(Icons.Overflow, bubbles);
        AddComponent(Icons);
        Add(TopContainerForFlyingTrans);
    }

    // Lets an element hide beyond the edge of the screen at which it is anchored.
    static UIElementBaseAnimation AddHidingAnimation(SceneObject element)
    {
        const float far = 520;
        var edge = element.Anchor.Min;
        var (x, y) =
            edge.X == 0 && edge.Y == 1 ? (-far, 0f)
            : edge.X == 1 ? (far, 0)
            : (0, edge.Y == 1 ? far : -far);
        return element.AddComponent(new UITweenMoveAnimationWithDisable(x, y));
    }

    SceneObject TopBar() =>
        CurrencyController = new(CountersGap, OnCurrencyButtonClick, Goods.Coins, Goods.Carrots, Goods.Keys)
        {
            Name = "TopBar",
            Anchor = Anchor.Top,
            Y = TopBarY,
            OutsideCounter = stars,
            PlacesBeside =
            {
                [Goods.Hearts] = Hearts.Icon,
                [Goods.InfiniteLives] = Hearts.Icon,
                [Goods.DoubleCollect] = doubleCollect,
                [Goods.Rainbow] = rainbow,
            },
        };

    // The second row is smaller than the top one, because its amounts are small and do not change with every spin.
    SceneObject SmallBar()
    {
        stars = SetUpSmallCounter(new(Goods.Stars), StarsWidth, "HUD.Stars");
        Hearts = SetUpSmallCounter(new("Hearts", "icons/heart"), HeartsWidth, "HUD.Hearts");
        Hearts.Words.Key = "HUD.HeartsFull";
        Hearts.Words.AddComponent(new Countdown(HeartsTimeLeft));
        Hearts.Icon.Add(heartsCount = new Label("", Styles.Number with { Size = 44, Outline = 6, OutlineColour = Styles.Brown }) { Y = 4 });
        Hearts.Icon.Add(
            infinityLivesIcon = new Image("icons/infinite")
            {
                Width = 62,
                Height = 62,
                Active = false,
            }
        );
        return new Row(SmallGap)
        {
            Name = "SmallBar",
            Anchor = Anchor.Top,
            Y = SmallBarY,
            Scale = SmallScale,
            Children = [stars, Hearts, doubleCollect, rainbow],
        };
    }

    /// <param name="textKey">Key of the text that explains the counter at a tap. If the counter shows a plus, a tap opens the window for more hearts
    /// instead.</param>
    UICurrencyItem SetUpSmallCounter(UICurrencyItem counter, float width, string textKey)
    {
        counter.Width = width;
        counter.Clicked += () =>
        {
            if (counter.ShowsPlus)
                UIReceiveCurrencyPopup.RefillWindows[Goods.Hearts]?.Invoke();
            else
                ShowBubble(counter, textKey);
        };
        return counter;
    }

    static Column Side(Column icons, Anchor corner, float x)
    {
        (icons.Anchor, icons.Pivot, icons.X, icons.Y) = (corner, new(.5f, 1), x, IconColumnY);
        return icons;
    }
}
