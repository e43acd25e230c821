/*
 * Runs the game against the test server through a connection that drops messages, and compares the
 * player's coins and carrots with a tally of what the server confirmed. In each round DoSomething
 * acts eight times at random with losses on; then losses are switched off and both amounts must
 * settle at the expected values. LossyConnection counts a success before it decides whether to
 * drop the response, so the tally knows more than the game does. A kill ends in Start, which makes
 * a new connection but passes on the same Tally, so the counts span restarts.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

/// <summary>
/// Random test: the player founds, joins and leaves clans, helps members and takes letters, mostly with double taps. Meanwhile requests and responses
/// get lost, and the game is killed at any moment. Whatever the server has done must be paid for and rewarded exactly once.
/// </summary>
public sealed class ClanAttackTests : OnlineGameTest
{
    const int Price = 50_000,
        CoinsOfHelp = 200,
        CoinsAtFirst = 5_000_000;

    readonly Tally tally = new();
    readonly Story story = new();
    Random random = null!;
    GameHost game = null!;
    LossyConnection connection = null!;
    /// <summary>
    /// The folder of the running game. A kill replaces it with the copy from which the next game
    /// starts.
    /// </summary>
    string data = "";

    static OwnProfile Me => OwnProfile.Instance;

    static int Coins => GameHost.Owned(SoftCurrencyType.Coins);

    /// <summary>
    /// Two helps and one clan, for example, give 5,000,000 + 2 * 200 - 50,000 = 4,950,400 coins.
    /// </summary>
    int Expected => CoinsAtFirst + tally.Helps * CoinsOfHelp - tally.Clans * Price;

    [Theory, InlineData(1), InlineData(2), InlineData(3)]
    public void Clan_actions_are_paid_for_and_rewarded_once_despite_lost_messages_and_kills(int seed)
    {
        random = new(seed);
        data = Path.Combine(folder, "player");
        Start();
        GameHost.Game.SetCurrency(CoinsAtFirst, SoftCurrencyType.Coins);
        // Saved at once, because an early kill would otherwise restart from data without these
        // coins and Expected would be wrong.
        StorageController.Instance.SaveAll();
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        game.Step();
        // How many actions succeed also depends on the server's speed.
        for (int round = 0; round < 8 || (round < 40 && !HasMuchHappened()); round++)
        {
            // Set anew in each round, since a kill replaces the connection with one that loses
            // nothing.
            connection.Loses = random;
            for (int i = 0; i < 8; i++)
                DoSomething();
            connection.Loses = null;
            story.Tell("the connection is good");
            try
            {
                // Lives taken from letters are counted as carrots. The waiting screen must also be
                // gone, as a request that never ends would leave the amounts right but the player
                // stuck.
                game.WaitFor(() => Coins == Expected && GameHost.Owned(SoftCurrencyType.Carrot) == carrots + tally.Lives && !game.IsOpen("WaitBackground"));
            }
            catch (TimeoutException)
            {
                string coinsProblem = $"{Coins} coins, not {Expected}",
                    carrotsProblem = $"{GameHost.Owned(SoftCurrencyType.Carrot)} carrots, not {carrots + tally.Lives}";
                Assert.Fail($"{coinsProblem}; {carrotsProblem}; or the game still waits for a response\n{story}");
            }
        }
        Assert.True(game.Errors.Count == 0, $"{string.Join('\n', game.Errors)}\n{story}");
        Assert.True(HasMuchHappened(), $"too little has happened\n{story}");

        bool HasMuchHappened() => tally.Helps + tally.Clans + tally.Lives > 2;
    }

    public override void Dispose()
    {
        // The game is still null if its start has failed, in spite of the declaration.
        game?.Dispose();
        base.Dispose();
    }

    void DoSomething()
    {
        // A case whose condition fails falls through to the default, so a 1 drawn while the player
        // is in a clan opens the chat and helps, as 9 to 11 do.
        switch (random.Next(12))
        {
            case 0 when Me.Profile.clantag == "":
                story.Tell("found");
                var clan = new ClanInfoS { name = $"Moles {random.Next(100)}" };
                ClanActions.Instance.StartFounding(clan);
                ClanActions.Instance.StartFounding(clan);
                break;
            case 1 or 2 when Me.Profile.clantag == "":
                story.Tell("join");
                Me.Rename("Zoë");
                ClanActions.Instance.Join(new() { clantag = "CLOVER" });
                ClanActions.Instance.Join(new() { clantag = "CLOVER" });
                break;
            case 3 when Me.Profile.clantag != "":
                story.Tell("leave");
                ClanActions.Instance.Leave();
                // The question needs a moment to open; Tap does nothing if it finds no button.
                game.Step(1);
                Tap("Button.Yes");
                break;
            case 4:
                story.Tell("kill");
                // The connection is cut before the data is copied, so no answer reaches the old
                // game that the copy would lack.
                connection.IsCut = true;
                data = CopyAfterKill(data);
                game.Dispose();
                Start();
                break;
            case 5:
                story.Tell("hours pass");
                clock.Now += TimeSpan.FromHours(random.Next(1, 9));
                break;
            case 6:
                SendGift();
                break;
            case 7 or 8:
                story.Tell("post");
                MessagesManager.Instance.Fetch();
                Wait();
                // ToList fixes the choice before Take runs, so a change of Entries cannot disturb
                // the enumeration.
                MessagesManager.Instance.Take(MessagesManager.Instance.Entries.Where(entry => entry.HasNoLetter && !entry.IsInSave).ToList(), _ => { });
                break;
            default:
                if (!game.IsOpen("MyClanPopup"))
                    UIMainController.Open<UIMyClanPopup>();
                Wait();
                Tap("clan.chat.help");
                break;
        }
        // In one of three cases the next action follows at once, while requests of this one may
        // still be open.
        if (random.Next(3) > 0)
            Wait();
    }

    void Tap(string name)
    {
        if (game.Find(name)?.GetInParents<Button>() is not { } button)
            return;
        story.Tell(name);
        button.Click();
        button.Click();
    }

    void Wait()
    {
        // Next(60) gives 0 to 59. The condition counts down its own calls, and with 0 it holds at
        // the first check.
        int frames = random.Next(60);
        game.WaitFor(() => frames-- <= 0);
    }

    void Start()
    {
        game = GameHost.StartOnMap(data, prepare: () =>
        {
            UseServer(connection = new(tally));
            ResourceManager.GetGameSettings().ClanOpenMatch3Level = 0;
        });
        game.WaitFor(() => GameServer.Instance.IsOnline);
    }

    /// <summary>Counts what the server has done, whether or not its response reaches the game.</summary>
    sealed class Tally
    {
        /// <summary>
        /// Written under a lock by the requests, but read without one by the test, hence volatile.
        /// </summary>
        public volatile int Clans,
            Helps,
            Lives;
    }

    sealed class LossyConnection(Tally tally) : DelegatingHandler(new SocketsHttpHandler())
    {
        public volatile Random? Loses;
        public volatile bool IsCut;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            string path = request.RequestUri!.AbsolutePath.Split('/')[^1];
            // Other requests get through unless the connection is cut, so the login is not subject
            // to random losses.
            bool mayLose = path.StartsWith("social.") || path.StartsWith("mails.");
            if (IsCut || (mayLose && Happens()))
                throw new HttpRequestException("the request was lost");
            // A killed game cancels its requests, but what the server still does must be counted.
            var answer = await base.SendAsync(request, CancellationToken.None);
            if (path is "social.clancreate" or "social.postclansendlife" or "mails.acceptlifeorliferequest")
            {
                // Reading the content as a string buffers it, so the game can still read the same
                // response afterwards.
                var said = JsonNode.Parse(await answer.Content.ReadAsStringAsync(CancellationToken.None))!;
                if ((string)said["status"]! == "ok")
                    lock (tally)
                    {
                        if (path == "social.clancreate")
                            tally.Clans++;
                        else if (path == "social.postclansendlife")
                            tally.Helps++;
                        else
                            tally.Lives += said["data"]!.AsArray().Count;
                    }
            }
            // The server has acted and the tally has counted it, but the game is not told. IsCut
            // is read again because the kill may have come during the request.
            if (IsCut || (mayLose && Happens()))
                throw new HttpRequestException("the response was lost");
            return answer;
        }

        bool Happens()
        {
            if (Loses is not { } chance)
                return false;
            // Requests may run at the same time and Random is not thread-safe, so they draw in
            // turn. One draw in five loses the message.
            lock (chance)
                return chance.Next(5) == 0;
        }
    }
}
