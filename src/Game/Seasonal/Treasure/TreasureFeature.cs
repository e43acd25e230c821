using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>The treasure hunt: a mole digs for new treasures below the fair each week.</summary>
public sealed class TreasureFeature : Feature
{
    const string Icon = "HUD.Icon.Treasure";

    public override SavePart[] Save => [SavePart.Of<EndlessTreasureData>("endlessTreasureData")];

    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIEndlessTreasurePopup>("EndlessTreasurePopup")];

    public override string[] Pictures => ["treasure"];

    public override Action[] Managers => [EndlessTreasureController.Wake];

    public override MapIcon[] Icons =>
    [
        new("icons/treasure-map", Icon)
        {
            OnLeft = true, Importance = Importance.High, OpensAbove = settings => settings.EndlessTreasureOpenMatchLevel,
            Opens = () => UIMainController.Open<UIEndlessTreasurePopup>(),
            Waits = () => EndlessTreasureController.Instance!.Waits ? 1 : 0,
        },
    ];

    public override TooltipData[] Tooltips => [new BubbleTooltip("Tooltip.Treasure", Icon, _ => EndlessTreasureController.Instance!.IsOpen)];
}
