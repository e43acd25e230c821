namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>Shown in place of missing content. It says that the game is waiting for the content, or why there is none.</summary>
public sealed class ContentCover : Column
{
    readonly UIWaitIcon lamps = new() { Scale = 1.4f };
    readonly KitIcon picture = new("icons/info", 150);
    readonly Caption words = new("", Styles.Body) { Width = 600, Wrap = true };
    readonly KitSmallButton again = new(ButtonColour.Orange, "LostConnectionPopup.TryAgain", 320);
    Action? tryAgain;

    public ContentCover()
        : base(gap: 30)
    {
        Children = [lamps, picture, words, again];
        again.Clicked += () =>
        {
            var ask = tryAgain;
            ShowWaiting();
            ask?.Invoke();
        };
        ShowWaiting();
    }

    public void ShowWaiting() => Show(waits: true);

    /// <summary>Says that there is nothing to show, for example because a list is empty. This is not an error.</summary>
    public void ShowMessage(string textKey, string icon) => Show(waits: false, textKey, icon);

    /// <summary>Says that no answer came, and offers a button to try again. After a tap on the button, shows that the game is waiting.</summary>
    public void ShowNoConnection(Action tryAgain) => Show(waits: false, "LostConnectionPopup.CheckConnection", "icons/connection-lost", tryAgain);

    void Show(bool waits, string textKey = "", string icon = "icons/info", Action? tryAgain = null)
    {
        Active = true;
        lamps.Active = waits;
        picture.Active = words.Active = !waits;
        (picture.Picture, words.Key) = (App.Art.Get(icon), textKey);
        again.Active = tryAgain != null;
        this.tryAgain = tryAgain;
    }
}
