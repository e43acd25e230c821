namespace Hopreel.Game.Developer;

/// <summary>
/// Tools for developers and testers: a debug panel, a window that changes what the player has, and a log file. A released game has only the log file. Their
/// texts are in English only.
/// </summary>
public sealed class DeveloperFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<TestPopup>("TestPopup")];

    internal static KitSmallButton Button(string word, Action clicked, float width)
    {
        var button = new KitSmallButton(ButtonColour.Blue, "", width) { Name = word, WhenClicked = clicked };
        button.Word.Text = word;
        return button;
    }

    public override void Register()
    {
        LogFile.Start();
        if (ResourceManager.GetGeneralSettings().IsReleased)
            return;
        DebugPanel.EnsureCreated();
        UISettingsWindow.CreateToolsButton.Supply(static () =>
            new KitSmallButton(ButtonColour.Grey, "", 300)
            {
                Name = "Test",
                WhenClicked = static () => UIMainController.Open<TestPopup>(),
                Children = [new KitIcon("icons/settings", 68) { Y = 9 }],
            }
        );
    }
}
