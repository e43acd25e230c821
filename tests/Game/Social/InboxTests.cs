/*
 * Plays through the inbox as a player would, with the game running against a test server, and
 * checks what the player, the save and the server each end up with. A test usually calls Start,
 * puts letters on the server with SendLetters, Follow or SQL, and steps the game by 300 so that it
 * fetches them. It then taps controls by name and waits for a condition, because answers arrive
 * while the game is stepping. Tests about failures change the shared connection while the game
 * runs, to cut it, hold an answer back or lose one.
 */
using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Players;
using Hopreel.Phone;
using Hopreel.Tests.Game.Core.Content;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

/// <summary>The inbox, with letters that the game server keeps. Each letter from a friend contains a life and a carrot.</summary>
public sealed class InboxTests : OnlineGameTest
{
    /// <summary>
    /// Start hands this object to the server setup, so a change to it affects the running game at
    /// once. Loses and Holds take the name of a request, and the tests write "nothing", which
    /// matches no request, to switch them off again. IsCut blocks traffic until it is set back to
    /// false.
    /// </summary>
    readonly ResponseLosingConnection connection = new();

    /// <summary>
    /// Looked up at each use, so no test keeps an instance from before the game was started.
    /// </summary>
    static MessagesManager Messages => MessagesManager.Instance;

    /// <summary>
    /// Carrots gained during the test, as the player starts with 50: owning 65 gives 15 here.
    /// </summary>
    static int Carrots => GameHost.Owned(SoftCurrencyType.Carrot) - 50;

    GameHost Start()
    {
        // The connection has to be in place before the game starts, so it is set up in the prepare
        // step.
        var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection));
        // Waits until the server knows the new player's 1000 coins, so that letters are sent only
        // to a player it has stored.
        game.WaitFor(() => CoinsOnServer() == 1000);
        return game;
    }

    void SendLetters(int count)
    {
        // Each letter comes from a different friend, "friend 0", "friend 1" and so on. Result and
        // Wait block, so all letters are on the server when the method returns, and a failed
        // request throws here.
        for (int i = 0; i < count; i++)
            Post("mails.sendorrequestlife", $$"""{"to":["{{AppUtils.GetUserTag()}}"],"msgtype":1}""", LogIn($"friend {i}").Result.Session).Wait();
    }

    /// <summary>
    /// The number of letters must be the whole count that the inbox will reach: with other messages
    /// already waiting, the exact comparison below would never become true.
    /// </summary>
    void Open(GameHost game, int letters)
    {
        SendLetters(letters);
        // The server is asked for news every few minutes.
        game.App.Step(300);
        game.WaitFor(() => Messages.Count == letters).Step();
        game.Choose("Inbox");
        game.WaitFor(() => game.Find("Inbox.Take") != null);
    }

    /// <summary>
    /// With all hearts full, no life can be used. Three letters therefore give 3 carrots at once,
    /// and their lives stay as one stacked entry with a count of 3.
    /// </summary>
    [Theory, InlineData("Inbox.Take", 1, 1), InlineData("Inbox.TakeAll", 3, 3)]
    public void A_double_tap_takes_each_letter_once_and_lives_over_the_maximum_stay_in_the_inbox(string button, int letters, int kept)
    {
        using var game = Start();
        Open(game, letters);
        // The position is taken before the first tap, because that tap may remove the button. The
        // second tap then lands on the same spot, whatever is there by now.
        var place = Host.Middle(game.Find(button)!);
        game.TapAt(place).TapAt(place);
        game.WaitFor(() => Carrots == letters && Messages.Entries is [{ IsInSave: true } lives] && lives.Count == kept).Step(2);
        // The kept lives are still listed in Entries, but Count is 0, so entries in the save do
        // not add to it.
        Assert.Equal((letters, 5, 0), (Carrots, GameHost.Game.GetHearts(), Messages.Count));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_button_for_all_messages_offers_to_take_them_only_if_one_brings_a_gift_that_the_player_has_room_for()
    {
        using var game = Start();
        // Gives the inbox a life pack that cannot be used while the hearts are full. The mail
        // below has no attachments, so neither entry is a reason to offer "Take all" yet.
        RequestsManager.Instance.AddRequest(RequestsManager.LifePack);
        RunSql($"INSERT INTO mail (sender, receiver, source, type, attachments, time) VALUES ('A', '{AppUtils.GetUserTag()}', 'friendlist', 0, '', 0)");
        game.App.Step(300);
        game.WaitFor(() => Messages.Entries.Count == 2).Step();
        game.Choose("Inbox").WaitFor(() => game.Find("Inbox.TakeAll") != null);
        var button = game.Find<KitSmallButton>("Inbox.TakeAll");
        Assert.Equal("Send to all", button.Word.Text);
        // Makes room for one life, which alone must change the word on the button.
        GameHost.Game.RemoveOneHeart();
        game.Step();
        Assert.Equal("Take all", button.Word.Text);
    }

    [Fact]
    public void After_a_change_of_account_the_inbox_shows_no_letter_until_the_server_has_answered()
    {
        using var game = Start();
        Open(game, letters: 2);
        var late = new TaskCompletionSource();
        connection.Holds = ("mails.fetchlist", late.Task);
        _ = Messages.Fetch();
        game.WaitFor(() => connection.IsHolding);
        // Only the request that is already waiting stays held; later fetches get through, so the
        // new account can load its own letters.
        connection.Holds = ("nothing", Task.CompletedTask);
        // Null means that the reset has not happened yet, which 0 could not tell apart from an
        // empty inbox.
        int? shown = null;
        // Counts inside the event, before an answer for the new account can fill the list.
        GameHost.Game.OnSoftReset += () => shown = Messages.Entries.Count;
        GameServer.SwitchToSave(FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}"));
        game.WaitFor(() => shown != null);
        Assert.Equal(0, shown);
        // This response was for the earlier player.
        connection.IsCut = true;
        late.SetResult();
        game.WaitForResponses();
        Assert.Empty(Messages.Entries);
        connection.IsCut = false;
        game.WaitFor(() => Messages.Entries.Count == 2);
    }

    [Fact]
    public void A_friend_request_stays_in_the_inbox_until_the_sender_withdraws_it()
    {
        using var game = Start();
        string friend = "";
        // Request, withdrawal and a second request, so that an earlier withdrawal is shown not to
        // block a new request.
        foreach (bool isFriend in (bool[])[true, false, true])
        {
            friend = Follow(isFriend);
            // A withdrawn request disappears with the next regular check.
            if (!isFriend)
                game.App.Step(300);
            game.WaitFor(() => Messages.Entries.Any(entry => entry.Type == RequestInfo.RequestType.Friendship) == isFriend);
        }
        // Taking all gifts does not accept the friend request.
        SendLetters(2);
        game.App.Step(300);
        game.Choose("Inbox").WaitFor(() => game.Find("Inbox.MeToo") != null && game.Find("Inbox.TakeAll") != null);
        game.Choose("Inbox.TakeAll").WaitFor(() => Carrots == 2).WaitForResponses();
        game.Choose("Inbox.MeToo").Choose("Inbox.Friends").WaitFor(() => game.Find(friend)?.Find("Ask") is { IsActiveInTree: true });
        Assert.Equal(2, Carrots);
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Accepting_a_friend_request_announces_a_new_friend_unless_the_sender_has_withdrawn_it(bool isWithdrawn)
    {
        using var game = Start();
        Follow(true);
        game.App.Step(300);
        game.Choose("Inbox").WaitFor(() => game.Find("Inbox.MeToo") != null);
        // The game is not stepped in between, so the button is still on screen and the request is
        // gone only on the server.
        if (isWithdrawn)
            Follow(false);
        game.Choose("Inbox.MeToo").WaitForResponses();
        Assert.Equal(!isWithdrawn, game.IsOpen("InformationTextPopup"));
    }

    [Fact]
    public void A_life_that_did_not_reach_the_server_does_not_count_as_sent_and_can_be_sent_again()
    {
        using var game = Start();
        var friend = LogInFriend();
        connection.IsCut = true;
        Messages.SendLives([new() { usertag = friend.Tag }]);
        game.WaitFor(() => game.IsOpen("LostConnection"));
        Assert.False(Messages.HasSentToday(friend.Tag, isLife: true));
        connection.IsCut = false;
        // Accept in the lost connection dialog sends the life again. The server must list exactly
        // one letter, so the failed attempt left none behind.
        game.Choose("Accept").WaitFor(() => CountLetters(friend) == 1);
        Assert.True(Messages.HasSentToday(friend.Tag, isLife: true));
    }

    Login LogInFriend() => LogIn("friend").Result;

    /// <summary>
    /// Asks the server as that player, so it shows what has really arrived and not what the game
    /// believes it sent.
    /// </summary>
    int CountLetters(Login player) => Post("mails.fetchlist", login: player.Session).Result["data"]!.AsArray().Count;

    /// <summary>Another player adds the player as a friend, or removes them. Returns the other player's tag.</summary>
    string Follow(bool follows) =>
        (string)
            Post(
                "social.followsomeone",
                $$"""{"someonetag":["{{AppUtils.GetUserTag()}}"],"action":"{{(follows ? "follow" : "unfollow")}}"}""",
                LogIn("friend").Result.Session
            ).Result["data"]!["usertag"]!;

    [Fact]
    public void A_letter_that_arrives_after_another_was_taken_is_counted_too()
    {
        using var game = Start();
        Open(game, 1);
        game.Tap("Inbox.Take");
        game.WaitFor(() => Carrots == 1).Choose("Close");
        SendGift();
        game.App.Step(300);
        // The count must be 1 for the new letter alone, without the one that was taken.
        game.WaitFor(() => Messages.ReceivedCount == 1);
    }

    [Fact]
    public void A_gift_is_given_exactly_once_even_if_the_response_is_lost()
    {
        using var game = Start();
        Open(game, 1);
        // The server carries out the request but the game never hears of it, so the retry asks for
        // a gift that was already handed out.
        connection.Loses = "mails.acceptlifeorliferequest";
        game.Tap("Inbox.Take");
        game.WaitFor(() => game.IsOpen("LostConnection"));
        connection.Loses = "nothing";
        game.Choose("Accept").WaitFor(() => Carrots == 1);
        game.App.Step(300);
        // Waits for a fresh list and a few more steps, so that a second carrot would have time to
        // show up before the final check.
        game.WaitFor(() => Messages.Entries.All(entry => entry.IsInSave)).Step(3);
        Assert.Equal(1, Carrots);
    }

    [Fact]
    public void A_late_inbox_response_does_not_bring_back_a_letter_that_was_taken()
    {
        using var game = Start();
        Open(game, 1);
        var release = new TaskCompletionSource();
        connection.Holds = ("mails.fetchlist", release.Task);
        var late = Messages.Fetch();
        game.WaitFor(() => connection.IsHolding);
        connection.Holds = ("nothing", Task.CompletedTask);
        // The letter is taken while an older list request is still waiting for its answer.
        game.Choose("Inbox.Take").WaitFor(() => Carrots == 1 && Messages.ReceivedCount == 0);
        // Checked at each change, because the game soon loads the letters again, and that would remove the letter.
        bool isBack = false;
        Messages.Changed += () => isBack |= Messages.ReceivedCount > 0;
        release.SetResult();
        game.WaitForResponses();
        Assert.False(isBack);
    }

    [Fact]
    public void A_letter_from_the_fair_gives_exactly_the_gifts_that_it_shows()
    {
        // The date must be set before the start, because the letter is expected as soon as the
        // game runs.
        clock.Now = new(2030, 12, 24, 12, 0, 0, TimeSpan.Zero);
        using var game = Start();
        game.WaitFor(() => Messages.Count == 1).Step();
        game.Choose("Inbox").WaitFor(() => game.Find("Inbox.Read") != null);
        game.Tap("Inbox.Read");
        // Taps a second time, unless the response has already removed the button.
        if (game.Find("Inbox.Read") is { } waiting)
            game.Tap(waiting);
        game.WaitFor(() => game.IsOpen("MailPopup")).Step(2);
        Assert.Contains(App.Root.GetAllInChildren<Label>(), label => label.Text == Goods.InfiniteLives.FormatAmount(3600));
        game.Tap("Post.Take").Step(3);
        // The letter adds 1500 coins to 1000 and 15 carrots to 50. Double gifts would give 4000
        // and 80.
        Assert.Equal((2500, 65, false), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots(), game.IsOpen("MailPopup")));
        // The 3600 seconds are already running down, so up to 10 may have passed.
        Assert.InRange(GameHost.Game.GetInfinityLivesTimeLeft(), 3590, 3600);
    }

    [Fact]
    public void A_letter_can_still_be_read_if_the_response_that_took_its_gifts_was_lost()
    {
        clock.Now = new(2030, 12, 24, 12, 0, 0, TimeSpan.Zero);
        using var game = Start();
        game.WaitFor(() => Messages.Count == 1).Step();
        game.Choose("Inbox").WaitFor(() => game.Find("Inbox.Read") != null);
        connection.Loses = "mails.acceptlifeorliferequest";
        game.Choose("Inbox.Read");
        // The list of letters may show this one as taken before the game notices that the response is lost.
        _ = Messages.Fetch();
        game.WaitFor(() => game.IsOpen("LostConnection"));
        connection.Loses = "nothing";
        game.Choose("Accept").WaitFor(() => Carrots == 15 && game.IsOpen("MailPopup")).Step(1);
        game.Choose("Post.Take").Step(3);
        Assert.Equal((2500, 15, 0), (GameHost.Game.GetCoins(), Carrots, Messages.Count));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void An_inbox_without_a_connection_does_not_claim_to_be_empty_when_a_heart_is_used()
    {
        using var game = Start();
        connection.IsCut = true;
        game.Choose("Inbox").WaitFor(() => game.Find("LostConnectionPopup.TryAgain") != null);
        // A change in hearts updates the inbox, and that update must not replace the offer to try
        // again with an empty list.
        GameHost.Game.RemoveOneHeart();
        game.Step(1);
        Assert.NotNull(game.Find("LostConnectionPopup.TryAgain"));
        connection.IsCut = false;
        game.Choose("LostConnectionPopup.TryAgain").WaitFor(() => game.Find("LostConnectionPopup.TryAgain") == null);
        Assert.Empty(game.Errors);
    }

    // Operators send letters with new texts, and the texts come with a content bundle.
    [Fact]
    public void A_letter_whose_text_is_still_being_downloaded_appears_as_soon_as_the_text_is_there()
    {
        using var game = Start();
        RunSql($"INSERT INTO mail (sender, receiver, source, type, attachments, time) VALUES ('Spring 2030', '{AppUtils.GetUserTag()}', 'admin', 4, '', 0)");
        game.App.Step(300);
        // This is the server's own list, which already holds the letter, while the inbox must
        // still leave it out.
        game.WaitFor(() => GameServer.Instance.Messages.Count == 1).Step(1);
        game.WaitForResponses().Step(1);
        Assert.Equal(0, Messages.Count);
        const string texts = """<texts><entry name="Mails.Spring.LetterText">Spring!</entry></texts>""";
        AssetBundlesLoader.Instance.AddLoadedBundle("spring", Bundles.Of(("texts/en_language_all.xml", texts)));
        game.WaitFor(() => Messages.Count == 1);
    }

    [Fact]
    public void A_letter_that_failed_to_open_twice_is_listed_once()
    {
        clock.Now = new(2030, 12, 24, 12, 0, 0, TimeSpan.Zero);
        using var game = Start();
        game.WaitFor(() => Messages.Count == 1).Step();
        game.Choose("Inbox").WaitFor(() => game.Find("Inbox.Read") != null);
        // The first request does not reach the server, so the game then loads the letter again.
        connection.IsCut = true;
        FailToOpen();
        connection.IsCut = false;
        var before = Messages.Entries[0];
        // A new object in the list shows that the letter was loaded again, so the second failure
        // concerns a fresh entry.
        game.WaitFor(() => !ReferenceEquals(Messages.Entries[0], before));
        // The server processes the second request and no longer lists the letter, but the response is lost.
        connection.Loses = "mails.acceptlifeorliferequest";
        FailToOpen();
        var loading = GameServer.Instance.RequestMailList();
        game.WaitFor(() => loading.IsDone);
        // Shows that the server has dropped the letter, so the one counted below is kept by the
        // game itself.
        Assert.Empty(loading.Result!);
        _ = Messages.Fetch();
        game.WaitForResponses().Step(1);
        Assert.Equal(1, Messages.Count);

        // Escape closes the dialog without a retry, unlike Accept in the other tests.
        void FailToOpen() => game.Choose("Inbox.Read").WaitFor(() => game.IsOpen("LostConnection")).Step(1).Press(Key.Escape).Step(1);
    }

    [Fact]
    public void Each_friend_can_be_asked_for_a_life_and_sent_one_once_a_day()
    {
        using var game = Start();
        Device.SocialNetwork.LogIn(new("77", "of Maple", "Maple"));
        int friends = 0;
        WaitForAnswer(() => friends == 5, () => GameServer.Instance.RequestTavFriendList().OnSuccess(answer => friends = answer.arrfriendinfo.Count));
        UIInboxPopup.OpenFriends();
        game.WaitFor(() => game.Find("Send") != null);
        // One friend gets a life alone first, so "Inbox.SendAll" must skip that friend.
        game.Step(1).Tap("Send").Tap("Inbox.AskAll").Tap("Inbox.SendAll").Step();
        Assert.False(
            game.Find("Inbox.SendAll")!.IsInteractableInTree || game.Find("Inbox.AskAll")!.IsInteractableInTree || game.Find("Ask")!.IsInteractableInTree
        );
        var sent = new List<LifeSent>();
        // Five friends with one request and one life each make 10. A second life to the first
        // friend would make 11, and the wait would never end.
        WaitForAnswer(() => sent.Count == 10, () => GameServer.Instance.RequestLifeSentToday().OnSuccess(answer => sent = answer));
        Assert.Equal(5, sent.Count(life => life.msgtype == 0));

        // Asks again at each round, since an answer may be older than the change it waits for. The
        // condition is checked after half a second of game time.
        void WaitForAnswer(Func<bool> condition, Action ask) =>
            game.WaitFor(() =>
            {
                if (!condition())
                    ask();
                game.Step(.5f);
                return condition();
            });
    }

    [Fact]
    public void The_sender_of_a_letter_can_be_added_as_a_friend()
    {
        using var game = Start();
        Open(game, 1);
        game.Choose("Face").WaitFor(() => game.Find("Profile.Befriend") != null);
        game.Choose("Profile.Befriend").WaitFor(() => game.Find("Profile.Part") != null);
        game.Choose("Close").Choose("Inbox.Friends").WaitFor(() => game.Find("Send") != null);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Every_letter_has_a_text_a_writer_with_pictures_and_known_gifts()
    {
        // Needs no server, only the texts and pictures that are loaded with the game.
        using var game = GameHost.StartOnMap();
        var serverLetters = FieldJson.Read<List<ServerLetter>>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "letters-shipped.json")));
        Assert.All(Mails.All.Keys, key => Assert.NotNull(Mails.GetMail(key)));
        Assert.All(serverLetters, letter => Assert.True(Language.Has($"Mails.{letter.id}.LetterText") && letter.gifts.Count > 0));
        // Writers from the game's own letters and from the server's are checked together, each
        // once.
        Assert.All(Mails.All.Values.Select(letter => letter.writer).Concat(serverLetters.Select(letter => letter.writer)).Distinct(), writer =>
            Assert.True(App.Art.Has($"mail/{writer}") && App.Art.Has($"mail/{writer}-hand") && Language.Has($"Mails.Writer.{writer}"))
        );
    }

    /// <summary>
    /// Holds only the parts of a shipped letter that the test checks. The field names are the keys
    /// in the JSON, so renaming one breaks the reading.
    /// </summary>
    sealed class ServerLetter
    {
        public string id = "",
            writer = "";
        public List<Gift> gifts = [];
    }
}
