namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// The icons down both sides of the map. Places are few, so that the fair stays in sight: the most important icons get them,
/// and the others wait behind "more". Of those that are still shut only the next to open is seen.
/// </summary>
public sealed class MapIcons : Component
{
    /// <summary>On each side.</summary>
    const int Places = 4;

    const float Gap = 44;

    readonly List<MapIcon> icons;
    readonly int passingFrom;
    readonly MapIcon more;
    int placed;

    public MapIcons(IEnumerable<MapIcon> icons)
    {
        this.icons = [.. icons];
        passingFrom = this.icons.Count;
        more = Left.Add(new MapIcon("icons/more", "HUD.Icon.More")
        {
            Opens = () => UIMainController.Open<UIMoreWindow>(), Waits = () => WaitingBehind.Presents, Holds = () => WaitingBehind.Others,
        });
    }

    public Column Left { get; } = new(Gap) { Name = "Icons" };

    public Column Right { get; } = new(Gap) { Name = "Icons" };

    /// <summary>Holds those without a place, until the window behind "more" shows them. That window has room for its ribbon, however few they are.</summary>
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

    /// <summary>For what comes and goes, such as a sale. It leaves when it is destroyed.</summary>
    public void Show(MapIcon icon)
    {
        icons.Insert(passingFrom, icon);
        Place();
    }

    /// <summary>Where somebody finds an icon: for one without a place that is "more".</summary>
    public SceneObject PlaceOf(SceneObject icon) => icon is { Active: true } && icon.Parent == Behind ? more : icon;

    protected override void OnCreate() => Place();

    protected override void OnUpdate()
    {
        if (placed != Found()) Place();
    }

    // Tells whether any came, went or opened.
    int Found()
    {
        var found = new HashCode();
        foreach (var icon in icons) found.Add(icon.IsDestroyed ? 3 : !icon.When() ? 0 : icon.Door.IsOpen ? 2 : 1);
        return found.ToHashCode();
    }

    void Place()
    {
        icons.RemoveAll(icon => icon.IsDestroyed);
        placed = Found();
        var next = icons.Where(icon => icon.When() && icon.Opens != null && !icon.Door.IsOpen).MinBy(icon => icon.Door.Level);
        foreach (var icon in icons) icon.Active = icon == next || icon.When() && icon.Door.IsOpen;

        // However important it will be, what is still shut takes nobody's place.
        MapIcon[] seen = [.. icons.Where(icon => icon.Active).OrderByDescending(icon => icon == next ? Importance.Usual : icon.Importance)];
        more.Active = seen.Length > 2 * Places;
        var (left, right) = (more.Active ? Places - 1 : Places, Places);
        HashSet<MapIcon> lucky = [.. seen.Take(left + right)];
        foreach (var icon in icons.OrderBy(icon => icon.IsRare))
        {
            bool isLucky = lucky.Contains(icon), toLeft = icon.OnLeft && left > 0 || right == 0;
            (!isLucky ? (SceneObject)Behind : toLeft ? Left : Right).Add(icon);
            if (!isLucky) continue;
            if (toLeft) left--;
            else right--;
        }
        more.MoveToFront();
    }
}
