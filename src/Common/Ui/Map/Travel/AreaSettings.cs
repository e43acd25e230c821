namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>The fairs, by the keys of their names: content/settings/AreaSettings.json. A content bundle can add more.</summary>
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
