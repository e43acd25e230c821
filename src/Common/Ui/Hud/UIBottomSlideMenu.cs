namespace Hopreel.Common.Ui.Hud;

/// <summary>The tab bar at the bottom of the map. The selected tab is large, raised, labelled and lit from behind.</summary>
public sealed class UIBottomSlideMenu : SceneObject
{
    public const float BarHeight = 150;

    const float TabWidth = Screen.CanvasWidth / 5;

    readonly Dictionary<BottomMenu, MapTab> tabs;
    readonly Image currentTabBG;
    readonly Caption label = new("", Styles.Tag with { Size = 36 }) { Anchor = Anchor.Bottom, Y = 34 };

    public UIBottomSlideMenu(IEnumerable<MapTab> tabs)
    {
        this.tabs = tabs.ToDictionary(tab => tab.Tab);
        (Anchor, Pivot, Height) = (Anchor.BottomWide, new(.5f, 0), BarHeight);
        // The bar's picture is wider than the canvas and extends below it, because the program's window may have another shape than the canvas.
        Add(
            new Image("kit/tab-bar")
            {
                Anchor = Anchor.Top,
                Pivot = new(.5f, 1),
                Width = 2000,
                Height = 700,
                Touchable = true,
            }
        );
        Add(
            currentTabBG = new Image("kit/tab-active")
            {
                Anchor = Anchor.Bottom,
                Pivot = new(.5f, 0),
                Y = -40,
                Width = 236,
                Height = 262,
                Active = false,
            }
        );
        // The map's tab stays in the middle. The tabs on either side spread evenly over that side.
        foreach (var side in Tabs.GroupBy(tab => Math.Sign(tab.Tab - BottomMenu.Map)))
        foreach (var (place, tab) in side.OrderBy(tab => Math.Abs(tab.Tab - BottomMenu.Map)).Index())
        {
            tab.X = side.Key * (.5f + (place + .5f) * 2 / side.Count()) * TabWidth;
            tab.Clicked += tab.Enter;
            Add(tab);
        }
        Add(label);
    }

    public IEnumerable<MapTab> Tabs => tabs.Values;

    public MapTab this[BottomMenu tab] => tabs[tab];

    public void OnFocus(BottomMenu selected)
    {
        foreach (var tab in Tabs)
            tab.IsSelected = tab.Tab == selected;
        currentTabBG.Active = true;
        currentTabBG.X = label.X = tabs[selected].X;
        label.Key = tabs[selected].TextKey;
    }
}
