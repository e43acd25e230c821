/*
 * Runs the real game client, mostly against a local game server, and checks that granted gifts
 * reach the right save once, whichever window, account, server or computer is involved. A test
 * sends letters or rewards invitations through plain server calls, lets the client request and
 * apply the grants, then compares the carrots or coins owned with an exact total. Waits usually
 * accept the expected total or more, so that a doubled gift fails in the assertion after them. The
 * last test plays random steps on two computers that share one account, and relies on the fields
 * and helpers below for the state of both.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Social.Mail;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Net;

/// <summary>Gifts that the game server grants. Each letter from a friend contains a life and a carrot.</summary>
public sealed class GrantTests : OnlineGameTest
{
    readonly Story story = new();
    /// <summary>
    /// Save folder of each computer, indexed like games. An entry changes when a kill or a restored
    /// save moves that computer to another folder.
    /// </summary>
    readonly string[] data = ["", ""];
    /// <summary>
    /// The running game of each computer, or null while it is not running. Start fills an entry,
    /// and Quit or a simulated kill clears it.
    /// </summary>
    readonly GameHost?[] games = new GameHost?[2];
    Random random = new(1);
    /// <summary>
    /// Number of letters sent so far, which is also the number of the latest letter, because
    /// SendLetter increments it first.
    /// </summary>
    int letters;

    /// <summary>
    /// Carrots gained beyond the 50 that a new save holds, so one opened letter makes this 1 while
    /// the game itself shows 51. It reads the current game, so with two games running the right one
    /// must be current.
    /// </summary>
    static int Carrots => GameHost.Owned(SoftCurrencyType.Carrot) - 50;

    public override void Dispose()
    {
        // Games still open after a failed assertion are closed here, before the base class cleans
        // up. Entries cleared by Quit are null and are not disposed twice.
        foreach (var game in games)
            game?.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData("")]
    [InlineData("OpenGiftBoxPopup")]
    [InlineData("PostPopup")]
    public void A_gift_is_shown_by_the_code_that_requested_it_or_else_in_the_post_window(string window)
    {
        data[0] = folder;
        var game = Start(0, new() { IsWell = true });
        // A new save has 1000 coins, so this waits until the server has received it.
        game.WaitFor(() => CoinsOnServer() == 1000);
        SendLetter();
        var request = GameServer.Instance.PostAcceptMailAttachments(1);
        game.WaitFor(() => request.IsDone);
        // With no window named, the test itself plays the part of the requesting code: it fetches
        // the rewards and shows them. In the "PostPopup" case nobody claims them, and the post
        // window must open by itself.
        if (window == "")
            foreach (var reward in Grants.Instance.Fetch("mail"))
                UIAnimationAssistant.main.Fly(reward);
        if (window == "OpenGiftBoxPopup")
            Grants.Instance.OpenBox("mail");
        game.Step(2);
        // Both flags are compared at once, so the case without a window also proves that neither
        // opened.
        Assert.Equal((window == "OpenGiftBoxPopup", window == "PostPopup"), (game.IsOpen("OpenGiftBoxPopup"), game.IsOpen("PostPopup")));
        if (window != "")
            game.Press(Key.Escape);
        game.Step(3);
        // One letter makes 50 + 1 carrots, and no reward may remain pending once it has been
        // shown.
        Assert.Equal((51, 0), (GameHost.Game.getCarrots(), StorageController.Progress.PendingRewards.Count));
    }

    [Fact]
    public void The_fifth_gift_in_the_post_window_is_centred()
    {
        using var game = GameHost.StartOnMap();
        Grants.Instance.Take(
            FieldJson.Read<List<Grant>>(
                """[{"number":1,"gifts":[{"id":"Coins","amount":300},{"id":"Lives"},{"id":"Timed_Lives","amount":30},{"id":"Carrot"},{"id":"Keys"}]}]"""
            )
        );
        var post = UIMainController.Open<UIPostPopup>();
        game.Step(3);
        // Index 4 is the last of the five gifts. Its centre may differ from that of the window by
        // half a unit.
        Assert.Equal(post.WorldPosition.X, post.GetAllInChildren<GoodsIcon>()[4].WorldPosition.X, .5f);
    }

    [Fact]
    public void A_grant_unknown_to_this_build_and_all_later_grants_wait_for_a_newer_build()
    {
        using var game = GameHost.StartOnMap();
        // Grant 6 raises 1000 coins to 1050. Grant 7 names an unknown pack, so it stops there and
        // the 5 coins of grant 8 must not arrive.
        Take("""{"number":6,"gifts":[{"id":"Coins","amount":50}]},{"number":7,"pack":"Moon"},{"number":8,"gifts":[{"id":"Coins","amount":5}]}""");
        // A grant is taken whole or not at all: the known coins beside the unknown gift must not
        // be given either.
        Take("""{"number":7,"gifts":[{"id":"Coins"},{"id":"Moon"}]}""");
        Assert.Equal(1050, GameHost.Owned(SoftCurrencyType.Coins));
        // Now grant 7 is understood, so grant 8 follows and adds its 5 coins, for 1055.
        Take("""{"number":7,"pack":"CommonReward"},{"number":8,"gifts":[{"id":"Coins","amount":5}]}""");
        Assert.Equal(1055, GameHost.Owned(SoftCurrencyType.Coins));

        static void Take(string grants) => Grants.Instance.Take(FieldJson.Read<List<Grant>>($"[{grants}]"));
    }

    /// <summary>On each visit to a server the player gets a gift for an invited friend. Another gift is granted there just after the player has left.</summary>
    [Fact]
    public void Gifts_on_one_server_wait_while_the_player_uses_another_server()
    {
        using var other = Hopreel.Server.RunningServer.Start(Path.Combine(folder, "other.db"), log: log.Add, clock: clock);
        string[] servers = [address, other.Address];
        int carrots = 0;
        for (int visit = 0; visit < 5; visit++)
        {
            address = servers[visit % 2];
            string player;
            // Both servers are visited with the same data folder, so the local save carries over
            // while the server changes.
            using (var game = StartOnline(Path.Combine(folder, "data")))
            {
                player = AppUtils.GetUserTag();
                RewardInvitation($"friend {visit}", player);
                // The first visit to each server brings one gift of 20. Later visits also bring
                // the late gift left there two visits earlier, so the expected totals are 20, 40,
                // 80, 120 and 160.
                carrots += visit < 2 ? 20 : 40;
                for (int i = 0; i < 3; i++)
                {
                    // Repeated checks give a grant that was already taken the chance to arrive
                    // again, which the exact comparison below would reveal.
                    game.App.Step(300);
                    game.WaitFor(() => GameServer.Instance.IsServerUpToDate && Carrots >= carrots);
                }
                Assert.Equal(carrots, Carrots);
            }
            RewardInvitation($"late friend {visit}", player);
            // The server may lack the save with the latest gifts, because the connection broke.
            RunSql("UPDATE player SET taken = 0");
            clock.Now += TimeSpan.FromHours(1);
        }
    }

    // Receiving gifts does not count as play, and the server grants them again to the other save, even after months.
    [Fact]
    public void Gifts_received_by_a_game_left_running_also_reach_the_played_save_without_a_question()
    {
        string first = Path.Combine(folder, "first"),
            second;
        using (var leftOn = StartOnline(first))
        {
            leftOn.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(1);
            // The copy is made before the first gift, so it starts without carrots and must get
            // all 40 from the server.
            second = CopyAfterKill(first);
            foreach (int gifts in (int[])[1, 2])
            {
                clock.Now += TimeSpan.FromDays(40);
                RewardInvitation($"friend {gifts}", AppUtils.GetUserTag());
                leftOn.App.Step(300);
                leftOn.WaitFor(() => Carrots == 20 * gifts && GameServer.Instance.IsServerUpToDate).Step(1);
            }
            leftOn.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        }
        using (var offline = GameHost.StartOnMap(second))
        {
            // Another computer updates this value after comparing its save with the server's copy.
            StorageController.Progress.UpdateSyncValue();
            // Spending 100 of the 1000 coins makes this the played save. The 900 coins checked at
            // the end show that it was kept.
            GameHost.Game.TrySpendCoins(100);
            offline.Step(1);
        }
        using var last = GameHost.StartOnMap(second, prepare: () => UseServer());
        // The wait also ends when the question opens, so that the assertion reports it instead of
        // the wait running out.
        last.WaitFor(() => last.IsOpen("SavesResolverWindow") || (GameServer.Instance.IsServerUpToDate && Carrots == 40));
        Assert.Equal((false, 900), (last.IsOpen("SavesResolverWindow"), GameHost.Game.GetCoins()));
    }

    [Fact]
    public void A_late_response_for_the_previous_save_does_not_make_the_new_save_miss_a_gift()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection)).WaitFor(() => CoinsOnServer() == 1000);
        // A copy through JSON, taken before any letter, so it lacks both carrots that the test
        // expects in the end.
        var other = FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}");
        SendLetter();
        TakeLetter(1);
        game.WaitFor(() => Carrots == 1 && GameServer.Instance.IsServerUpToDate);
        SendLetter();
        var isFree = new TaskCompletionSource();
        // The response for letter 2 is held back until isFree completes, which leaves time to
        // switch saves while the request is under way.
        connection.Holds = ("acceptlifeorliferequest", isFree.Task);
        TakeLetter(2);
        game.WaitFor(() => connection.IsHolding);
        other.progressData.LastSaveDate = StorageController.Progress.LastSaveDate;
        GameServer.SwitchToSave(other);
        isFree.SetResult();
        game.WaitForResponses();
        game.App.Step(300);
        // The new save needs both grants, including the one that the previous save had already
        // received.
        game.WaitFor(() => Carrots == 2);
    }

    [Fact]
    public void A_gift_in_a_late_response_stays_with_its_account_if_the_player_has_switched_meanwhile()
    {
        var (connection, answer) = (new ResponseLosingConnection(), new TaskCompletionSource());
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection)).WaitFor(() => CoinsOnServer() == 1000);
        SendLetter();
        connection.Holds = ("acceptlifeorliferequest", answer.Task);
        TakeLetter(1);
        game.WaitFor(() => connection.IsHolding);
        // With the connection cut, the held response is the only one that can still bring the
        // carrot.
        connection.IsCut = true;
        Grants.SwitchAccount("another", lastTaken: 0);
        LocalStorage.Instance.SaveUserTag("another");
        answer.SetResult();
        game.WaitForResponses();
        Assert.Equal(0, Carrots);
    }

    [Fact]
    public void A_gift_not_yet_shown_is_not_given_to_the_save_that_replaces_the_current_one()
    {
        using var game = GameHost.StartOnMap();
        var other = FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}");
        Grants.Instance.Take(FieldJson.Read<List<Grant>>("""[{"number":1,"gifts":[{"id":"Coins","amount":300}]}]"""));
        GameServer.SwitchToSave(other);
        game.Step(5);
        // The copy predates the 300 coins, so it must stay at 1000, and no gift window may open
        // over the game.
        Assert.Equal((1000, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
    }

    [Fact]
    public void A_gift_whose_response_was_lost_arrives_within_seconds()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection)).WaitFor(() => CoinsOnServer() == 1000);
        SendLetter();
        // The letter must have reached the client first, so that the only thing lost is the
        // response to accepting it.
        game.WaitFor(() => GameServer.Instance.Messages.Count == 1 && GameServer.Instance.IsServerUpToDate);
        connection.Loses = "acceptlifeorliferequest";
        TakeLetter(1);
        game.WaitFor(() => connection.HasLost);
        double lost = App.Clock.RealNow;
        game.WaitFor(() => Carrots == 1);
        Assert.InRange(App.Clock.RealNow - lost, 0, 10);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Each_letter_gives_its_carrot_once_despite_network_errors_and_kills_on_two_computers(int seed)
    {
        random = new(seed);
        data[0] = Path.Combine(folder, "first");
        Start(0, new() { IsWell = true }).WaitFor(() => CoinsOnServer() == 1000);
        // Both computers start from the same save and therefore play as the same player.
        data[1] = CopyAfterKill(data[0]);
        var older = new Queue<string>();
        for (int i = 0; i < 70; i++)
        {
            int computer = random.Next(2);
            var game = games[computer] ?? Start(computer, new(random.Next()));
            // Both games live in one process, and the helpers reach the game through static
            // members, so the chosen one must be made current first.
            game.App.MakeCurrent();
            // Numbers 7 to 13 take a letter, as does 4 while fewer than three older saves exist,
            // so about half of the steps do this. Cases that leave no game running use continue to
            // skip Play.
            switch (random.Next(14))
            {
                case 0 or 1:
                    SendLetter();
                    break;
                case 2:
                    story.Tell($"computer {computer} is killed");
                    // The game is abandoned without Dispose, and the computer goes on from a copy
                    // of its folder.
                    data[computer] = CopyAfterKill(data[computer]);
                    games[computer] = null;
                    continue;
                case 3:
                    Quit(computer, "quits");
                    older.Enqueue(CopyAfterKill(data[computer]));
                    continue;
                case 4 when older.Count > 2:
                    Quit(computer, "quits and restores an older save");
                    data[computer] = older.Dequeue();
                    continue;
                case 5:
                    Quit(computer, "quits and goes on offline");
                    game = Start(computer, new() { IsDead = true });
                    break;
                case 6:
                    game.App.Step(100);
                    break;
                default:
                    // The upper bound is exclusive, so the choice runs from 1 to letters + 1. It
                    // includes letters already taken and one not yet sent.
                    TakeLetter(random.Next(1, letters + 2));
                    break;
            }
            Play(game, frames: random.Next(60));
        }

        for (int computer = 0; computer < 2; computer++)
        {
            games[computer]?.Dispose();
            var game = Start(computer, new() { IsWell = true });
            // Every letter is requested again over a working connection, since any earlier request
            // may have failed or been undone by an older save.
            for (int letter = 1; letter <= letters; letter++)
                TakeLetter(letter);
            game.WaitFor(() =>
            {
                // Play runs inside the condition because a question about two saves could
                // otherwise block the game while it waits.
                Play(game, frames: 10);
                return Carrots >= letters && GameServer.Instance.IsOnline;
            });
            // Later checks must not give anything twice.
            for (int i = 0; i < 5; i++)
            {
                game.App.Step(300);
                Play(game, frames: 20);
            }
            Assert.True(Carrots == letters, $"{Carrots} carrots of {letters} letters\n{story}");
            Assert.Equal("", string.Join('\n', game.Errors));
        }
    }

    GameHost Start(int computer, FaultyConnection connection)
    {
        // Does not close a game already stored for this computer, so callers must dispose of it
        // first. The device id is set before the game starts, which lets the server and the story
        // tell the computers apart.
        return games[computer] = GameHost.StartOnMap(data[computer], prepare: () =>
        {
            Device.Current = new FakeDevice { Id = $"computer {computer}" };
            UseServer(connection);
        });
    }

    void Quit(int computer, string why)
    {
        story.Tell($"computer {computer} {why}");
        // Needs a running game, as a null entry would throw here.
        games[computer]!.Dispose();
        games[computer] = null;
    }

    /// <summary>A friend invited by the player reaches level 3, for which the player gets a gift.</summary>
    void RewardInvitation(string friend, string player)
    {
        string session = LogIn(friend).Result.Session;
        // The level must be saved before the reward is claimed, so each call is waited for.
        Post("state.save", """{"state":{"progressData":{"MaxMatch3Level":3}},"previous":0}""", session).Wait();
        Post("invite.claimreward", $$"""{"inviteUseId":"{{player}}"}""", session).Wait();
    }

    void SendLetter()
    {
        story.Tell($"letter {++letters}");
        // Each letter comes from a new friend and goes to the player of the current game.
        Post("mails.sendorrequestlife", $$"""{"to":["{{AppUtils.GetUserTag()}}"],"msgtype":1}""", LogIn($"friend {letters}").Result.Session).Wait();
    }

    void TakeLetter(int letter)
    {
        story.Tell($"{AppUtils.GetDeviceId()} takes letter {letter}");
        // Does not wait for the response. Callers wait for the carrot, or let a kill or quit
        // interrupt the request.
        GameServer.Instance.PostAcceptMailAttachments(letter);
    }

    // Runs the game for some frames, and answers every question that opens. Chooses at random between two saves.
    void Play(GameHost game, int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            game.Step();
            // Questions are looked for in the first frame and every 30th after it: 10 frames check
            // once, 60 check twice, and 0 do nothing.
            if (i % 30 != 0)
                continue;
            string answer =
                game.IsOpen("AlertWindowPopup") ? "Button.Yes"
                : random.Next(2) == 0 ? "SavesResolver.Here.Choose"
                : "SavesResolver.There.Choose";
            // If the chosen button is not on screen, Escape closes whatever else covers the home
            // screen.
            if (game.Find(answer) is { } button)
            {
                story.Tell(answer);
                game.TapAt(Host.Middle(button));
            }
            else if (!UIMainController.Instance.IsHomeInFront)
                game.Press(Key.Escape);
        }
    }
}
