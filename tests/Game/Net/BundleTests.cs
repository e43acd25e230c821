/*
 * Plays the game against the real server and follows content bundles from download to use: the
 * winter look and the Spanish texts. Most tests use Start, which opens the map in December with a
 * FaultyDownload or a plain connection, and then wait until the snowman appears. Kept and KeptOf
 * look at the bundle files on disk, which outlive a game because all runs of a test share the Data
 * folder. Tests without a server in a later run thus show what was really kept.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Phone;
using Hopreel.Server;

namespace Hopreel.Tests.Game.Net;

/// <summary>Content bundles of the real server, such as the winter look, over a connection that may break.</summary>
public sealed class BundleTests : OnlineGameTest
{
    const string Snowman = "winter/snowman";

    string Data => Path.Combine(folder, "player");

    /// <summary>
    /// Reads the disk at each use, so a wait condition sees the files as they are at that moment.
    /// </summary>
    string[] Kept => KeptOf("winter-");

    [Fact]
    public void The_winter_bundle_downloads_while_playing_and_is_used_at_once_in_later_runs()
    {
        using (var game = Start())
        {
            game.WaitFor(() => game.Find(Snowman) != null);
            // Hides the icons, because those of sales may cover the snowman.
            UIGameWindow.Instance!.HideHUDElements();
            game.Step(3).Tap($"Tap {Snowman}").Step(2);
            Assert.Empty(game.Errors);
        }
        // This run has no server, so the snowman must come from the file that the first run kept,
        // and it must be fully visible without a wait.
        using (var offline = GameHost.StartOnMap(Data, In(month: 12)))
            Assert.Equal(1, App.Root.Find(Snowman)!.Opacity);
        using (var start = GameHost.Start(Data, In(month: 12)))
            AssertStartsInWinter(start);
        // The bundle is still on disk, but in July its look must not be used.
        using (var summer = GameHost.StartOnMap(Data, In(month: 7)))
            Assert.Null(summer.Find(Snowman));
    }

    [Fact]
    public void Bundles_of_the_built_in_server_are_used_from_the_first_frame_except_unused_languages()
    {
        using var game = GameHost.Start(Data, In(month: 12), () =>
            AssetBundlesLoader.Instance.LoadBuiltIn(Bundles.Files(ResourceManager.GetGeneralSettings().MajorBundleVersionInt))
        );
        AssertStartsInWinter(game);
        Assert.False(AssetBundlesLoader.Instance.IsAssetBundleLoaded("lang_es"));
    }

    [Fact]
    public void Only_the_newest_version_of_each_bundle_is_offered()
    {
        // No build of the game has this major version, so other tests do not see these bundles.
        const int Major = 99;
        // This folder lies beside the test program and not in the test's own folder, which is why
        // it is deleted at the end even if the test fails.
        string builds = Path.Combine(AppContext.BaseDirectory, "public", "v2-bundles", "android", $"gv{Major}");
        try
        {
            // Versions 9 and 10 tell a comparison of numbers from one of text: as text, "v10"
            // comes before "v9", and the older bundle would win.
            foreach (string file in (string[])["v2/spring.bundle", "v9/winter.bundle", "v10/winter.bundle"])
            {
                string path = Path.Combine(builds, file);
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                File.WriteAllText(path, "");
            }
            // Sorts the names and unifies the separators, so neither the order of the result nor
            // the operating system matters.
            Assert.Equal(
                ["v10/winter.bundle", "v2/spring.bundle"],
                Bundles.Files(Major).Select(file => Path.GetRelativePath(builds, file).Replace('\\', '/')).Order()
            );
        }
        finally
        {
            Directory.Delete(builds, recursive: true);
        }
    }

    [Fact]
    public void New_players_see_the_terms_in_their_language_and_log_in_only_after_accepting_them()
    {
        var connection = new FaultyDownload();
        using var game = GameHost.Start(Data, In(month: 12), () =>
        {
            Device.Current = new FakeDevice { Language = "es" };
            UseServer(connection);
        });
        // The order of the conditions matters: the caption's text is read only once the caption is
        // known to exist.
        game.WaitFor(() =>
            game.Find("AcceptTerms.Terms") != null
            && Language.CurrentLanguage() == LanguageCode.ES
            && game.Find<Caption>("AcceptTerms.Terms").Text == "Condiciones"
        );
        // Gives the game ten seconds in which it could log in too early. Without them, the next
        // check would prove little.
        game.Step(10);
        Assert.DoesNotContain("link.login.v3", connection.Asked);
        Assert.Equal("", AppUtils.GetUserTag());
        game.Tap("AcceptTerms.Accept");
        game.WaitFor(() => AppUtils.GetUserTag() != "");
        // The player's first look at the map shows it in winter.
        game.WaitFor(() => game.IsOpen("FirstLoadWindow")).Step(1).Tap("Story.Skip");
        game.WaitFor(() => UIGameWindow.IsMapVisible);
        Assert.Equal(1, App.Root.Find(Snowman)!.Opacity);
    }

    [Fact]
    public void A_downloaded_bundle_is_not_applied_until_open_windows_are_closed()
    {
        // Damage keeps the bundle from being accepted until the window is open. Otherwise winter
        // might be applied before the test begins to look.
        var connection = new FaultyDownload { Damages = true };
        using var game = Start(connection);
        UIMainController.Open<UIDataRemovePopup>();
        connection.Damages = false;
        // A partial file ends with ".part" and does not match. The five seconds after it give the
        // game time to apply the bundle wrongly.
        game.WaitFor(() => Kept is [var file] && file.EndsWith(".bundle")).Step(5);
        Assert.False(AssetBundlesLoader.Instance.IsAssetBundleLoaded("winter"));
        game.Press(Key.Escape).Step(1);
        Assert.True(AssetBundlesLoader.Instance.IsAssetBundleLoaded("winter"));
    }

    [Fact]
    public void An_interrupted_bundle_download_resumes_without_transferring_any_byte_twice()
    {
        var connection = new FaultyDownload { BreaksAfter = 4000 };
        using var game = Start(connection);
        game.WaitFor(() => game.Find(Snowman) != null);
        // More than two requests prove that the download was really interrupted.
        Assert.True(connection.Requests > 2);
        // Compares the received bytes with the sizes of all kept files. If 4000 bytes of a
        // 10,000-byte file have arrived, the next request must begin at byte 4000. Beginning at 0
        // again would bring Sent to 14,000.
        Assert.Equal(KeptOf("").Sum(file => new FileInfo(file).Length), connection.Sent);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Without_a_server_no_message_appears_and_the_bundle_loads_once_the_server_is_back()
    {
        using var game = GameHost.StartOnMap(Data, In(month: 12), () => ResourceManager.GetGeneralSettings().ownServerAddress = "http://localhost:1/");
        // Longer than two minutes, so that several attempts have failed and the pause between them
        // has grown.
        game.Step(130);
        Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        UseServer();
        // The bundle arrives soon after the login, although the pause until the next attempt would be two minutes.
        game.WaitFor(() => GameServer.Instance.IsOnline).Step(5);
        Assert.NotNull(game.Find(Snowman));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_corrupt_bundle_is_not_loaded_and_is_downloaded_again()
    {
        var connection = new FaultyDownload { Damages = true };
        using var game = Start(connection);
        // A second request comes only if the game has refused the first, damaged answer.
        game.WaitFor(() => connection.Requests >= 2);
        Assert.False(AssetBundlesLoader.Instance.IsAssetBundleLoaded("winter"));
        connection.Damages = false;
        game.WaitFor(() => game.Find(Snowman) != null);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Partial_corrupt_and_outdated_bundle_files_are_replaced_by_the_valid_bundle()
    {
        using (var game = Start())
            game.WaitFor(() => game.Find(Snowman) != null);
        string file = Kept.Single(),
            part = file + ".part",
            old = file.Replace("winter-", "winter-0");
        // The damaged copy has zeros in its last 9 bytes but the same length as the whole file, so
        // its size does not give it away.
        byte[] whole = File.ReadAllBytes(file),
            damaged = [.. whole[..^9], .. new byte[9]];
        (string, byte[])[][] leftovers =
        [
            [(part, whole[..999])],
            [(part, whole)],
            [(part, damaged)],
            [(file, damaged)],
            [(old, whole), (part, [])],
            [(old, whole), (file, whole)],
        ];
        foreach (var left in leftovers)
        {
            // Each round begins without the valid file that the round before has left. What lies
            // on disk is then only what the round writes: a partial file that is cut short,
            // complete, damaged or empty, a damaged bundle, or a bundle under an outdated name.
            File.Delete(file);
            foreach (var (name, content) in left)
                File.WriteAllBytes(name, content);
            using var next = Start();
            // Waits until the valid file is the only one, so partial and outdated files must be
            // gone as well. Both begin with "winter-" and would show up in Kept.
            next.WaitFor(() => next.Find(Snowman) != null && Kept is [var only] && only == file);
            Assert.Equal(whole, File.ReadAllBytes(file));
            Assert.Empty(next.Errors);
        }
    }

    /// <summary>
    /// Every name contains the empty text, so the first case damages all bundles. The second
    /// damages only the Spanish one and leaves the repetition to the game.
    /// </summary>
    [Theory, InlineData("", true), InlineData("lang_es", false)]
    public void A_failed_download_offers_to_play_on_and_is_repeated_after_a_tap_or_by_itself(string failing, bool isTapped)
    {
        var connection = new FaultyDownload { Damages = true, DamagedName = failing };
        using var game = GameHost.StartOnMap(Data, In(month: 12), () =>
        {
            Device.Current = new FakeDevice { Language = "es" };
            UseServer(connection);
            var settings = ResourceManager.GetGeneralSettings();
            (settings.AbLevels, settings.AbBundleResourceNames) = ([0], ["winter"]);
        });
        // A window that does not exist yet gives null, which counts as not open.
        game.WaitFor(() => game.Window("BackGroundDownloadPopup")?.IsWindowCompletelyOpen() == true && game.Find("LostConnectionPopup.TryAgain") != null);
        Assert.NotNull(game.Find("DownloadPopup.PlayOn"));

        connection.Damages = false;
        if (isTapped)
            game.Tap("LostConnectionPopup.TryAgain");
        game.WaitFor(() => !game.IsOpen("BackGroundDownloadPopup")).Step(1);
        Assert.NotNull(game.Find(Snowman));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Only_the_language_bundle_that_the_player_chooses_is_downloaded()
    {
        using (var game = Start())
        {
            game.WaitFor(() => game.Find(Snowman) != null);
            // The winter bundle has arrived by now, so the game has had its chance to download
            // languages that nobody chose.
            Assert.Empty(KeptOf("lang_"));
            game.Choose("Tab.Settings");
            game.Tap("Language").Step(.6f);
            game.Tap("Español").Step();
            Assert.True(game.IsOpen("BackGroundDownloadPopup"));
            game.WaitFor(() => game.Find<Label>("SettingsWindow.Title").Text == "Ajustes");
            game.WaitFor(() => !game.IsOpen("BackGroundDownloadPopup"));
            Assert.Empty(game.Errors);
        }
        // Without a server, both the choice and the Spanish texts must come from disk.
        using var offline = GameHost.StartOnMap(Data);
        Assert.Equal(LanguageCode.ES, Language.CurrentLanguage());
    }

    [Fact]
    public void The_player_can_take_back_their_choice_of_a_language_that_cannot_be_downloaded()
    {
        var connection = new FaultyDownload { Damages = true };
        using var game = Start(connection);
        // The list of bundles arrives intact, because only paths that end in ".bundle" are
        // damaged. The language must be on the list before the player chooses it.
        game.WaitFor(() => AssetBundlesLoader.Instance.Offered.ContainsKey("lang_es"));
        game.Choose("Tab.Settings");
        game.Tap("Language").Step(.6f).Tap("Español");
        game.WaitFor(() => game.Find("DownloadPopup.PlayOn") != null && game.Find("LostConnectionPopup.TryAgain") != null).Step(1);
        game.Choose("DownloadPopup.PlayOn");
        game.Choose("Close");
        game.Choose("Tab.Settings");
        game.Tap("Language").Step(.6f).Tap("English").Step(1);
        connection.Damages = false;
        game.Choose("Close");
        game.WaitFor(() => game.Find(Snowman) != null);
        // Checks the language in use and also the stored choice, which could otherwise bring
        // Spanish back later.
        Assert.Equal((LanguageCode.EN, "EN"), (Language.CurrentLanguage(), Language.Chosen));
    }

    // The loading screen shows winter from its first frame, not the usual picture.
    static void AssertStartsInWinter(GameHost game)
    {
        game.WaitFor(() => game.Find("Backdrop") != null);
        // A missing picture gives null, which fails the comparison just as a half-transparent one
        // does.
        Assert.Equal(1, App.Root.Find("winter/loading")?.Opacity);
    }

    /// <summary>
    /// Throws if the Data folder does not exist, so a game must have run there first. Without a
    /// bundle folder in it, the result is empty.
    /// </summary>
    string[] KeptOf(string start) => [.. Directory.GetDirectories(Data, "bundles_*").SelectMany(folder => Directory.GetFiles(folder, start + "*"))];

    GameHost Start(HttpMessageHandler? connection = null) => GameHost.StartOnMap(Data, In(month: 12), () => UseServer(connection));

    /// <summary>
    /// Noon on the 24th in UTC, far enough from both ends of the month that no time zone changes
    /// the month.
    /// </summary>
    static Func<AppSettings, AppSettings> In(int month) => settings => settings with { StartTime = new(2030, month, 24, 12, 0, 0, TimeSpan.Zero) };
}
