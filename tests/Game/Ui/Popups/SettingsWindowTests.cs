/*
 * Drives the settings window of a hosted game by tapping its controls, then checks the settings,
 * the language and the player data behind them. To show that a change was saved, a test disposes
 * its first host and starts a second one on the same `folder`. The language tests hand bundles
 * straight to `AssetBundlesLoader`, so that texts and offers can arrive at a chosen moment, such
 * as while the window is open.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Phone;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Ui.Popups;

public sealed class SettingsWindowTests : FolderTest
{
    [Fact]
    public void Switches_in_the_settings_take_effect_at_once_and_are_remembered()
    {
        string[] switches = ["Music", "Sound", "Vibration", "Push", "StopsReels"];
        // The states in a new save, in the order of `switches`. `AssertStates` reads this array
        // and the loop flips one entry per tap, so a switch that also changed another one would be
        // noticed.
        bool[] expected = [true, true, false, false, false];
        using (var game = GameHost.StartOnMap(folder))
        {
            var device = new FakeDevice { CanVibrate = true };
            (Device.Current, Device.Notifications) = (device, new FakeNotifications());
            game.Choose("Tab.Settings");
            AssertStates(game);
            for (int i = 0; i < switches.Length; i++)
            {
                game.Tap(switches[i]);
                expected[i] = !expected[i];
                game.Choose("Close").Choose("Tab.Settings");
                AssertStates(game);
            }
            // Vibration is off until the third tap, and all five taps together may make the device
            // vibrate only once.
            Assert.Equal(1, device.Vibrations);
            Assert.Empty(game.Errors);
        }
        // `expected` now holds false, false, true, true, true, which the new game has to read from
        // the save.
        using (var game = GameHost.StartOnMap(folder))
        {
            (Device.Current, Device.Notifications) = (new FakeDevice { CanVibrate = true }, new FakeNotifications());
            game.Choose("Tab.Settings");
            AssertStates(game);
            game.Choose("Close");
            Assert.False(game.IsOpen("Settings"));
            Assert.True(UIGameWindow.IsMapVisible);
            // Another device may support neither vibration nor notifications.
            (Device.Current, Device.Notifications) = (new FakeDevice(), null);
            game.Choose("Tab.Settings");
            Assert.Equal((null, null), (game.Find("Vibration"), game.Find("Push")));
        }

        void AssertStates(GameHost game)
        {
            var audio = AudioManager.Instance;
            bool[] states = [audio.IsMusicOn(), audio.IsSoundOn(), audio.IsVibrateOn(), GameController.PushEnabled, GameController.PlayerStopsReels];
            Assert.Equal(expected, states);
            Assert.Equal(expected, switches.Select(name => game.Find<Toggle>(name).IsOn));
        }
    }

    [Fact]
    public void The_rate_button_disappears_when_a_downloaded_language_has_no_rating_page()
    {
        using var game = GameHost.StartOnMap(folder, prepare: WebPages.SetAll);
        game.Choose("Tab.Settings");
        Language.SwitchLanguage(LanguageCode.ES);
        Assert.NotNull(game.Find("SettingsWindow.Rate"));
        // The bundle brings an empty link while the window is open, so the button has to go
        // without the window being reopened.
        AssetBundlesLoader.Instance.AddLoadedBundle(
            "lang_es",
            Bundles.Of(("texts/es_language_all.xml", """<texts><entry name="RateUs.Link.Android"></entry></texts>"""))
        );
        Assert.Equal(LanguageCode.ES, Language.CurrentLanguage());
        Assert.Null(game.Find("SettingsWindow.Rate"));
    }

    [Fact]
    public void The_tapped_language_is_chosen_even_if_the_server_offers_another_one_while_the_settings_are_open()
    {
        using var game = GameHost.StartOnMap(folder);
        var loader = AssetBundlesLoader.Instance;
        const string texts = """<texts><entry name="Language.FR">Français</entry></texts>""";
        loader.AddLoadedBundle("lang_fr", Bundles.Of(("texts/fr_language_all.xml", texts), ("texts/en_language_all.xml", texts)));
        game.Choose("Tab.Settings");
        // This changes the set of offered languages after the window was opened. A choice
        // remembered only as a position in the list could now mean another language.
        loader.AddBundleParams(new("lang_es", "", version: 1, filesize: 0, fullVersion: 1));
        game.Tap("Language").Step(1).Tap("Français").Step(1);
        Assert.Equal(LanguageCode.FR, Language.CurrentLanguage());
    }

    /// <summary>
    /// Neither upper and lower case nor a trailing space matters, and in German the English word is
    /// accepted beside the German one.
    /// </summary>
    [Theory]
    [InlineData(LanguageCode.EN, "Confirm")]
    [InlineData(LanguageCode.DE, "confirm")]
    [InlineData(LanguageCode.DE, "LÖSCHEN ")]
    public void Player_data_is_removed_for_good_only_after_typing_the_confirmation_word(LanguageCode language, string word)
    {
        using (var game = GameHost.StartOnMap(folder))
        {
            Language.SwitchLanguage(language);
            GameHost.Game.AddRewardCoins(500);
            game.Choose("Tab.Settings");
            game.Choose("SettingsWindow.About");
            game.Choose("AboutPopup.RemoveData");
            // No word has been typed yet, so the 1000 coins of a new game and the 500 added must
            // remain.
            game.Choose("DataRemovePopup.Remove").Step(1);
            Assert.Equal(1500, GameHost.Game.GetCoins());

            game.Tap("Confirm");
            game.Type(word).Tap("DataRemovePopup.Remove").Step(2);
            Assert.Equal(1000, GameHost.Game.GetCoins());
        }
        // The second start shows that the save was reset too, not only the running game.
        using (GameHost.StartOnMap(folder))
            Assert.Equal(1000, GameHost.Game.GetCoins());
    }
}
