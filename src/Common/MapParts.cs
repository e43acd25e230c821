using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common;

/// <summary>
/// What the features add to the map and to the settings window, and the notifications that invite the player to come back. <see cref="All"/> is set once
/// when the game starts. Each enumeration of a property creates new objects.
/// </summary>
public sealed record MapParts
{
    static readonly PerRun<MapParts> all = new(() => new());

    public static MapParts All
    {
        get => all.Value;
        set => all.Value = value;
    }

    public static MapParts Of(IEnumerable<Feature> features) =>
        new()
        {
            Icons = features.SelectMany(feature => feature.Icons),
            Tabs = features.SelectMany(feature => feature.Tabs),
            Signs = features.SelectMany(feature => feature.Signs),
            Notices = features.SelectMany(feature => feature.Notices),
            BoothObjects = features.SelectMany(feature => feature.BoothObjects),
            ForegroundObjects = features.SelectMany(feature => feature.ForegroundObjects),
            SettingsObjects = features.SelectMany(feature => feature.SettingsObjects),
            Tooltips = features.SelectMany(feature => feature.Tooltips),
            Announcements = features.Select(feature => (Action)feature.QueueAnnouncements),
            Reminders = features.SelectMany(feature => feature.Reminders),
        };

    public IEnumerable<MapIcon> Icons { get; init; } = [];

    public IEnumerable<MapTab> Tabs { get; init; } = [];

    public IEnumerable<GoalSign> Signs { get; init; } = [];

    public IEnumerable<Notice> Notices { get; init; } = [];

    public IEnumerable<SceneObject> BoothObjects { get; init; } = [];

    public IEnumerable<SceneObject> ForegroundObjects { get; init; } = [];

    public IEnumerable<SceneObject> SettingsObjects { get; init; } = [];

    public IEnumerable<TooltipData> Tooltips { get; init; } = [];

    /// <summary>The <see cref="Feature.QueueAnnouncements"/> methods of all features. Called after all <see cref="Feature.OnMapEntered"/> methods.</summary>
    public IEnumerable<Action> Announcements { get; init; } = [];

    public IEnumerable<LocalNotification> Reminders { get; init; } = [];
}
