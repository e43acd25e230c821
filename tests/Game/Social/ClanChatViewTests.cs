/*
 * Tests the clan chat on screen: helping with lives, opening gifts, asking for lives, the scroll
 * position and the parsing of messages. The constructor lets a friend found a clan directly on the
 * server, and Start then brings the player's game online and into that clan. From there Ask and
 * HelpElsewhere act as other players, while the test taps buttons and waits until Says finds the
 * expected text. The connection field belongs to the game started last, so losses and holds must
 * be set after Start.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Mail;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class ClanChatViewTests : OnlineGameTest
{
    readonly Login friend;
    readonly string clan;
    ResponseLosingConnection connection = new();

    public ClanChatViewTests()
    {
        // A constructor cannot await, so the login blocks. The clan exists before a test starts
        // its game.
        friend = LogIn("friend").Result;
        clan = (string)Ask("social.clancreate", """{"claninfo":{"name":"Moles"}}""")["clantag"]!;
    }

    [Fact]
    public void Helping_and_clan_gifts_pay_once_despite_lost_responses_double_taps_and_restarts()
    {
        using (var game = Start())
        {
            // The friend asks for five lives, which the chat shows as 0/5.
            Ask("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""");
            game.Choose("Tab.Clan").WaitFor(() => Says("0/5"));
            int coins = GameHost.Owned(SoftCurrencyType.Coins);

            // The first response is lost, so the game cannot know whether the help counted.
            connection.Loses = "sendlife";
            game.Tap("clan.chat.help");
            game.WaitFor(() => game.IsOpen("LostConnection"));
            connection.Loses = "nothing";
            // Accept repeats the request. Whether or not the first one counted, the result must be
            // one life and one payment of 200 coins.
            game.Choose("Accept").WaitFor(() => Says("1/5") && GameHost.Owned(SoftCurrencyType.Coins) > coins);
            Assert.Equal(coins + 200, GameHost.Owned(SoftCurrencyType.Coins));
            game.Choose("clan.people").WaitForResponses();
            Assert.True(Says(Language.Get("clan.weekhelps", 1)));
            game.Choose("clan.chat");

            // The player can still ask the same member for a life, and send them one from the inbox.
            MessagesManager.Instance.LoadSentToday();
            game.WaitForResponses();
            Assert.False(MessagesManager.Instance.HasSentToday(friend.Tag, isLife: false) || MessagesManager.Instance.HasSentToday(friend.Tag, isLife: true));

            // A gift that arrives while the chat is open appears by itself.
            const string bought = """{"iapData":{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":1}]}}}""";
            // The gift comes from the friend's saved purchases: the server is sent a state that
            // contains one team_gift.
            Ask("state.save", $$"""{"previous":0,"state":{{bought}}}""");
            game.WaitFor(() => game.Find("clan.chat.open") != null);
            var open = game.Find<Button>("clan.chat.open");
            // The button was fetched beforehand, so both clicks reach it even if the first one
            // hides it. The cut connection then forces a repetition.
            connection.IsCut = true;
            open.Click();
            open.Click();
            game.WaitFor(() => game.IsOpen("LostConnection"));
            connection.IsCut = false;
            game.Choose("Accept");
            game.WaitFor(() => game.Find("clan.chat.open") == null);
            // 200 coins for the help and 2000 for the gift make 2200.
            Assert.Equal(coins + 2200, GameHost.Owned(SoftCurrencyType.Coins));
            // A second payment would have shown after three seconds, and by then GetCoins must
            // agree with the owned amount.
            game.Step(3);
            Assert.Equal(coins + 2200, GameHost.Game.GetCoins());
        }
        using var again = Start();
        again.Choose("Tab.Clan").WaitFor(() => Says("1/5"));
        again.Tap("clan.chat.done").Step(.3f);
        Assert.True(Says(Language.Get("clan.chat.helped")));
    }

    [Fact]
    public void Helping_with_a_request_that_is_already_fulfilled_shows_a_message_and_pays_nothing()
    {
        using var game = Start();
        // The new request is the last message in the response. Its timestamp is what helpers name
        // to say which request they mean.
        string request = (string)Ask("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""")["arrclanchatmsg"]!.AsArray().Last()!["timestamp"]!;
        game.Choose("Tab.Clan").WaitFor(() => Says("0/5"));
        int coins = GameHost.Owned(SoftCurrencyType.Coins);
        // Five helpers fill the request on the server while the game still shows its help button.
        for (int i = 0; i < 5; i++)
            HelpElsewhere($"other {i}", request);
        game.Tap("clan.chat.help");
        game.WaitFor(() => Says(Language.Get("clan.chat.over")) && game.Find("clan.chat.help") == null);
        // A refusal is an answer, so the window for lost connections, which offers a repetition,
        // must stay closed.
        Assert.Equal((coins, false), (GameHost.Owned(SoftCurrencyType.Coins), game.IsOpen("LostConnection")));
    }

    [Fact]
    public void Lives_can_be_requested_again_four_hours_after_the_server_accepted_the_last_request()
    {
        using (var game = Start())
        {
            game.Choose("Tab.Clan").WaitFor(() => game.Find("clan.chat.ask") != null);
            connection.IsCut = true;
            game.Tap("clan.chat.ask");
            game.WaitFor(() => game.IsOpen("LostConnection")).Step(1);
            // The player closes the message, and taps the same button again.
            game.Press(Key.Escape).Step(1).Tap("clan.chat.ask");
            game.WaitFor(() => game.IsOpen("LostConnection"));
            connection.IsCut = false;
            game.Choose("Accept").WaitFor(() => Says("0/5"));
            // The wait runs from the accepted request, not from the two failed ones. The prefix
            // 03:59:5 covers the first ten seconds after the full four hours.
            Assert.True(Says("03:59:5") || Says("04:00:00"));
        }
        using var again = Start();
        again.Choose("Tab.Clan").WaitFor(() => Says("0/5"));
        Assert.Null(again.Find("clan.chat.ask"));
        clock.Now += TimeSpan.FromHours(4);
        again.WaitFor(() => again.Find("clan.chat.ask") != null);
    }

    [Fact]
    public void Lives_can_be_requested_only_after_unlimited_lives_have_ended()
    {
        using var game = Start();
        GameHost.Game.UseInfinityLives(60);
        // The 60 are seconds: the countdown reads 00:5x, and a minute later the player may ask.
        game.Choose("Tab.Clan").WaitFor(() => Says("00:5"));
        Assert.Null(game.Find("clan.chat.ask"));
        clock.Now += TimeSpan.FromMinutes(1);
        game.Skip(TimeSpan.FromMinutes(1));
        game.WaitFor(() => game.Find("clan.chat.ask") != null);
    }

    [Fact]
    public void A_late_response_does_not_remove_newer_chat_messages()
    {
        using var game = Start();
        Ask("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""");
        game.Choose("Tab.Clan").WaitFor(() => Requests() == 1);
        var release = new TaskCompletionSource();
        // The held response was made when the chat had one request. It is released after the
        // player's own request is shown, so applying it as the newest state would remove that one.
        connection.Holds = ("requestclanchatmsg", release.Task);
        game.WaitFor(() => connection.IsHolding).Choose("clan.chat.ask").WaitFor(() => Requests() == 2);
        release.SetResult();
        game.WaitForResponses().Step(1);
        Assert.Equal(2, Requests());
        Assert.Empty(game.Errors);

        static int Requests() => App.Root.GetAllInChildren<Label>().Count(label => label.IsActiveInTree && label.Text.Contains("0/5"));
    }

    [Fact]
    public void The_chat_opens_at_the_oldest_unopened_gift_and_otherwise_at_the_newest_message()
    {
        using var game = Start();
        PostRequests(first: 1, last: 20);
        game.Choose("Tab.Clan").WaitFor(() => Says("0/20")).Choose("Tab.Map").Step(1);

        PostRequests(first: 21, last: 60);
        // A request for 99 lives is read as a gift, so messages 30 and 45 become unopened gifts
        // among the new ones.
        RunSql("UPDATE message SET request = 99 WHERE request IN (30, 45)");
        game.Choose("Tab.Clan").WaitFor(() => game.Find("clan.chat.open") != null).WaitForResponses();
        // Gift 30 is the oldest, so its neighbours 29 and 31 are in view, and the newest message,
        // 60, is not.
        Assert.True(Says("0/29") && Says("0/31") && !Says("0/60"));

        // Members ask for different numbers of lives, so that the requests can be told apart.
        void PostRequests(int first, int last) =>
            RunSql(
                $"""
                WITH RECURSIVE number(i) AS (SELECT {first} UNION ALL SELECT i + 1 FROM number WHERE i < {last})
                INSERT INTO message (clan, time, player, request) SELECT '{clan}', {clock.Now.ToUnixTimeMilliseconds()} + i, '{friend.Tag}', i FROM number
                """
            );
    }

    /// <summary>
    /// Fields are separated by @@ and names from values by @;. Of two values for request the first
    /// counts, so the first case reads 2/5 despite the later 99. A received without a value counts
    /// as 0, but a request that is not a number makes the message unreadable.
    /// </summary>
    [Theory]
    [InlineData("type@;1@@request@;5@@received@;2@@request@;99", "2/5")]
    [InlineData("type@;1@@request@;99@@received@;0", "gift")]
    [InlineData("type@;0@@request@;99", "gift")]
    [InlineData("type@;1@@request@;5@@received", "0/5")]
    [InlineData("type@;1@@request@;many", null)]
    [InlineData("type@;2", null)]
    [InlineData("@@@;@@;@@@", null)]
    [InlineData("", null)]
    public void Chat_messages_are_parsed_and_malformed_ones_ignored(string content, string? read)
    {
        var message = new ClanChatMsgS { msgcontent = content }.Read();
        Assert.Equal(
            read,
            message switch
            {
                ClanChatMsgRequestLife request => $"{request.received}/{request.request}",
                ClanChatMsgGift => "gift",
                _ => null,
            }
        );
    }

    /// <summary>Starts the game on the map and makes the player a member of the clan.</summary>
    GameHost Start()
    {
        var game = GameHost.StartOnMap(folder, prepare: () =>
        {
            // The new connection is in place before the game runs, and clans open at level 0, so a
            // new player can enter.
            UseServer(connection = new());
            ResourceManager.GetGameSettings().ClanOpenMatch3Level = 0;
        });
        game.WaitFor(() => GameServer.Instance.IsOnline);
        var joining = GameServer.Instance.PostJoinOrLeftClan(clan, join: true);
        game.WaitFor(() => joining.IsDone);
        return game;
    }

    void HelpElsewhere(string device, string request)
    {
        // Each device name logs in as a separate player, who has to join the clan before helping.
        var other = LogIn(device).Result;
        Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", other);
        Ask("social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{request}}"}""", other);
    }

    /// <summary>
    /// Blocks until the server has answered, so the next step of a test can rely on the change.
    /// Without a player it acts as the friend.
    /// </summary>
    JsonNode Ask(string path, string body, Login? player = null) => Post(path, body, (player ?? friend).Session).Result["data"]!;

    /// <summary>
    /// Finds part of a label's text, so 0/5 would also match 0/50. Hidden labels do not count.
    /// </summary>
    static bool Says(string text) => App.Root.GetAllInChildren<Label>().Any(label => label.IsActiveInTree && label.Text.Contains(text));
}
