namespace Hopreel.Game.Developer;

/// <summary>
/// What those who make and test the game have besides: a panel that tells how it runs, one that changes what the player has, and
/// the log in a file. None of it opens in a released game. Its words are English only.
/// </summary>
public sealed class DeveloperFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<TestPopup>("TestPopup")];

    /// <summary>Opens the tools for this run, as the general settings can for every run.</summary>
    public static void Allow()
    {
        var settings = ResourceManager.GetGeneralSettings();
        settings._enableGodFinger = settings._debugMode = true;
    }

    internal static KitSmallButton Button(string word, Action clicked, float width)
    {
        var button = new KitSmallButton(ButtonColour.Blue, "", width) { Name = word, WhenClicked = clicked };
        button.Word.Text = word;
        return button;
    }

    public override void Register()
    {
        if (ResourceManager.GetGeneralSettings().IsReleased) return;
        LogFile.Wake();
        DebugPanel.Wake();
    }
}
