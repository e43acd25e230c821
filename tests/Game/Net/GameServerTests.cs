using Hopreel.Game.Net;
using Hopreel.Game.Startup;
using Hopreel.Tests.Server;

namespace Hopreel.Tests.Game.Net;

public sealed class GameServerTests : ServerTest
{
    string Data => Path.Combine(folder, "player");

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Whatever_happens_on_the_line_the_game_goes_on_and_the_newest_save_arrives(int seed)
    {
        var line = new TroubledLine(seed);
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer(line));
        int coins = GameHost.Game.GetCoins();
        for (int i = 1; i <= 400; i++)
        {
            GameHost.Game.AddRewardCoins(i % 3 == 0 ? -7 : 5);
            coins += i % 3 == 0 ? -7 : 5;
            game.App.Step(i % 20 == 0 ? 100 : 1);
            Thread.Sleep(1);
            if (i % 100 == 0)
            {
                Restart();
                UseServer();
            }
            Assert.Equal(coins, GameHost.Game.GetCoins());
        }
        Assert.True(line.Calls > 20);

        line.IsWell = true;
        GameHost.Game.AddRewardCoins(1);
        for (int second = 0; CoinsOnServer() != coins + 1; second++)
        {
            Assert.True(second < 2000, "the newest save never came");
            game.App.Step(1);
        }
        Assert.Equal(coins + 1, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_lost_save_comes_back_before_the_player_is_on_the_map()
    {
        using (var game = GameHost.StartOnMap(Data, prepare: () => UseServer()))
        {
            GameHost.Game.AddRewardCoins(4321);
            Play(game, () => CoinsOnServer() == 5321);
        }
        foreach (string file in Directory.GetFiles(Data, "data.json*").Concat(Directory.GetFiles(Data, "pref*"))) File.Delete(file);
        using (var game = GameHost.Start(Data, prepare: () => UseServer()))
        {
            UIAcceptTermsPopup.Accept();
            Play(game, () => game.Find("Button.Play") != null);
            Assert.Equal(5321, GameHost.Game.GetCoins());
            Assert.Empty(game.Errors);
        }
    }

    [Theory]
    [InlineData("SavesResolver.Here", 1001)]
    [InlineData("SavesResolver.There", 9000)]
    public void Who_has_played_on_another_computer_chooses_his_game(string chosen, int coins)
    {
        using var game = GameHost.StartOnMap(Data, prepare: () => UseServer());
        Play(game, () => CoinsOnServer() == 1000);
        SaveElsewhere(coins: 9000);
        GameHost.Game.AddRewardCoins(1);
        Play(game, () => game.IsOpen("SavesResolverWindow"));
        game.Step(1).Press(Key.Escape).Step(1);

        game.Tap($"{chosen}.Choose").Step(1);
        game.Tap("Button.Yes").Step(5);
        Assert.Equal((coins, false), (GameHost.Game.GetCoins(), game.IsOpen("SavesResolverWindow")));
        GameHost.Game.AddRewardCoins(1);
        Play(game, () => CoinsOnServer() == coins + 1);
        Assert.Empty(game.Errors);
    }

    void SaveElsewhere(int coins)
    {
        string session = LogIn(AppUtils.GetDeviceId()).Result.Session;
        var stored = Post("state.load", login: session).Result["data"]!;
        var save = FieldJson.Read<SaveUserData>(stored["state"]!.ToJsonString());
        save.progressData.deviceid = "another computer";
        save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        Post("state.save", $$"""{"state":{{save}},"previous":{{stored["date"]}}}""", session).Wait();
    }

    void UseServer(HttpMessageHandler? line = null)
    {
        ResourceManager.GetGeneralSettings().serverBaseUrls = [.. Enumerable.Repeat(address, 11)];
        if (line != null) GameServerAPI.Handler = line;
    }

    int CoinsOnServer()
    {
        var copy = Post("state.load", login: LogIn(AppUtils.GetDeviceId()).Result.Session).Result["data"]!["state"];
        return copy == null ? 0 : FieldJson.Read<SaveUserData>(copy.ToJsonString()).progressData.Coins;
    }

    // As fast as the clock on the wall, or slower: the server does not wait for game time.
    static void Play(GameHost game, Func<bool> until)
    {
        for (int frame = 0; !until(); frame++)
        {
            Assert.True(frame < 60_000);
            game.App.Step(.001f);
            Thread.Sleep(1);
        }
    }
}
