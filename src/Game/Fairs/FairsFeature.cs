using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Fairs;

/// <summary>The fairs (the game's maps). The player opens them one after another with stars, and can travel between them.</summary>
public sealed class FairsFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIFairsPopup>("FairsPopup"), WindowTemplate.Of<UIEpisodeUnlockPopup>("EpisodeUnlockPopup")];

    public override GoalSign[] Signs => [new ButtonArea()];

    public override void Register() =>
        UIGameWindow.MapTabContent.Supply((static () => AreaController.IsStarChestFull() ? 1 : 0, static () => UIMainController.Open<UIFairsPopup>()));
}
