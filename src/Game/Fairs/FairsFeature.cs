using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Fairs;

/// <summary>The fairs that the player may travel to, one after another.</summary>
public sealed class FairsFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<TravelData>("travelData")];

    public override WindowTemplate[] Windows =>
        [WindowTemplate.Of<UIFairsPopup>("FairsPopup"), WindowTemplate.Of<UIEpisodeUnlockPopup>("EpisodeUnlockPopup")];

    public override MapTab[] Tabs =>
    [
        new(BottomMenu.Map, "icons/map")
        {
            Window = () => UIGameWindow.Instance!, Again = () => UIMainController.Open<UIFairsPopup>(), Waits = () => AreaController.IsStarChestFull() ? 1 : 0,
        },
    ];

    public override GoalSign[] Signs => [new ButtonArea()];
}
