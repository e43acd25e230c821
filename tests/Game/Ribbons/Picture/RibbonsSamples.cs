using Hopreel.Common.Core.Save;
using Hopreel.Common.Ui.Windows;

namespace Hopreel.Picture;

sealed class RibbonsSamples : Samples
{
    protected override Dictionary<string, Action<UIBaseWindow>> Openings => new() { ["AchievementPopup"] = _ => StorageController.Progress.Spin = 100 };
}
