/*
 * Gives the picture samples an opening for MissingForNDaysPopup, which writes 5 return days to the
 * save before the window opens.
 */
using Hopreel.Common.Core.Save;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game.Daily.Bonus;

namespace Hopreel.Picture;

sealed class DailySamples : Samples
{
    protected override Dictionary<string, Action<UIBaseWindow>> Openings =>
        new()
        {
            ["MissingForNDaysPopup"] = window =>
            {
                StorageController.Part<DailyBonusData>().returnDays = 5;
                window.OpenWindow();
            },
        };
}
