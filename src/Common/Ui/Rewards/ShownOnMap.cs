using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Rewards;

/// <summary>Hides its object while a window is in front of the map, such as the slot machine.</summary>
sealed class ShownOnMap : Component
{
    protected override void OnUpdate() => Object.Opacity = UIGameWindow.IsMapVisible ? 1 : 0;
}
