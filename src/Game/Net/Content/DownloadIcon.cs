using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Net.Content;

/// <summary>An icon on the map that shows the progress of a content download.</summary>
sealed class DownloadIcon : MapIcon
{
    public DownloadIcon()
        : base("icons/download", "") => OpenWindow = () => UIBackGroundDownloadPopup.Open();

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var loader = BackGroundBundlesLoader.Instance;
        Tag.Words.Text = $"{loader.GetProgressValue():0%}";
        if (loader.State != BackGroundBundlesLoader.LoadingState.Loading)
            Destroy();
    }
}
