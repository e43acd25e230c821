namespace Hopreel.Game.Social.Sharing;

/// <summary>A row of content/settings/SharingSettings.json.</summary>
public sealed class SharingItem
{
    /// <summary>The key of what stands on the photograph.</summary>
    public string title = "";

    /// <summary>The key of the words for the clipboard.</summary>
    public string text = "";

    /// <summary>What the photograph shows, as in MapLayers.json, from its middle.</summary>
    public List<PlacedPicture> scene = [];

    public static SharingItem Of(SysShareType type) =>
        ResourceManager.GetSettings<Dictionary<SysShareType, SharingItem>>("SharingSettings").GetValueOrDefault(type) ?? new();
}
