using Hopreel.Game.Net;
using Hopreel.Tests.Server;

namespace Hopreel.Tests.Game.Net;

/// <summary>
/// Base class of tests that play the game with a real game server. The game follows the server's clock, but looks at it only now and then. So a day passes with
/// <c>clock.Now += day; game.Skip(day).Step();</c>.
/// </summary>
public abstract class OnlineGameTest : ServerTest
{
    /// <param name="connection">Such as <see cref="ResponseLosingConnection"/>. Null keeps the present one, or makes an ordinary one if there is none.</param>
    protected void UseServer(HttpMessageHandler? connection = null)
    {
        ResourceManager.GetGeneralSettings().UseServer(address);
        if (connection == null && MonitoredConnection.Own != null)
            return;
        GameServerAPI.Handler = MonitoredConnection.Own = new(connection ?? new SocketsHttpHandler());
    }

    /// <summary>Starts the game on the map and waits until it is logged in.</summary>
    protected GameHost StartOnline(string data) => GameHost.StartOnMap(data, prepare: () => UseServer()).WaitFor(() => GameServer.Instance.IsOnline);

    /// <summary>Starts the game at the splash scene and waits for the play button.</summary>
    protected GameHost StartToPlay(string data)
    {
        var game = GameHost.Start(data, prepare: () => UseServer());
        Terms.Accept();
        return game.WaitFor(() => game.Find("Button.Play") != null);
    }

    /// <summary>The login fields by which the server recognises the player of the running game, to append to a login request.</summary>
    protected static string LoginFields =>
        $""","devicesecret":"{LocalStorage.Instance.GetComputerSecret()}","usertag":"{AppUtils.GetUserTag()}","token":"{LocalStorage.Instance.GetGameToken()}" """;

    /// <summary>Logs in as the player of the running game.</summary>
    protected Login LogInHere() => LogIn(AppUtils.GetDeviceId(), LoginFields).Result;

    /// <summary>Returns the coins in the server's copy of a save, or 0 if it has none.</summary>
    /// <param name="proof">The player's login fields; null for the player of the running game.</param>
    protected int CoinsOnServer(string? proof = null)
    {
        var copy = Post("state.load", login: LogIn("", proof ?? LoginFields).Result.Session).Result["data"]!["state"];
        return copy == null ? 0 : FieldJson.Read<SaveUserData>(copy.ToJsonString()).progressData.Coins;
    }

    /// <summary>A friend sends the player a letter with a life and a carrot.</summary>
    protected void SendGift() =>
        Post("mails.sendorrequestlife", $$"""{"to":["{{AppUtils.GetUserTag()}}"],"msgtype":1}""", LogIn("friend").Result.Session).Wait();

    /// <summary>
    /// Uploads a save with this many coins, as if the player had played on another computer. Returns its progress. If the server has no save of the
    /// player yet, uploads nothing and returns null.
    /// </summary>
    /// <param name="goesOn">Whether that save continues the one of the running game. If not, both were played separately.</param>
    /// <param name="levels">Levels gained on the other computer.</param>
    /// <param name="spins">Spins made on the other computer.</param>
    protected ProgressData? UploadFromOtherComputer(int coins, bool goesOn = false, int levels = 0, int spins = 0)
    {
        string session = LogInHere().Session;
        var stored = Post("state.load", login: session).Result["data"]!;
        if (stored["state"] == null)
            return null;
        var save = FieldJson.Read<SaveUserData>(stored["state"]!.ToJsonString());
        save.progressData.deviceid = "another computer";
        save.progressData.UpdateSyncValue();
        save.progressData.HighestLevel += levels;
        save.progressData.Spin += spins;
        if (!goesOn)
            save.progressData.Moments = new();
        save.progressData.SetHiddenCurrency(coins, SoftCurrencyType.Coins);
        save.UpdateMoments();
        Post("state.save", $$"""{"state":{{save}},"previous":{{stored["date"]}}}""", session).Wait();
        return save.progressData;
    }
}
