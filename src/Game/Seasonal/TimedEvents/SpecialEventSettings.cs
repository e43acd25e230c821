namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>The special events that there are: content/settings/SpecialEventSettings.json. Newer content may bring others, from the next start on.</summary>
public sealed class SpecialEventSettings
{
    static readonly PerRun<SpecialEventSettings> current = new(
        () => AssetBundlesLoader.Instance.GetSettingsAsset<SpecialEventSettings>(nameof(SpecialEventSettings)) ?? new());

    public List<SpecialEventItem> items = [];

    public static SpecialEventSettings Current => current.Value;
}
