namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// The icons down both sides of the map. There are only a few places, so that the fair stays visible: the most important icons get them, and the
/// others are in the window behind the icon "more". Of the icons that are still locked, only the next one to open is shown.
/// </summary>
public sealed class MapIcons : Component
{
    /// <summary>Places on each side.</summary>
    const int Places = 4;

    const float Gap = 44;

    readonly List<MapIcon> icons;
    readonly int firstTemporary;
    readonly MapIcon more;
    int placedState;

    public MapIcons(IEnumerable<MapIcon> icons)
    {
        this.icons = [.. icons];
        firstTemporary = this.icons.Count;
        more = Left.Add(new MapIcon("icons/more", "HUD.Icon.More")
        {
            Opens = () => UIMainController.Open<UIMoreWindow>(), Waits = () => WaitingBehind.Presents, Holds = () => WaitingBehind.Others,
        });
    }

    public Column Left { get; } = new(Gap) { Name = "Icons" };

    public Column Right { get; } = new(Gap) { Name = "Icons" };

    /// <summary>
    /// Holds the icons without a place on the map. The window behind "more" shows them. The minimum width leaves room for that window's title,
    /// however few icons there are.
    /// </summary>
    public Grid Behind { get; } = new(columns: 3) { Cell = new(240, 214), Active = false, Components = [new LayoutElement { MinWidth = PopupPanel.ContentWidth }] };

    public IEnumerable<Door> Doors => icons.Select(icon => icon.Door);

    (int Presents, int Others) WaitingBehind
    {
        get
        {
            var (presents, others) = (0, 0);
            foreach (var icon in icons)
            {
                if (!icon.Active || icon.Parent != Behind) continue;
                var waiting = icon.Door.Waiting;
                (presents, others) = (presents + waiting.Presents, others + waiting.Others);
            }
            return (presents, others);
        }
    }

    /// <summary>Adds a temporary icon, such as that of a sale. To remove it, destroy it.</summary>
    public void Show(MapIcon icon)
    {
        icons.Insert(firstTemporary, icon);
        Place();
    }

    /// <summary>Returns the object to point at for an icon: the icon itself or, if it has no place on the map, "more".</summary>
    public SceneObject PlaceOf(SceneObject icon) => icon is { Active: true } && icon.Parent == Behind ? more : icon;

    protected override void OnCreate() => Place();

    protected override void OnUpdate()
    {
        if (placedState != StateHash()) Place();
    }

    // A hash of the state of all icons. It changes when one appears, disappears or opens.
    int StateHash()
    {
        var found = new HashCode();
        foreach (var icon in icons) found.Add(icon.IsDestroyed ? 3 : !icon.When() ? 0 : icon.Door.IsOpen ? 2 : 1);
        return found.ToHashCode();
    }

    void Place()
    {
        icons.RemoveAll(icon => icon.IsDestroyed);
        placedState = StateHash();
        var next = icons.Where(icon => icon.When() && icon.Opens != null && !icon.Door.IsOpen).MinBy(icon => icon.Door.Level);
        foreach (var icon in icons) icon.Active = icon == next || icon.When() && icon.Door.IsOpen;

        // Before it opens, an icon counts as usual, however important it will be. So it takes no place from an important one that is open.
        MapIcon[] seen = [.. icons.Where(icon => icon.Active).OrderByDescending(icon => icon == next ? Importance.Usual : icon.Importance)];
        more.Active = seen.Length > 2 * Places;
        var (left, right) = (more.Active ? Places - 1 : Places, Places);
        HashSet<MapIcon> onMap = [.. seen.Take(left + right)];
        foreach (var icon in icons.OrderBy(icon => icon.IsRare))
        {
            bool hasPlace = onMap.Contains(icon), toLeft = icon.OnLeft && left > 0 || right == 0;
            (!hasPlace ? (SceneObject)Behind : toLeft ? Left : Right).Add(icon);
            if (!hasPlace) continue;
            if (toLeft) left--;
            else right--;
        }
        more.MoveToFront();
    }
}
