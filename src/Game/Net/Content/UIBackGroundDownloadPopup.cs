using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Net.Content;

/// <summary>A train brings what is new at the fair, as far as it has come. The game goes on without the window.</summary>
public sealed class UIBackGroundDownloadPopup : UIPopupWindow
{
    readonly DownloadTrain train = new();
    readonly KitBar progressBar = new(PopupPanel.ContentWidth, BarColour.Gold) { Height = 78 };
    readonly Caption text = PopupPanel.Paragraph();
    readonly KitButton playButton, againButton;
    PopupPanel panel = null!;
    bool mustWait;

    public UIBackGroundDownloadPopup()
    {
        playButton = new(ButtonColour.Green, "DownloadPopup.PlayOn", 400) { WhenClicked = CloseWindow };
        againButton = new(ButtonColour.Orange, "LostConnectionPopup.TryAgain", 400) { WhenClicked = () => BackGroundBundlesLoader.Instance!.TryAgain() };
    }

    /// <param name="forceDownload">The game cannot go on without it, unless there is no way to get it.</param>
    public static void Open(bool forceDownload = false)
    {
        var window = UIMainController.Window<UIBackGroundDownloadPopup>();
        window.mustWait = forceDownload;
        window.OpenWindowInQueue();
    }

    public override void OpenWindow()
    {
        train.Leave();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        panel = new PopupPanel("DownloadPopup.Title") { Gap = 32, Children = [train, progressBar, text, new Row(32) { Children = [againButton, playButton] }] };
        Show(panel);
    }

    protected override void OnUpdate()
    {
        var loader = BackGroundBundlesLoader.Instance!;
        bool isDone = loader.State == BackGroundBundlesLoader.LoadingState.Done, isStuck = loader.State == BackGroundBundlesLoader.LoadingState.Failed;
        train.Progress = isDone ? 1 : loader.GetProgressValue();
        int size = loader.GetBundlesTotalSize();
        progressBar.Value = train.Way;
        progressBar.Words.Text = $"{UIAnimationAssistant.CountSize((int)(train.Way * size))} / {UIAnimationAssistant.CountSize(size)}";
        text.Key = isStuck ? "DownloadPopup.Stuck" : "DownloadPopup.Text";
        againButton.Active = isStuck;
        panel.CloseButton.Active = playButton.Active = isStuck || !mustWait;
        PreventWindowEscape(!playButton.Active);
        if (isDone && train.Way >= 1) CloseWindow();
    }
}
