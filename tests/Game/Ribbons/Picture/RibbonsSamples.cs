/*
 * Brings up the achievement popup for a picture: 100 spins earn an achievement, and at the slot
 * machine the popup need not wait for hints.
 */
using Hopreel.Common.Core.Save;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Windows;

namespace Hopreel.Picture;

sealed class RibbonsSamples : Samples
{
    protected override Dictionary<string, Action<UIBaseWindow>> Openings =>
        new()
        {
            ["AchievementPopup"] = _ =>
            {
                StorageController.Progress.Spin = 100;
                // On the map, it would wait for the hints.
                UIGameWindow.Instance!.OnSlotMachineButtonClick();
            },
        };
}
