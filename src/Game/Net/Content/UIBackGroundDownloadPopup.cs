using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Net.Content;

/// <summary>Shows the progress of a content download as a train that arrives at the fair. The download continues if the window is closed.</summary>
public sealed class UIBackGroundDownloadPopup : UIPopupWindow
{
    const float ButtonGap = 32,
        ButtonWidth = (PopupPanel.ContentWidth - ButtonGap) / 2;

    readonly GiftTrain train = new();
    readonly KitBar progressBar = new(PopupPanel.ContentWidth, BarColour.Gold) { Height = 78 };
    readonly Caption text = PopupPanel.Paragraph();
    readonly KitButton playButton,
        againButton;
    PopupPanel panel = null!;
    bool mustWait;

    public UIBackGroundDownloadPopup()
    {
        playButton = new(ButtonColour.Green, "DownloadPopup.PlayOn", ButtonWidth) { WhenClicked = CloseWindow };
        againButton = new(ButtonColour.Orange, "LostConnectionPopup.TryAgain", ButtonWidth) { WhenClicked = () => BackGroundBundlesLoader.Instance.TryAgain() };
    }

    /// <param name="forceDownload">
    /// True if the player needs the content but has not asked for it. They can then close the window only after the download has finished or failed.
    /// </param>
    public static void Open(bool forceDownload = false)
    {
        var window = UIMainController.Window<UIBackGroundDownloadPopup>();
        window.mustWait = forceDownload;
        if (forceDownload)
            window.OpenWindowInQueue();
        else
            window.OpenWindow();
    }

    public override void OpenWindow()
    {
        train.ReturnToStart();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        panel = new PopupPanel("DownloadPopup.Title")
        {
            Gap = 32,
            Children = [train, progressBar, text, new Row(ButtonGap) { Children = [againButton, playButton] }],
        };
        Show(panel);
    }

    protected override void OnUpdate()
    {
        var loader = BackGroundBundlesLoader.Instance;
        bool isDone = loader.State == BackGroundBundlesLoader.LoadingState.Done,
            isStuck = loader.State == BackGroundBundlesLoader.LoadingState.Failed;
        train.Progress = isDone ? 1 : loader.GetProgressValue();
        int size = loader.GetBundlesTotalSize();
        progressBar.Value = train.ShownProgress;
        progressBar.Words.Text = $"{train.ShownProgress:0%}" + (size == 0 ? "" : $"   {Bytes((int)(train.ShownProgress * size))} / {Bytes(size)}");
        againButton.Active = isStuck;
        mustWait &= !isStuck;
        text.Key =
            isStuck ? "DownloadPopup.Stuck"
            : mustWait ? "DownloadPopup.Wait"
            : "DownloadPopup.Text";
        panel.CloseButton.Active = playButton.Active = !mustWait;
        PreventWindowEscape(mustWait);
        if (!isDone || train.ShownProgress < 1 || !IsWindowCompletelyOpen())
            return;
        train.Whistle();
        CloseWindow();
    }

    // Formats a size as usual in the current language, such as "1.50 M" in English and "1,50 M" in German.
    static string Bytes(long size)
    {
        string[] units = ["Byte", "K", "M", "G"];
        if (size < 1024)
            return $"{size} {units[0]}";
        decimal count = size;
        int unit = 0;
        for (; count >= 1024 && unit < units.Length - 1; unit++)
            count /= 1024;
        count = Math.Round(count, 2);
        return Language.Get("DownloadPopup.Size", (int)count, $"{count % 1 * 100:00}", units[unit]);
    }
}
