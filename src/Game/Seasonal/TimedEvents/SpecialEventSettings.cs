namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>The special events that there are: content/settings/SpecialEventSettings.json. Newer content may bring more, from the next start on.</summary>
public sealed class SpecialEventSettings
{
    static readonly PerRun<SpecialEventSettings> current = new(() =>
    {
        // Gifts that were reached in one may wait, whatever comes behind it.
        var newer = AssetBundlesLoader.Instance.GetAllSettings<SpecialEventSettings>(nameof(SpecialEventSettings)).SelectMany(static settings => settings.items);
        return new() { items = [.. newer.Concat(ResourceManager.GetSettings<SpecialEventSettings>().items).DistinctBy(static item => item.id)] };
    });

    public List<SpecialEventItem> items = [];

    public static SpecialEventSettings Current => current.Value;
}
