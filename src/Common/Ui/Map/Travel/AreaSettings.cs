namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>The fairs that one can travel to, by the keys of their names: content/settings/AreaSettings.json. That of a bundle brings more of them.</summary>
public sealed class AreaSettings : Dictionary<string, AreaData>
{
    AreaData[]? road;

    public static AreaSettings Current => ResourceManager.GetNewestSettings<AreaSettings>();

    /// <summary>In the order in which they open. There is always one.</summary>
    public AreaData[] Road => road ??= Count == 0 ? [new()] : [.. this.Select(Named).OrderBy(area => area.starNeeded)];

    static AreaData Named(KeyValuePair<string, AreaData> area)
    {
        area.Value.Name = area.Key;
        return area.Value;
    }
}
