using Hopreel.Game.Net;

namespace Hopreel.Game.Startup;

/// <summary>
/// Tells newcomers how the fair came to the meadow, in two pages of pictures. A tap shows the whole page, the next tap turns it. Players who have played
/// on another computer can sign the guest book (the game's own accounts) here. The window closes when their save has arrived.
/// </summary>
public sealed partial class UIFirstLoadWindow : UIBaseWindow
{
    const float periodTimePerScene = .45f,
        SecondsToRead = 1.5f;

    int page;

    protected internal override bool IsCover => true;

    bool IsPageComplete => pages[page].Children.All(picture => picture.Active);

    public override void OpenWindow()
    {
        base.OpenWindow();
        ShowPage(0);
    }

    protected override void OnUpdate() => guestBook.Active = GameServer.SignedInUser == null;

    void OnClickNextButton()
    {
        if (!IsPageComplete)
        {
            StopRoutines();
            foreach (var picture in pages[page].Children.Cast<StoryPicture>().Where(picture => !picture.Active))
                picture.Appear(periodTimePerScene);
        }
        else if (page + 1 < pages.Length)
            ShowPage(page + 1);
        else
            CloseWindow();
    }

    void ShowPage(int number)
    {
        page = number;
        for (int i = 0; i < pages.Length; i++)
            pages[i].Active = i == page;
        foreach (var picture in pages[page].Children)
            picture.Active = false;
        nextButton.Word.Key = page + 1 < pages.Length ? "Story.Next" : "Story.End";
        Run(ShowPictures());
    }

    IEnumerator<Wait> ShowPictures()
    {
        foreach (var picture in pages[page].Children.Cast<StoryPicture>())
        {
            picture.Appear(periodTimePerScene);
            yield return Wait.Seconds(SecondsToRead);
        }
    }
}
