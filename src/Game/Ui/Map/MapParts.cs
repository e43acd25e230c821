using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Ui.Map;

/// <summary>What the features bring to the map, handed over at the start. Each map has them made anew.</summary>
public sealed record MapParts(
    IEnumerable<MapIcon> Icons, IEnumerable<MapTab> Tabs, IEnumerable<SceneObject> Signs, IEnumerable<SceneObject> Notices, IEnumerable<TooltipData> Tooltips)
{
    static readonly PerRun<MapParts> all = new(() => new([], [], [], [], []));

    public static MapParts All
    {
        get => all.Value;
        set => all.Value = value;
    }
}
