using Hopreel.Game.Net;
using Hopreel.Tests.Server;

namespace Hopreel.Tests.Game.Net;

/// <summary>Plays with a real game server.</summary>
public abstract class OnlineGameTest : ServerTest
{
    /// <param name="line">What lies between the two, when the usual way is not right.</param>
    protected void UseServer(HttpMessageHandler? line = null)
    {
        ResourceManager.GetGeneralSettings().UseServer(address);
        if (line == null && WatchedLine.Own != null) return;
        GameServerAPI.Handler = WatchedLine.Own = new(line ?? new SocketsHttpHandler());
    }

    /// <summary>On the map, and logged in.</summary>
    protected GameHost StartOnline(string data) =>
        GameHost.StartOnMap(data, prepare: () => UseServer()).WaitFor(() => GameServer.Instance!.IsOnline);

    /// <summary>From the splash scene to the play button.</summary>
    protected GameHost StartToPlay(string data)
    {
        var game = GameHost.Start(data, prepare: () => UseServer());
        Terms.Accept();
        // A player waits seconds for what the server knows of him. None pass here, however busy the machine is.
        game.WaitFor(() => GameServer.Instance is { MayKnowMore: false, MayBringSave: false }, frame: 0);
        return game.WaitFor(() => game.Find("Button.Play") != null, frame: .001f);
    }

    /// <summary>What the game here proves itself by: the rest of a login.</summary>
    protected static string Proof =>
        $""","devicesecret":"{LocalStorage.Instance.GetComputerSecret()}","usertag":"{AppUtils.GetUserTag()}","token":"{LocalStorage.Instance.GetGameToken()}" """;

    /// <summary>A login as the player who plays here.</summary>
    protected Login LogInHere() => LogIn(AppUtils.GetDeviceId(), Proof).Result;

    /// <param name="proof">That of the game here, if not said.</param>
    protected int CoinsOnServer(string? proof = null)
    {
        var copy = Post("state.load", login: LogIn("", proof ?? Proof).Result.Session).Result["data"]!["state"];
        return copy == null ? 0 : FieldJson.Read<SaveUserData>(copy.ToJsonString()).progressData.Coins;
    }

    /// <summary>Somebody thinks of the player.</summary>
    protected void SendGift() =>
        Post("mails.sendorrequestlife", $$"""{"to":["{{AppUtils.GetUserTag()}}"],"msgtype":1}""", LogIn("friend").Result.Session).Wait();

    /// <summary>The player, if the server knows him, has played on another computer and has so many coins there.</summary>
    /// <param name="goesOn">From the game here, and not with one of his own.</param>
    /// <param name="levels">So many more he has reached there.</param>
    /// <param name="spins">So often he has played at the machine there.</param>
    protected ProgressData? SaveElsewhere(int coins, bool goesOn = false, int levels = 0, int spins = 0)
    {
        string session = LogInHere().Session;
        var stored = Post("state.load", login: session).Result["data"]!;
        if (stored["state"] == null) return null;
        var save = FieldJson.Read<SaveUserData>(stored["state"]!.ToJsonString());
        save.progressData.deviceid = "another computer";
        save.progressData.UpdateSyncValue();
        save.progressData.HighestLevel += levels;
        save.progressData.Spin += spins;
        if (!goesOn) save.progressData.Moments = new();
        save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        save.CountMoments();
        Post("state.save", $$"""{"state":{{save}},"previous":{{stored["date"]}}}""", session).Wait();
        return save.progressData;
    }
}
