namespace Hopreel.Game.Guests;

/// <summary>
/// The guest of each fair, by the text key of the fair's name. Read from content/settings/NPCPresetSettings.json; content bundles may add more.
/// </summary>
public sealed class NPCPresetSettings : Dictionary<string, NPCConfigure>
{
    public static NPCPresetSettings Current => ResourceManager.GetNewestSettings<NPCPresetSettings>();
}
