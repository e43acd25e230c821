using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common;

/// <summary>
/// Everything that the features add to the map, and the reminders that call the player back to it. Set once when the game starts. Each enumeration of
/// a property creates new objects.
/// </summary>
public sealed record MapParts
{
    static readonly PerRun<MapParts> all = new(() => new());

    public static MapParts All
    {
        get => all.Value;
        set => all.Value = value;
    }

    public static MapParts Of(IEnumerable<Feature> features) => new()
    {
        Icons = features.SelectMany(feature => feature.Icons), Tabs = features.SelectMany(feature => feature.Tabs), Signs = features.SelectMany(feature => feature.Signs),
        Notices = features.SelectMany(feature => feature.Notices), AtBooth = features.SelectMany(feature => feature.AtBooth),
        InFront = features.SelectMany(feature => feature.InFront), InSettings = features.SelectMany(feature => feature.InSettings),
        Tooltips = features.SelectMany(feature => feature.Tooltips), Greetings = features.Select(feature => (Action)feature.Greet),
        Reminders = features.SelectMany(feature => feature.Reminders),
    };

    public IEnumerable<MapIcon> Icons { get; init; } = [];

    public IEnumerable<MapTab> Tabs { get; init; } = [];

    public IEnumerable<GoalSign> Signs { get; init; } = [];

    public IEnumerable<Notice> Notices { get; init; } = [];

    public IEnumerable<SceneObject> AtBooth { get; init; } = [];

    public IEnumerable<SceneObject> InFront { get; init; } = [];

    public IEnumerable<SceneObject> InSettings { get; init; } = [];

    public IEnumerable<TooltipData> Tooltips { get; init; } = [];

    /// <summary>Called when the player arrives on the map: <see cref="Feature.Greet"/> of each feature.</summary>
    public IEnumerable<Action> Greetings { get; init; } = [];

    public IEnumerable<LocalNotification> Reminders { get; init; } = [];
}
