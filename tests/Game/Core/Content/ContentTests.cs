/*
 * Checks how content bundles combine with the shipped content: settings, pictures, rigs, sounds
 * and texts, then the list of bundles on offer and the unpacked size that AssetBundle accepts.
 * Bundles are built as zip archives in memory, mostly with Bundles.Of, added to AssetBundlesLoader
 * under a name, and their effect is read back through ResourceManager, App or Language. These are
 * reached through static members, so a test that uses them opens its own Host first.
 */
using System.IO.Compression;
using System.Text;

namespace Hopreel.Tests.Game.Core.Content;

public class ContentTests
{
    [Fact]
    public void Bundle_settings_override_shipped_ones_and_can_disable_features_but_not_the_game_settings()
    {
        using var host = new Host();
        var loader = AssetBundlesLoader.Instance;
        Assert.Equal(5, ResourceManager.GetGameSettings().MaxHearts);

        // Fields in a bundle replace the shipped values. All others stay.
        loader.AddLoadedBundle("settings", Bundles.Of(("settings/GameSettings.json", """{"MaxHearts":9}""")));
        // The trailing // dearer is inside the JSON, so this also requires that settings files may
        // contain comments. Both bundles hold a GameSettings file and their fields add up: 9 comes
        // from one, 700 from the other, and 5000 is the shipped value.
        loader.AddLoadedBundle("season", Bundles.Of(("settings/GameSettings.json", """{"ClanCreatePrice":700} // dearer""")));
        var settings = ResourceManager.GetGameSettings();
        Assert.Equal((9, 700, 5000), (settings.MaxHearts, settings.ClanCreatePrice, settings.facebook_login_reward_coins));
        // Neither bundle holds a CurrencySettings file, and that absence turns the feature off:
        // the lookup gives null instead of the shipped values.
        Assert.Null(loader.GetSettingsAsset<CurrencySettings>("CurrencySettings"));

        // Adding under a name that is in use replaces the earlier bundle, so the 9 is gone. The
        // empty bundle stays loaded, yet GameSettings falls back to the shipped 5 instead of
        // becoming null.
        loader.AddLoadedBundle("settings", Bundles.Of());
        loader.UnloadAssetBundle("season");
        Assert.Equal(5, ResourceManager.GetGameSettings().MaxHearts);

        loader.UnloadAssetBundle("settings");
        Assert.NotNull(loader.GetSettingsAsset<CurrencySettings>("CurrencySettings"));
    }

    [Fact]
    public void Unreadable_bundle_settings_neither_affect_other_bundles_nor_disable_a_feature()
    {
        using var host = new Host();
        var loader = AssetBundlesLoader.Instance;
        loader.AddLoadedBundle("settings", Bundles.Of(("settings/GameSettings.json", """{"MaxHearts":9}"""), ("settings/CurrencySettings.json", "[]")));
        // This is not valid JSON, while the [] above is valid JSON of the wrong shape. Each is
        // reported once, which makes the two errors counted below, and the readable MaxHearts of
        // the other bundle still applies.
        loader.AddLoadedBundle("season", Bundles.Of(("settings/GameSettings.json", """{"ClanCreatePrice":}""")));
        Assert.Equal(9, ResourceManager.GetGameSettings().MaxHearts);
        Assert.NotNull(loader.GetSettingsAsset<CurrencySettings>("CurrencySettings"));
        Assert.Equal(2, host.Errors.Count(error => error.Contains("in a content bundle is not read")));
    }

    [Fact]
    public void A_bundle_can_add_settings_pictures_rigs_sounds_and_texts()
    {
        using var host = new Host();
        const string picture = "season/ticket",
            rig = "balloon-dog";
        Assert.Equal(100, App.Art.Get(picture).Width);
        Assert.Empty(Rigs.Get(rig).ClipNames);
        Assert.Equal(0, App.Sounds.Load("pling").Length);
        string map = Language.Get("HUD.Tab.Map");

        var season = Bundles.Of(
            ("settings/SeasonGifts.json", "[3, 5]"),
            ("art/season/ticket.svg", """<svg viewBox="0 0 30 20"/>"""),
            (
                "rigs/balloon-dog.json",
                """{ "art": "season", "size": [10, 10], "pivot": [0, 0], "bones": { "root": {} }, "clips": { "wag": { "length": 1 } } }"""
            ),
            ("sounds/pling.json", """{ "play": [{ "instrument": "bell", "notes": "C5" }] }"""),
            ("texts/en_language_all.xml", """<texts><entry name="Season.Title">Balloon days</entry></texts>""")
        );
        AssetBundlesLoader.Instance.AddLoadedBundle("season", season);

        Assert.Equal([3, 5], AssetBundlesLoader.Instance.GetAllSettings<List<int>>("SeasonGifts").Single());
        // The width is that of the viewBox, 0 0 30 20.
        Assert.Equal(30, App.Art.Get(picture).Width);
        Assert.Equal([picture], App.Art.NamesIn("season"));
        Assert.NotEmpty(Rigs.Get(rig).ClipNames);
        Assert.NotEqual(0, App.Sounds.Load("pling").Length);
        // The bundle's English file has a single entry. The map text read earlier must be
        // unchanged, so the file is merged into the shipped texts and does not replace them.
        Assert.Equal(("Balloon days", map), (Language.Get("Season.Title"), Language.Get("HUD.Tab.Map")));

        AssetBundlesLoader.Instance.UnloadAssetBundle("season");
        Assert.False(Language.Has("Season.Title"));
    }

    [Fact]
    public void An_invalid_bundle_list_does_not_replace_the_last_valid_one()
    {
        using var host = new Host();
        var storage = StorageController.CreateInstance(true);
        storage.ReadAll();
        Assert.True(storage.ReadBundlesJson());
        var settings = ResourceManager.GetGeneralSettings();
        (settings.majorBundleVersion, settings.bundleVersion) = (MajorBundleVersion.Production, 0);

        // An entry is either a bare version, which leaves the file size at 0, or an object with v
        // and fs. With the settings above, the full version is 400000 plus the version, so 12
        // gives 400012.
        Assert.True(storage.ProcessBundleList(Encoding.UTF8.GetBytes("""{"data":{"ui":12,"map":{"v":7,"fs":1048576}}}""")));
        var offered = AssetBundlesLoader.Instance.Offered;
        Assert.Equal((12, 0, 400012), (offered["ui"].version, offered["ui"].filesize, offered["ui"].fullVersion));
        Assert.Equal((1048576, 400007), (offered["map"].filesize, offered["map"].fullVersion));
        Assert.EndsWith("v2-bundles/android/gv4/v7/map.bundle", offered["map"].fileName);

        // In order: no input, no data, data that is not an object, an entry that is neither number
        // nor object, path steps in a name, path steps in h, and a size that is too large.
        string[] invalidLists =
        [
            "",
            "{}",
            """{"data":3}""",
            """{"data":{"ui":"x"}}""",
            """{"data":{"../../ui":2}}""",
            """{"data":{"ui":{"v":2,"fs":9,"h":"../../preferences"}}}""",
            """{"data":{"ui":{"v":2,"fs":2000000000}}}""",
        ];
        foreach (var list in invalidLists)
        {
            Assert.False(storage.ProcessBundleList(Encoding.UTF8.GetBytes(list)));
            Assert.Equal(12, offered["ui"].version);
        }
    }

    [Fact]
    public void A_small_archive_that_unpacks_to_a_huge_size_is_rejected()
    {
        var stream = new MemoryStream();
        using (var archive = new ZipArchive(stream, ZipArchiveMode.Create))
            for (int i = 0; i < 2; i++)
            {
                // An archive in Create mode allows one open entry at a time, so each is closed
                // before the next begins. Zeros compress to almost nothing, yet the two entries
                // unpack to 70 MiB each, 140 MiB together.
                using var file = archive.CreateEntry($"art/{i}.svg", CompressionLevel.Fastest).Open();
                for (int part = 0; part < 70; part++)
                    file.Write(new byte[1 << 20]);
            }
        Assert.Throws<InvalidDataException>(() => new AssetBundle(stream.ToArray()));
    }
}
