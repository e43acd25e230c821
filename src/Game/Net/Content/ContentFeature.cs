namespace Hopreel.Game.Net.Content;

/// <summary>Downloads content that is newer than the build: art, texts, sounds and settings.</summary>
public sealed class ContentFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIBackGroundDownloadPopup>("BackGroundDownloadPopup")];

    public override Action[] Managers => [BackGroundBundlesLoader.EnsureCreated];

    /// <summary>
    /// Loads the bundles of earlier runs first, because the first frame uses their art, and other features read their settings as soon as they start.
    /// </summary>
    public override void Register() => AssetBundlesLoader.Instance.LoadDownloaded();
}
