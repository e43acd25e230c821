/*
 * Shows the notices as pages that turn by themselves, with each notice's icon in a separate holder
 * above them. Every update looks up the notice of the current page. The icons are swapped only
 * when that notice differs from the one in shown.
 */
namespace Hopreel.Common.Ui.Map.Notices;

/// <summary>The content of the notice board on the map: the features' notices, in turn.</summary>
sealed class NoticeBoard : SceneObject
{
    public const float PageWidth = 356,
        PageHeight = 164;

    const float SecondsPerPage = 6,
        PagesY = -20,
        DotsY = -117,
        IconY = 123;

    readonly Notice[] notices = [.. MapParts.All.Notices];
    readonly PagedView pages;
    readonly SceneObject medal = new() { Y = IconY };
    Notice? shown;

    public NoticeBoard()
    {
        pages = new()
        {
            Width = PageWidth,
            Height = PageHeight,
            Y = PagesY,
            AutoTurnSeconds = SecondsPerPage,
            Children = [.. notices],
        };
        Add(pages, new KitDots(pages) { Y = DotsY }, medal);
        foreach (var notice in notices)
            medal.Add(notice.Icon).Active = false;
    }

    Notice? CurrentNotice
    {
        get
        {
            // Counts only active notices: if the second of three is inactive, page 1 is the third,
            // because the inactive one does not lower the counter.
            int before = pages.Page;
            foreach (var notice in notices)
                if (notice.Active && before-- == 0)
                    return notice;
            return null;
        }
    }

    protected override void OnUpdate()
    {
        // With no active notice, the last icon stays.
        if (CurrentNotice is not { } next || next == shown)
            return;
        if (shown != null)
            shown.Icon.Active = false;
        shown = next;
        shown.Icon.Active = true;
        medal.ScaleFrom(.4f, .35f).Ease(Ease.OutBack);
    }
}
