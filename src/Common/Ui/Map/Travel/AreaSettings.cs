namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>
/// The fairs, which are the game's maps, from content/settings/AreaSettings.json. The key of a fair is also the key of its name in the language file. A
/// content bundle can add more fairs.
/// </summary>
public sealed class AreaSettings : Dictionary<string, AreaData>
{
    AreaData[]? fairs;

    public static AreaSettings Current => ResourceManager.GetNewestSettings<AreaSettings>();

    /// <summary>The fairs in the order in which they open. There is always at least one.</summary>
    public AreaData[] Fairs => fairs ??= Count == 0 ? [new()] : [.. this.Select(Named).OrderBy(area => area.starNeeded)];

    static AreaData Named(KeyValuePair<string, AreaData> area)
    {
        area.Value.Name = area.Key;
        return area.Value;
    }
}
