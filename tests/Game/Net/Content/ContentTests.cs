/*
 * Checks how loaded bundles override the game's own settings, and how the server's list of bundles
 * is read. Both tests need a Host first and then work directly on the loader or storage, without a
 * server.
 */
using System.IO.Compression;
using System.Text;

namespace Hopreel.Tests.Game.Net.Content;

public class ContentTests
{
    [Fact]
    public void A_loaded_bundle_replaces_the_settings_but_never_takes_the_games_rules_away()
    {
        using var host = new Host();
        var loader = AssetBundlesLoader.Instance;
        Assert.Equal(5, ResourceManager.GetGameSettings().MaxHearts);

        loader.AddLoadedBundle("settings", Bundle(("GameSettings.json", """{"MaxHearts":9}""")));
        Assert.Equal(9, ResourceManager.GetGameSettings().MaxHearts);
        // While a "settings" bundle is loaded, an asset that it lacks is reported as null and not
        // taken from elsewhere.
        Assert.Null(loader.GetSettingsAsset<CurrencySettings>("CurrencySettings"));

        // The same name replaces the earlier bundle. As the new one is empty, MaxHearts falls back
        // from 9 to the game's own 5.
        loader.AddLoadedBundle("settings", Bundle());
        Assert.Equal(5, ResourceManager.GetGameSettings().MaxHearts);

        loader.UnloadAssetBundle("settings");
        Assert.NotNull(loader.GetSettingsAsset<CurrencySettings>("CurrencySettings"));
    }

    [Fact]
    public void The_list_of_bundles_is_the_last_usable_one()
    {
        using var host = new Host();
        var storage = StorageController.CreateInstance(true);
        storage.ReadAll();
        Assert.True(storage.ReadBundlesJson());

        Assert.True(storage.ProcessBundleList(Encoding.UTF8.GetBytes("""{"data":{"ui":12,"map":{"v":7,"fs":1048576}}}""")));
        var offered = AssetBundlesLoader.Instance.Offered;
        // A plain number is a version without a size. The full version is 4 * 100,000 + 12 =
        // 400,012, where 4 is the number in "gv4".
        Assert.Equal((12, 0, 400012), (offered["ui"].version, offered["ui"].filesize, offered["ui"].fullVersion));
        Assert.Equal((1048576, 400007), (offered["map"].filesize, offered["map"].fullVersion));
        Assert.EndsWith("/v2-bundles/android/gv4/v7/map.bundle", offered["map"].fileName);

        foreach (var useless in (string[])["", "{}", """{"data":3}""", """{"data":{"ui":"x"}}"""])
        {
            Assert.False(storage.ProcessBundleList(Encoding.UTF8.GetBytes(useless)));
            Assert.Equal(12, offered["ui"].version);
        }
    }

    static AssetBundle Bundle(params (string Name, string Text)[] files)
    {
        var stream = new MemoryStream();
        // The archive must be closed before the bytes are taken, because closing writes its table
        // of contents.
        using (var archive = new ZipArchive(stream, ZipArchiveMode.Create))
            foreach (var (name, text) in files)
            {
                using var writer = new StreamWriter(archive.CreateEntry(name).Open());
                writer.Write(text);
            }
        return new AssetBundle(stream.ToArray());
    }
}
