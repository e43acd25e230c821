namespace Hopreel.Game.Net.Content;

/// <summary>Art, texts, sounds and settings that come after the build.</summary>
public sealed class ContentFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIBackGroundDownloadPopup>("BackGroundDownloadPopup")];

    public override Action[] Managers => [BackGroundBundlesLoader.Wake];

    /// <summary>The first picture wears what came in earlier runs, and other features look at their settings as soon as they wake.</summary>
    public override void Register() => AssetBundlesLoader.Instance.LoadKept();
}
