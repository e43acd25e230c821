namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>Says which page of a view shows.</summary>
public sealed class KitDots(PagedView view) : PageDots(view, "kit/dot-on", "kit/dot-off");
