namespace Hopreel.Game.Ui.Map;

/// <summary>What hangs on the board on the path: the features' notices, which take turns.</summary>
sealed class NoticeBoard : SceneObject
{
    public const float PageWidth = 336, PageHeight = 118;

    const float EachStays = 6, PagesY = 4, DotsY = -74;

    public NoticeBoard()
    {
        var pages = new PagedView
        {
            Width = PageWidth, Height = PageHeight, Y = PagesY, TurnsEvery = EachStays,
            Children = [.. MapParts.All.Notices],
        };
        Add(pages, new KitDots(pages) { Y = DotsY });
    }
}
