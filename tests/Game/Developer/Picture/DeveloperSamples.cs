/*
 * Supplies the picture sample of the test popup, which first enables the developer tools in the
 * general settings and then opens the window.
 */
using Hopreel.Common.Core.Content;
using Hopreel.Common.Ui.Windows;

namespace Hopreel.Picture;

sealed class DeveloperSamples : Samples
{
    protected override Dictionary<string, Action<UIBaseWindow>> Openings =>
        new()
        {
            ["TestPopup"] = window =>
            {
                ResourceManager.GetGeneralSettings().EnableDeveloperTools();
                window.OpenWindow();
            },
        };
}
