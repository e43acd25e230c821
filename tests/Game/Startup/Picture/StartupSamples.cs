/*
 * Supplies the opening of the loading screen for sample pictures, keyed by the window's name: it
 * shows the scene and sets a nick before the play button appears.
 */
using Hopreel.Common.Core.State;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game.Startup;

namespace Hopreel.Picture;

sealed class StartupSamples : Samples
{
    protected override Dictionary<string, Action<UIBaseWindow>> Openings =>
        new()
        {
            ["SceneLoadingScreen"] = window =>
            {
                window.OpenWindow();
                var loading = (UISceneLoadingScreen)window;
                loading.ShowScene();
                GameController.Instance.SetUserInput(GameController.UserInputNick, "Zoë");
                loading.ShowPlayButton();
            },
        };
}
