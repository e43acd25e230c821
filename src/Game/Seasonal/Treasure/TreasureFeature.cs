/*
 * Plugs the treasure hunt into the game by declaring its save part, window, art, controller, map
 * icon and tooltip.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>The treasure hunt: a mole digs for new treasures below the fair each week.</summary>
public sealed class TreasureFeature : Feature
{
    const string Icon = "HUD.Icon.Treasure";

    public override SavePart[] SaveParts => [SavePart.Of<EndlessTreasureData>("endlessTreasureData")];

    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIEndlessTreasurePopup>("EndlessTreasurePopup")];

    public override string[] PreloadedArtFolders => ["treasure"];

    /// <summary>
    /// The controller must exist even while the window is closed, because it marks purchases as
    /// taken and starts each new week.
    /// </summary>
    public override Action[] Managers => [EndlessTreasureController.EnsureCreated];

    /// <summary>
    /// Without steps, OpenWindow is null; this is decided when the property is read, while
    /// PresentCount asks the controller at each call.
    /// </summary>
    public override MapIcon[] Icons =>
        [
            new("icons/treasure-map", Icon)
            {
                PrefersLeft = true,
                Importance = Importance.High,
                OpensAbove = settings => settings.EndlessTreasureOpenMatchLevel,
                OpenWindow = EndlessTreasurePresetSettings.Current.steps.Count > 0 ? () => UIMainController.Open<UIEndlessTreasurePopup>() : null,
                PresentCount = () => EndlessTreasureController.Instance.IsFreeTreasureReady ? 1 : 0,
            },
        ];

    /// <summary>
    /// IsOpen is false without steps, so an empty hunt gets no tooltip.
    /// </summary>
    public override TooltipData[] Tooltips => [new BubbleTooltip("Tooltip.Treasure", Icon, _ => EndlessTreasureController.Instance.IsOpen)];
}
