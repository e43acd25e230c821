namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>
/// The tabs of a panel, side by side. Add them to the panel's <see cref="PopupPanel.Frame"/>. A tab may have a page, which is visible while the tab
/// is selected. Add the <see cref="Pages"/> to the panel itself.
/// </summary>
public sealed class KitTabs : Row
{
    const float Rise = 40;

    readonly ToggleGroup group = new();
    readonly float tabWidth;

    public KitTabs(float tabWidth, float pageHeight = 0)
    {
        this.tabWidth = tabWidth;
        (Anchor, Y) = (Anchor.Top, Rise);
        Pages = new("Pages") { Width = PopupPanel.ContentWidth, Height = pageHeight };
    }

    public SceneObject Pages { get; }

    public KitTab Add(string textKey, SceneObject? page = null)
    {
        var tab = Add(new KitTab(textKey, group, tabWidth));
        if (page == null)
            return tab;
        Pages.Add(page).Active = false;
        tab.Changed += isOn => page.Active = isOn;
        return tab;
    }
}
