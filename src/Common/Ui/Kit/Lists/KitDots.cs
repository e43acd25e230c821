namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>Dots that show which page of a view is open.</summary>
public sealed class KitDots(PagedView view) : PageDots(view, "kit/dot-on", "kit/dot-off");
