namespace Hopreel.Game.Social.Sharing;

/// <summary>A photograph that players can share: a row of content/settings/SharingSettings.json.</summary>
public sealed class SharingItem
{
    /// <summary>Key of the text on the photograph.</summary>
    public string title = "";

    /// <summary>Key of the text that is copied to the clipboard.</summary>
    public string text = "";

    /// <summary>The pictures in the photograph, in the same form as in MapLayers.json. Their positions are relative to the photograph's middle.</summary>
    public List<PlacedPicture> scene = [];

    public static SharingItem Of(SysShareType type) =>
        ResourceManager.GetNewestSettings<Dictionary<SysShareType, SharingItem>>("SharingSettings").GetValueOrDefault(type) ?? new();
}
