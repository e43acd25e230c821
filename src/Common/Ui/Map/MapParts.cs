using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Map;

/// <summary>What the features bring to the map, handed over at the start. Each map has them made anew.</summary>
public sealed record MapParts
{
    static readonly PerRun<MapParts> all = new(() => new());

    public static MapParts All
    {
        get => all.Value;
        set => all.Value = value;
    }

    public IEnumerable<MapIcon> Icons { get; init; } = [];

    public IEnumerable<MapTab> Tabs { get; init; } = [];

    public IEnumerable<GoalSign> Signs { get; init; } = [];

    public IEnumerable<Notice> Notices { get; init; } = [];

    public IEnumerable<SceneObject> AtBooth { get; init; } = [];

    public IEnumerable<SceneObject> InFront { get; init; } = [];

    public IEnumerable<TooltipData> Tooltips { get; init; } = [];

    /// <summary>What opens by itself when the player comes.</summary>
    public IEnumerable<Action> Greetings { get; init; } = [];
}
