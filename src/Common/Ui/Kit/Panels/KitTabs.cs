namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>
/// Flags side by side on the upper edge of a panel, for its frame. Each may have a page, which shows while it is on: the pages stand among
/// what is in the panel.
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
        if (page == null) return tab;
        Pages.Add(page).Active = false;
        tab.Changed += isOn => page.Active = isOn;
        return tab;
    }
}
