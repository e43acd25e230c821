using Hopreel.Game.Net;
using Hopreel.Tests.Server;

namespace Hopreel.Tests.Game.Net;

/// <summary>Plays with the real server and its winter, over a line that may break.</summary>
public sealed class BundleTests : ServerTest
{
    const string Snowman = "winter/snowman";

    string Data => Path.Combine(folder, "player");

    string[] Kept => Directory.Exists(Data) ? Directory.GetFiles(Data, "winter*", SearchOption.AllDirectories) : [];

    [Fact]
    public void Winter_comes_while_one_looks_at_the_map_and_is_there_at_once_the_next_time()
    {
        using (var game = Start())
        {
            game.WaitFor(() => game.Find(Snowman) != null, "the snowman");
            game.Step(3).Tap($"Tap {Snowman}").Step(2);
            Assert.Empty(game.Errors);
        }
        using (var offline = GameHost.StartOnMap(Data, In(month: 12))) Assert.NotNull(offline.Find(Snowman));
        using (var summer = GameHost.StartOnMap(Data, In(month: 7))) Assert.Null(summer.Find(Snowman));
    }

    [Fact]
    public void Nothing_changes_behind_an_open_window()
    {
        using var game = Start();
        UIMainController.Open<UIDataRemovePopup>();
        game.WaitFor(() => Kept is [var file] && file.EndsWith(".bundle"), "the bundle").Step(5);
        Assert.False(AssetBundlesLoader.Instance.IsAssetBundleLoaded("winter"));
        game.Press(Key.Escape).Step(1);
        Assert.True(AssetBundlesLoader.Instance.IsAssetBundleLoaded("winter"));
    }

    [Fact]
    public void A_line_that_breaks_again_and_again_brings_each_byte_once()
    {
        var line = new BundleLine { BreaksAfter = 4000 };
        using var game = Start(line);
        game.WaitFor(() => game.Find(Snowman) != null, "the snowman");
        Assert.True(line.Requests > 2);
        Assert.Equal(new FileInfo(Kept.Single()).Length, line.Sent);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_damaged_bundle_never_counts_and_is_fetched_anew()
    {
        var line = new BundleLine { Damages = true };
        using var game = Start(line);
        game.WaitFor(() => line.Requests == 2, "a second attempt");
        Assert.False(AssetBundlesLoader.Instance.IsAssetBundleLoaded("winter"));
        line.Damages = false;
        game.WaitFor(() => game.Find(Snowman) != null, "the snowman");
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Whatever_a_kill_leaves_behind_winter_is_there_in_the_end_and_nothing_else()
    {
        using (var game = Start()) game.WaitFor(() => game.Find(Snowman) != null, "the snowman");
        string file = Kept.Single(), part = file + ".part", old = file.Replace("winter-", "winter-0");
        byte[] whole = File.ReadAllBytes(file), damaged = [.. whole[..^9], .. new byte[9]];
        (string, byte[])[][] leftovers = [[(part, whole[..999])], [(part, whole)], [(part, damaged)], [(file, damaged)], [(old, whole), (part, [])], [(old, whole), (file, whole)]];
        foreach (var left in leftovers)
        {
            File.Delete(file);
            foreach (var (name, content) in left) File.WriteAllBytes(name, content);
            using var next = Start();
            next.WaitFor(() => next.Find(Snowman) != null && Kept is [var only] && only == file, "winter alone");
            Assert.Equal(whole, File.ReadAllBytes(file));
            Assert.Empty(next.Errors);
        }
    }

    GameHost Start(HttpMessageHandler? line = null) => GameHost.StartOnMap(Data, In(month: 12), () => UseServer(line));

    void UseServer(HttpMessageHandler? line = null)
    {
        ResourceManager.GetGeneralSettings().serverBaseUrls = [.. Enumerable.Repeat(address, 11)];
        if (line != null) GameServerAPI.Handler = line;
    }

    static Func<AppSettings, AppSettings> In(int month) => settings => settings with { Start = new(2030, month, 24, 12, 0, 0, TimeSpan.Zero) };
}
