namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// The icons down both sides of the map. There are only a few places, so that the fair stays visible: the most important icons get them, and the
/// others are in the window behind the icon "more". Of the icons that are still locked, only the next one to open is shown.
/// </summary>
public sealed class MapIcons : Component
{
    /// <summary>How many icons fit on each side of the map.</summary>
    const int PlacesPerSide = 4;

    const float Gap = 44;

    readonly List<MapIcon> icons;
    readonly int firstTemporary;
    readonly MapIcon more;
    int placedState;

    public MapIcons(IEnumerable<MapIcon> icons)
    {
        this.icons = [.. icons];
        firstTemporary = this.icons.Count;
        more = Left.Add(
            new MapIcon("icons/more", "HUD.Icon.More")
            {
                OpenWindow = () => UIMainController.Open<UIMoreWindow>(),
                PresentCount = () => OverflowCounts.Presents,
                NewsCount = () => OverflowCounts.News,
            }
        );
    }

    public Column Left { get; } = new(Gap) { Name = "Icons" };

    public Column Right { get; } = new(Gap) { Name = "Icons" };

    /// <summary>
    /// Contains the icons that have no place on the map. The window behind "more" shows them. The minimum width leaves room for that window's title, even if
    /// there are only a few icons.
    /// </summary>
    public Grid Overflow { get; } =
        new(columns: 3)
        {
            CellSize = new(240, 214),
            Active = false,
            Components = [new LayoutElement { MinWidth = PopupPanel.ContentWidth }],
        };

    public IEnumerable<FeatureEntrance> Entrances => icons.Select(icon => icon.Entrance);

    (int Presents, int News) OverflowCounts
    {
        get
        {
            var (presents, news) = (0, 0);
            foreach (var icon in icons)
            {
                if (!icon.Active || icon.Parent != Overflow)
                    continue;
                var waiting = icon.Entrance.BadgeCounts;
                (presents, news) = (presents + waiting.Presents, news + waiting.News);
            }
            return (presents, news);
        }
    }

    /// <summary>Adds a temporary icon, such as that of a sale. To remove the icon, destroy it.</summary>
    public void AddTemporary(MapIcon icon)
    {
        icons.Insert(firstTemporary, icon);
        PlaceIcons();
    }

    /// <summary>
    /// Returns the object that a bubble about an icon points at. This is the icon itself or, if it has no place on the map, the icon "more".
    /// </summary>
    public SceneObject GetBubbleTarget(SceneObject icon) => icon is { Active: true } && icon.Parent == Overflow ? more : icon;

    protected override void OnCreate() => PlaceIcons();

    protected override void OnUpdate()
    {
        if (placedState != StateHash())
            PlaceIcons();
    }

    // Returns a hash of the state of all icons. The hash changes when an icon appears, disappears or opens.
    int StateHash()
    {
        var found = new HashCode();
        foreach (var icon in icons)
            found.Add(
                icon.IsDestroyed ? 3
                : !icon.ShouldShow() ? 0
                : icon.Entrance.IsOpen ? 2
                : 1
            );
        return found.ToHashCode();
    }

    void PlaceIcons()
    {
        icons.RemoveAll(icon => icon.IsDestroyed);
        placedState = StateHash();
        var next = icons.Where(icon => icon.ShouldShow() && icon.OpenWindow != null && !icon.Entrance.IsOpen).MinBy(icon => icon.Entrance.OpensAtLevel);
        foreach (var icon in icons)
            icon.Active = icon == next || icon.ShouldShow() && icon.Entrance.IsOpen;

        // Gives the locked icon normal importance, whatever its own is, so that it does not take the place of an important icon that is open.
        MapIcon[] seen = [.. icons.Where(icon => icon.Active).OrderByDescending(icon => icon == next ? Importance.Normal : icon.Importance)];
        more.Active = seen.Length > 2 * PlacesPerSide;
        var (left, right) = (more.Active ? PlacesPerSide - 1 : PlacesPerSide, PlacesPerSide);
        HashSet<MapIcon> onMap = [.. seen.Take(left + right)];
        foreach (var icon in icons.OrderBy(icon => icon.IsSeldomShown))
        {
            bool hasPlace = onMap.Contains(icon),
                toLeft = icon.PrefersLeft && left > 0 || right == 0;
            SceneObject parent =
                !hasPlace ? Overflow
                : toLeft ? Left
                : Right;
            parent.Add(icon);
            if (!hasPlace)
                continue;
            if (toLeft)
                left--;
            else
                right--;
        }
        more.MoveToFront();
    }
}
