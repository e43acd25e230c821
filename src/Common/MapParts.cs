using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common;

/// <summary>What the features bring to the map, and what calls the player back there. It is handed over at the start, and made anew whenever it is asked for.</summary>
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

    /// <summary>What opens by itself when the player comes.</summary>
    public IEnumerable<Action> Greetings { get; init; } = [];

    public IEnumerable<LocalNotification> Reminders { get; init; } = [];
}
