/*
 * Builds a fixed row of tab buttons over a bar image and keeps one of them highlighted. A tap only
 * reports its tab through the callback; the highlight moves when OnFocus is called. That switches
 * background and label at once, while OnUpdate eases the icons' size and height towards the new
 * state frame by frame.
 */
namespace Hopreel.Game.Ui.Hud;

/// <summary>The tabs at the bottom. The active one is large, raised, labelled and lit from behind.</summary>
public sealed class UIBottomSlideMenu : SceneObject
{
    const float BarHeight = 150, IconSide = 156, ActiveIconSide = 202, Raise = 70, TabWidth = Screen.CanvasWidth / 5;

    /// <summary>How much of the way to its new place an icon goes in a frame.</summary>
    const float Following = .28f;

    /// <summary>
    /// Order matters twice: OnFocus uses the enum's number as an index here, and the place in the
    /// row is (i - 2) * TabWidth, which centres exactly five.
    /// </summary>
    static readonly (BottomMenu Tab, string Icon)[] tabs =
    [
        (BottomMenu.Episode, "icons/pass"), (BottomMenu.Clan, "icons/clan"), (BottomMenu.Map, "icons/map"),
        (BottomMenu.Leaderboard, "icons/leaderboard"), (BottomMenu.Settings, "icons/settings"),
    ];

    readonly Button[] icons = new Button[tabs.Length];
    readonly Caption[] labels = new Caption[tabs.Length];
    readonly Image currentTabBG;
    /// <summary>
    /// -1 matches no index, so until the first OnFocus no icon is raised and no label shows.
    /// </summary>
    int activeTab = -1;

    public UIBottomSlideMenu(Action<BottomMenu> onTap)
    {
        (Anchor, Pivot, Height) = (Anchor.BottomWide, new(.5f, 0), BarHeight);
        // Wider and deeper than the canvas, for windows of other shapes.
        Add(new Image("kit/tab-bar") { Anchor = Anchor.Top, Pivot = new(.5f, 1), Width = 2000, Height = 700, Touchable = true });
        Add(currentTabBG = new Image("kit/tab-active") { Anchor = Anchor.Bottom, Pivot = new(.5f, 0), Y = -40, Width = 236, Height = 262, Active = false });
        for (int i = 0; i < tabs.Length; i++)
        {
            var (tab, icon) = tabs[i];
            icons[i] = Add(new Button
            {
                Name = $"Tab.{tab}", Anchor = Anchor.Bottom, X = (i - 2) * TabWidth, Y = BarHeight / 2, Size = new(IconSide),
                Children = [new Image(icon) { Anchor = Anchor.Fill }], WhenClicked = () => onTap(tab),
            });
            labels[i] = Add(new Caption($"HUD.Tab.{tab}", Styles.Tag with { Size = 36 }) { Anchor = Anchor.Bottom, X = (i - 2) * TabWidth, Y = 34, Active = false });
        }
    }

    public BottomMenu ActiveTab => (BottomMenu)activeTab;

    public void OnFocus(BottomMenu tab)
    {
        if (activeTab == (int)tab) return;
        activeTab = (int)tab;
        currentTabBG.Active = true;
        currentTabBG.X = icons[activeTab].X;
        for (int i = 0; i < tabs.Length; i++) labels[i].Active = i == activeTab;
    }

    public void ResetMenu() => OnFocus(BottomMenu.Map);

    protected override void OnUpdate()
    {
        for (int i = 0; i < icons.Length; i++)
        {
            bool active = i == activeTab;
            Follow(icons[i], active ? ActiveIconSide : IconSide, BarHeight / 2 + (active ? Raise : 0));
        }
    }

    static void Follow(Button icon, float side, float y)
    {
        // Exact comparison works because the last step assigns the targets themselves.
        if (icon.Width == side && icon.Y == y) return;
        float newSide = icon.Width + (side - icon.Width) * Following;
        // Size alone decides arrival for both. From 156 to 202 the first frame gives 168.88;
        // height, from 75 to 145, closes its gap by the same share, so it is under about .3 away
        // when it snaps.
        bool there = MathF.Abs(side - newSide) < .2f;
        icon.Size = new(there ? side : newSide);
        icon.Y = there ? y : icon.Y + (y - icon.Y) * Following;
    }
}
