namespace Hopreel.Game.Guests;

/// <summary>Who lives at which fair, by the keys of the fairs' names: content/settings/NPCPresetSettings.json. That of a bundle brings more guests.</summary>
public sealed class NPCPresetSettings : Dictionary<string, NPCConfigure>
{
    public static NPCPresetSettings Current => ResourceManager.GetNewestSettings<NPCPresetSettings>();
}
