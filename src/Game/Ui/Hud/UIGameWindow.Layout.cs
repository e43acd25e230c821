namespace Hopreel.Game.Ui.Hud;

public sealed partial class UIGameWindow
{
    /// <summary>The row of the counters, below the upper edge; windows in front of the HUD put theirs there too.</summary>
    public const float TopBarY = -96;

    const float IconColumnX = 100, IconColumnY = -320, IconGap = 64;

    UIElementGroupAnimation hudElements = null!, besideCounters = null!;
    SceneObject doubleCollect = null!, infinityLivesIcon = null!;
    Label heartsTimer = null!, doubleCollectText = null!;
    UIBottomSlideMenu bottomMenu = null!;
    readonly UIUpdater heartsUpdater = new(), doubleCollectUpdater = new();

    protected internal override void Layout()
    {
        AddComponent(heartsUpdater);
        AddComponent(doubleCollectUpdater);
        MapIcon[] icons = [.. HopreelGame.Features.SelectMany(feature => feature.Icons)];
        SceneObject[] counters = [TopBar(), doubleCollect];
        SceneObject[] others =
        [
            Icons(Anchor.TopLeft, IconColumnX, icons.Where(icon => icon.OnLeft)),
            Icons(Anchor.TopRight, -IconColumnX, icons.Where(icon => !icon.OnLeft)),
            bottomMenu = new UIBottomSlideMenu(OpenTab) { Interactable = false },
        ];
        Add(new SceneObject("HudElements") { Anchor = Anchor.Fill, Children = [.. counters, .. others] });
        besideCounters = AddComponent(new UIElementGroupAnimation([.. others.Select(LeavingByItsEdge)]));
        hudElements = AddComponent(new UIElementGroupAnimation([besideCounters, .. counters.Select(LeavingByItsEdge)]));

        ContainerForChilds = Add(new SceneObject("ChildWindows") { Anchor = Anchor.Fill });
        ContainerForPopups = Add(new SceneObject("Popups") { Anchor = Anchor.Fill });
        Add(TopContainerForFlyingTrans);
    }

    UIElementBaseAnimation LeavingByItsEdge(SceneObject element)
    {
        const float far = 520;
        var edge = element.Anchor.Min;
        var (x, y) = edge.X == 0 && edge.Y == 1 ? (-far, 0f) : edge.X == 1 ? (far, 0) : (0, edge.Y == 1 ? far : -far);
        // The double gain's countdown comes and goes by a rule of its own.
        return element.AddComponent<UITweenMoveAnimation>(element == doubleCollect ? new(x, y) : new UITweenMoveAnimationWithDisable(x, y));
    }

    SceneObject TopBar()
    {
        Hearts = new UICurrencyItem("Hearts", "icons/heart", 270);
        Hearts.Clicked += UIInformationWindowPopup.TellComingSoon;
        Hearts.Add(infinityLivesIcon = new Image("icons/heart-infinite") { X = 12, Width = 66, Height = 66, Active = false });
        Hearts.Add(heartsTimer = new Label("", Styles.Tag) { Anchor = Anchor.Bottom, Y = -24 });
        CurrencyController = new UICurrencyController(44, OnCurrencyButtonClick, SoftCurrencyType.Coins, SoftCurrencyType.Carrot);
        doubleCollect = new SceneObject("DoubleCollect")
        {
            Anchor = Anchor.Top, Y = TopBarY - 100, Width = 240, Height = 70, Active = false,
            Children =
            [
                new Image("kit/pill-counter") { Anchor = Anchor.Fill },
                new Image("icons/double-collect") { Anchor = Anchor.Left, X = 20, Width = 76, Height = 76 },
                doubleCollectText = new Label("", Styles.Number with { Size = 30 }) { X = 22 },
            ],
        };
        return new Row(44) { Name = "TopBar", Anchor = Anchor.Top, Y = TopBarY, Children = [Hearts, CurrencyController] };
    }

    static Column Icons(Anchor corner, float x, IEnumerable<MapIcon> icons) =>
        new(IconGap) { Name = "Icons", Anchor = corner, Pivot = new(.5f, 1), X = x, Y = IconColumnY, Children = [.. icons] };
}
