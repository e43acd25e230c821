/*
 * Compares the settings shipped with the game with the types, pictures and names they refer to,
 * and checks what happens when a settings file contains mistakes. Tests of the first kind load the
 * shipped content and collect complaints from the log, from FieldJson or through Rows. Those of
 * the second kind create an EditedSettings and pass its Use method to the host, which then reads
 * that folder. The edited copy is declared before the host, so it is disposed after it and stays
 * available while the host runs.
 */
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game;
using Hopreel.Game.Analytics;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.Machine;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Core.Settings;

public class SettingsTests
{
    [Fact]
    public void Every_currency_has_a_picture_and_a_flight_effect()
    {
        using var host = new Host(HopreelGame.Register);
        var settings = ResourceManager.GetCurrencySettings();
        foreach (var type in Enum.GetValues<SoftCurrencyType>())
        {
            Assert.True(App.Art.Has(settings.FindSprite(type)), $"{type}: {settings.FindSprite(type)}");
            // The template is found by way of Goods.Of and Flight.Of. FindEffect only supplies the
            // name for the message.
            Assert.True(App.Templates.Has(Flight.Of(Goods.Of(type), 1).Template), $"{type}: {settings.FindEffect(type)}");
        }
    }

    [Fact]
    public void The_shipped_settings_contain_no_unknown_names_invalid_values_or_missing_pictures()
    {
        using var host = new Host();
        var complaints = new List<string>();
        App.Log.Written += (level, text, _) =>
        {
            if (level != LogLevel.Info)
                complaints.Add(text);
        };
        // A settings file is matched to the type of the same name. The lookup gives an empty
        // sequence for a name without a type, so such a file is skipped in the loop below.
        var types = ((Type[])[typeof(Feature), typeof(HopreelGame)]).SelectMany(type => type.Assembly.GetTypes()).ToLookup(type => type.Name);
        foreach (string file in Directory.GetFiles(Path.Combine(App.Current.Settings.ContentFolder, "settings"), "*.json"))
        foreach (var type in types[Path.GetFileNameWithoutExtension(file)])
            FieldJson.ReadWhatFits(File.ReadAllText(file), type, wrong => complaints.Add($"{type.Name}: {wrong}"), rejectUnknownFields: true);
        // This file is read as a list, so it is requested by its name. The result is not used,
        // because a mistake in it shows up in the log.
        ResourceManager.GetResource<List<PlacedPicture>>("MachineLayers");
        foreach (var fair in AreaSettings.Current.Fairs)
        {
            Assert.Contains(fair.Layers, picture => picture.name == AreaData.Booth);
            Assert.All(fair.Pictures.Append(fair.icon).Append(fair.falls).Where(name => name != ""), name => Assert.True(App.Art.Has(name), name));
        }
        // This check comes last so that it includes what was logged while the areas were read.
        Assert.Empty(complaints);
    }

    [Fact]
    public void Every_name_in_the_settings_refers_to_something_that_exists()
    {
        using var game = GameHost.StartOnMap();
        SpecialOffersController.Instance.Add(OfferTests.Shipped);
        game.Step(1);
        // There is no separate list of valid figures. A figure is known if a milestone that uses
        // it can give a count.
        Rows.AssertNamesExist("AnalyticsSettings", ResourceManager.GetSettings<AnalyticsSettings>().milestones.Select(row => row.figure), name =>
            new Milestone { figure = name }.Count != null
        );
        Rows.AssertNamesExist("AreaSettings", AreaSettings.Current.Fairs.Select(row => row.chest), Rows.IsPack);
        Rows.AssertNamesExist("StoreProductsData", [StoreProductsData.Current.bearsFavourite], Rows.IsSold);
        // Each key in this file is the name of another settings file, which must exist in the same
        // folder.
        Rows.AssertNamesExist("SlotMachines", SlotMachines.Current.Keys, name =>
            File.Exists(Path.Combine(App.Current.Settings.ContentFolder, "settings", $"{name}.json"))
        );
    }

    /// <summary>
    /// In the first case a comma is missing, so the whole file is dropped and the default of 5
    /// hearts applies. In the other two only the faulty entry is dropped and the 7 stays.
    /// </summary>
    [Theory]
    [InlineData("{\n  \"MaxHearts\": 7\n  \"rewardDays\": [2]\n}", 5, "GameSettings.json is not read: line 3 ")]
    [InlineData("{ \"MaxHearts\": 7, \"heartRecoveryTime\": \"half an hour\" }", 7, "heartRecoveryTime: \"half an hour\"")]
    [InlineData("{ \"MaxHearts\": 7, \"maxHearts\": 9 }", 7, "maxHearts: 9")]
    public void A_mistake_in_a_settings_file_is_logged_and_defaults_apply_for_what_cannot_be_read(string text, int hearts, string complaint)
    {
        using var content = new EditedSettings("GameSettings.json", text);
        using var host = new Host(settings: content.Use);
        var complaints = new List<string>();
        // The handler is attached before the settings are first requested. A complaint logged
        // earlier would be missed.
        App.Log.Written += (level, text, _) =>
        {
            if (level != LogLevel.Info)
                complaints.Add(text);
        };
        Assert.Equal((hearts, 1800), (ResourceManager.GetGameSettings().MaxHearts, ResourceManager.GetGameSettings().heartRecoveryTime));
        // The settings were requested twice above, but the mistake may be logged only once.
        Assert.Contains(complaint, Assert.Single(complaints));
    }

    [Theory]
    [InlineData("{ \"environment\": 4, ")]
    [InlineData("{ \"androidVersionCode\": \"1.2\", \"environment\": 99, \"DontEncryptLocalSaves\": true }")]
    public void A_mistake_in_the_general_settings_does_not_lose_the_save(string text)
    {
        // Three runs share this folder, and only the middle one has the faulty settings. The coins
        // go from 1000 to 1005 and then to 1010.
        var folder = Directory.CreateTempSubdirectory("hopreel-").FullName;
        using (var host = new Host(() => GameController.CreateInstance(true), folder))
        {
            host.Step();
            GameController.Instance.AddRewardCoins(5);
        }
        using (var content = new EditedSettings("GeneralSettings.json", text))
        using (var host = new Host(() => GameController.CreateInstance(true), folder, content.Use))
        {
            host.Step();
            Assert.Equal(1005, GameController.Instance.GetCoins());
            GameController.Instance.AddRewardCoins(5);
        }
        // The usual settings are back, so this run shows that the one with the faulty settings
        // saved in a form the game can still read.
        using (var host = new Host(() => GameController.CreateInstance(true), folder))
        {
            host.Step();
            Assert.Equal(1010, GameController.Instance.GetCoins());
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Environment 4 takes the fifth address, as in the second case. A list with one entry serves
    /// all environments, but a list of two has no fifth entry and gives an empty address.
    /// </summary>
    [Theory]
    [InlineData("[\"fair:8730 \"]", "http://fair:8730/")]
    [InlineData("[\"\", \"\", \"\", \"\", \"http://fair:8730/\"]", "http://fair:8730/")]
    [InlineData("[\"http://fair:8730/\", \"\"]", "")]
    [InlineData("[\"the fair:8730\"]", "")]
    public void A_server_address_works_without_http_a_single_one_applies_to_every_environment_and_an_invalid_one_is_ignored(string addresses, string expected)
    {
        // With two dollar signs only double braces insert a value, so the single braces of the
        // JSON stay as they are.
        using var content = new EditedSettings("GeneralSettings.json", $$"""{ "serverBaseUrls": {{addresses}}, "environment": 4 }""");
        using var host = new Host(settings: content.Use);
        Assert.Equal(expected, ResourceManager.GetGeneralSettings().GetBaseURL());
    }

    /// <summary>A copy of the game's settings in which one file has another text.</summary>
    sealed class EditedSettings : IDisposable
    {
        readonly string folder = Directory.CreateTempSubdirectory("hopreel-").FullName;

        public EditedSettings(string file, string text)
        {
            var settings = Directory.CreateDirectory(Path.Combine(folder, "settings")).FullName;
            // The other files are copied as they are, so the only difference from the shipped
            // settings is the file written afterwards over its copy.
            foreach (var usual in Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "content", "settings")))
                File.Copy(usual, Path.Combine(settings, Path.GetFileName(usual)));
            File.WriteAllText(Path.Combine(settings, file), text);
        }

        public AppSettings Use(AppSettings usual) => usual with { ContentFolder = folder };

        public void Dispose() => Directory.Delete(folder, recursive: true);
    }
}
