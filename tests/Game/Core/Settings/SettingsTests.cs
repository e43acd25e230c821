using Hopreel.Game.Core.State;
using Hopreel.Game.Net.Content;

namespace Hopreel.Tests.Game.Core.Settings;

public class SettingsTests
{
    [Fact]
    public void Every_currency_has_a_picture_that_exists()
    {
        using var host = new Host();
        var settings = ResourceManager.GetCurrencySettings();
        foreach (var type in Enum.GetValues<SoftCurrencyType>())
        {
            var sprite = settings.Find(type).sprite ?? settings.FindSprite(type);
            Assert.True(File.Exists(Path.Combine(host.App.Settings.ContentFolder, "art", sprite + ".svg")), $"{type}: {sprite}");
        }
    }

    [Fact]
    public void A_broken_file_names_itself_and_the_usual_values_stand_in()
    {
        var content = Directory.CreateTempSubdirectory("hopreel-");
        Directory.CreateDirectory(Path.Combine(content.FullName, "settings"));
        File.WriteAllText(Path.Combine(content.FullName, "settings", "GameSettings.json"), "{ \"MaxHearts\": }");
        using var host = new Host(settings: usual => usual with { ContentFolder = content.FullName });
        Assert.Equal(5, ResourceManager.GetGameSettings().MaxHearts);
        Assert.Same(ResourceManager.GetGameSettings(), ResourceManager.GetGameSettings());
        Assert.Contains("GameSettings", Assert.Single(host.Errors));
        content.Delete(recursive: true);
    }
}
