namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>All special events: content/settings/SpecialEventSettings.json. Content bundles can add or replace events, from the next start on.</summary>
public sealed class SpecialEventSettings
{
    static readonly PerRun<SpecialEventSettings> current = new(() =>
    {
        // Adds the events of all bundles instead of using only the newest list, because the player may still have gifts to take in an older event.
        var bundles = AssetBundlesLoader.Instance.GetAllSettings<SpecialEventSettings>(nameof(SpecialEventSettings));
        var all = bundles.Append(ResourceManager.GetSettings<SpecialEventSettings>()).SelectMany(static settings => settings.items);
        return new() { items = [.. all.DistinctBy(static item => item.id)] };
    });

    public List<SpecialEventItem> items = [];

    public static SpecialEventSettings Current => current.Value;
}
