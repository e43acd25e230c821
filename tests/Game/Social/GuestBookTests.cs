/*
 * Tests signing in, signing out and changing players in a running game, where each player must
 * keep their own save, coins, settings and server account. A test starts one or more games on data
 * folders that stand for computers, drives the guest book by simulated typing and tapping, and
 * then compares coins locally and on the server. Sign chains WriteName, WaitForSignIn and
 * WaitForSave; tests that must act between those steps call the parts themselves. GameServer,
 * StorageController and GameHost.Game are reached through static members that belong to the
 * current game, so a test with two games open must call MakeCurrent before it touches the other.
 * Connections and disks that fail on demand stand in for lost responses, other servers and full
 * disks. A new game has 1000 coins and the sign-in gift adds 5000, which explains most of the
 * expected totals.
 */
using System.Net;
using System.Runtime.CompilerServices;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Net.Content;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;
using Hopreel.Phone;
using Hopreel.Tests.Engine.Storage;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class GuestBookTests : OnlineGameTest
{
    /// <summary>
    /// The name of a computer is a folder below the test's own, so starting the same name twice
    /// continues the same data. An absolute path, such as that of a copied folder, also works,
    /// because Path.Combine then ignores the first part.
    /// </summary>
    GameHost Start(string computer, Disk? disk = null) => GameHost.StartOnMap(Path.Combine(folder, computer), prepare: () =>
        {
            UseServer();
            // Without a disk of its own, the game keeps the one that is already current.
            Disk.Current = disk ?? Disk.Current;
        });

    /// <param name="keepsOpenGame">What the player says if they are asked whether they continue with the game that is open.</param>
    internal static void Sign(GameHost game, string name, string word, bool keepsOpenGame = true)
    {
        // The three steps must keep this order: the wait for sign-in answers questions that appear
        // only after the name is sent, and the save of the name is looked for after that.
        WriteName(game, name, word);
        WaitForSignIn(game, keepsOpenGame);
        WaitForSave(game);
    }

    /// <summary>
    /// Only sends the name and word, and does not wait for a result. Tests use it alone when they
    /// want to look at the question that follows, or break something before it is answered.
    /// </summary>
    static void WriteName(GameHost game, string name, string word = "open sesame")
    {
        // The popup needs a step to open before the keys can reach its fields.
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Type(name).Press(Key.Tab).Type(word).Press(Key.Enter);
    }

    /// <summary>
    /// Polls until somebody is signed in, and answers what the game asks on the way. The condition
    /// therefore has side effects: one poll can type the word again or tap an answer. The name must
    /// have been entered before.
    /// </summary>
    static void WaitForSignIn(GameHost game, bool keepsOpenGame = true) =>
        game.WaitFor(() =>
        {
            WriteWordAgain(game);
            // A window that is still opening is left alone until a later poll, when its buttons
            // can be tapped.
            if (game.Window("AlertWindowPopup")?.IsWindowCompletelyOpen() == true)
                game.Tap(FindAnswer(game, keepsOpenGame));
            return GameServer.SignedInUser != null;
        });

    /// <summary>Writes the magic word again if the guest book asks a new guest for it. Returns whether it did.</summary>
    internal static bool WriteWordAgain(GameHost game)
    {
        // An empty field with the focus means that the guest book has cleared the word and waits
        // for it. The guest book must also be the first window in the list, or the typing would go
        // to a window above it. The "or" joins the two names within the pattern, so both
        // conditions apply to either name.
        bool isAsked =
            game.Find("Word")?.Get<TextField>() is { Text: "", IsFocused: true }
            && UIMainController.Instance.GetAllActiveWindowNameId().Split('|')[0] is "FacebookSignIn" or "TitleGuestBook";
        // This is the same word that WriteName sends by default. A test that signs in a new guest
        // with another word cannot use this method, as the two entries would differ.
        if (isAsked)
            game.Type("open sesame").Press(Key.Enter);
        return isAsked;
    }

    /// <summary>
    /// Finds the button on which a player with a new name says whether the game here is theirs. If they are asked something else, it is "yes".
    /// </summary>
    internal static SceneObject FindAnswer(GameHost game, bool keepsOpenGame)
    {
        // The question must be open already, or this fails on null.
        var question = game.Window("AlertWindowPopup")!;
        string other = Language.Get("GuestBook.NewGame");
        // With keepsOpenGame, the left side is null and the "yes" button is taken. Without it, the
        // label about a new game is searched, and "yes" is again the fallback if the window asks
        // something else and has no such label.
        return (keepsOpenGame ? null : question.GetAllInChildren<Label>().Find(label => label.Text == other)) ?? question.Find("Button.Yes")!;
    }

    // Waits until the game has found the save that belongs to the name.
    static void WaitForSave(GameHost game)
    {
        // The waiting window may not be open yet right after sign-in. Without these steps, the
        // wait below could end before the loading has begun.
        game.Step(3);
        game.WaitFor(() => !game.IsOpen("WaitBackground")).Step(1);
    }

    // Gives the player level 2 and one coin more than this, and waits until the server has them. Such a save is not replaced without a question.
    void Earn(GameHost game, int coins)
    {
        // Only raises the level. A test that has set level 9 before keeps it.
        StorageController.Progress.HighestLevel = Math.Max(StorageController.Progress.HighestLevel, 2);
        GameHost.Game.SetCurrency(coins, SoftCurrencyType.Coins);
        GameHost.Game.AddRewardCoins(1);
        // Asks the server itself rather than the game, so a test can close or copy the game
        // afterwards and rely on the upload.
        game.WaitFor(() => CoinsOnServer() == coins + 1);
    }

    // On the first computer, Maple signs in, gets the gift for that, and ends with 7001 coins. Returns the login fields of her account.
    string PlayOnFirst()
    {
        using var game = Start("first");
        // The new game must be on the server before the name is given to it, so that sign-in
        // starts from a known state.
        game.WaitFor(() => CoinsOnServer() == 1000);
        Sign(game, "Maple", "open sesame");
        // 1000 coins of a new game and 5000 for signing in.
        Assert.Equal(6000, GameHost.Game.GetCoins());
        Earn(game, 7000);
        // The fields are read before the game is disposed at the end of the method, while Maple is
        // still the current player.
        return LoginFields;
    }

    /// <summary>
    /// The open game has level 2 and 301 coins, and Maple's own has 7001. Both are well played, so
    /// neither may replace the other.
    /// </summary>
    [Fact]
    public void Signing_in_over_a_played_game_opens_the_players_own_and_leaves_the_other_one_as_it_was()
    {
        PlayOnFirst();
        using var game = Start("second");
        Earn(game, 300);
        // Must be read before sign-in, since LoginFields follows the player who is signed in. It
        // is the only way to ask for the nameless game later.
        string nameless = LoginFields;
        // The space and the different capitals check that name and word lead to the same account
        // however they are written. If the game asked whose the open game is, the helper would say
        // "yes", and the coins would end at 5301 instead of 7001.
        Sign(game, " maple", "Open Sesame");
        game.WaitFor(() => GameHost.Game.GetCoins() == 7001 && GameServer.Instance.IsServerUpToDate);
        Assert.Equal(301, CoinsOnServer(nameless));
        Assert.Empty(game.Errors);
    }

    /// <summary>A wrong answer to the question whose game is open would cost the player theirs.</summary>
    [Fact]
    public void Players_are_not_asked_whose_the_open_game_is_if_the_server_does_not_tell_what_they_have_in_their_own()
    {
        PlayOnFirst();
        // This server only says that it knows the name, and nothing about the save behind it.
        using var game = GameHost.StartOnMap(Path.Combine(folder, "second"), prepare: () => UseServer(new OtherServerConnection()));
        Earn(game, 300);
        Sign(game, "Maple", "open sesame");
        // A question would be answered with "yes" by Sign and lead to 301 + 5000 = 5301 coins, so
        // 7001 also shows that none was asked.
        game.WaitFor(() => GameHost.Game.GetCoins() == 7001);
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Here the player is asked, and the answer decides: "yes" keeps the open game with 301 coins
    /// and adds the gift of 5000, and the other answer opens Maple's own with 7001.
    /// </summary>
    [Theory, InlineData(true, 5301, HttpStatusCode.OK), InlineData(false, 7001, HttpStatusCode.NotFound)]
    public void Players_can_sign_in_at_a_server_that_does_not_tell_whether_it_knows_them(bool keepsOpenGame, int coins, HttpStatusCode status)
    {
        PlayOnFirst();
        // The body is not JSON in either case. Once it comes with a success status and once with
        // 404, and the game must cope with both.
        using var game = GameHost.StartOnMap(Path.Combine(folder, "second"), prepare: () => UseServer(new OtherServerConnection("Not Found", status)));
        Earn(game, 300);
        WriteName(game, "Maple");
        WaitForSignIn(game, keepsOpenGame);
        game.WaitFor(() => GameHost.Game.GetCoins() == coins);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_who_has_hardly_played_under_their_name_can_take_the_game_on_the_computer()
    {
        // Maple signs in and leaves at once, so her save holds just the starting coins and the
        // gift. That is why she is asked in the next game instead of getting her own without a
        // word.
        using (var first = Start("first"))
            Sign(first, "Maple", "open sesame");
        using (var second = Start("second"))
        {
            Earn(second, 300);
            WriteName(second, "Maple");
            second.WaitFor(() => second.Window("AlertWindowPopup")?.IsWindowCompletelyOpen() == true);
            // Tells others who find the question that it is not theirs.
            Assert.Contains(second.Window("AlertWindowPopup")!.GetAllInChildren<Label>(), static label => label.Text == "Maple");
            // The question is dismissed without an answer, which must leave the nameless game open
            // and nobody signed in.
            second.Press(Key.Escape).Step(1);
            // Closing the question whose game it is answers nothing.
            Assert.Equal((null, 301), (GameServer.SignedInUser, GameHost.Game.GetCoins()));
            // The name is not entered again: the guest book asks for the word once more,
            // WaitForSignIn types it and then answers "yes".
            WaitForSignIn(second);
            // The present for signing comes a little later.
            second.WaitFor(() => GameHost.Game.GetCoins() == 5301 && GameServer.Instance.IsServerUpToDate);
            Assert.Empty(second.Errors);
        }
        // The first computer still has the older save with 6000 coins. It must take over the newer
        // one from the server without asking.
        using var again = Start("first");
        // Also ends when the unwanted question opens, so that the test fails at the assertion
        // below and not by a timeout.
        again.WaitFor(() => GameHost.Game.GetCoins() == 5301 || again.IsOpen("SavesResolverWindow"));
        Assert.False(again.IsOpen("SavesResolverWindow"));
    }

    /// <summary>Maple, Robin and a player without a name share a computer.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Players_who_share_a_computer_each_find_their_own_game_even_offline_and_after_others_have_deleted_theirs(bool isOnline)
    {
        // The nameless game ends with 301 coins, Maple's with 7001 and Robin's with 8001, so each
        // total tells whose game is open.
        string data = Path.Combine(folder, "shared");
        using (var game = Start("shared"))
        {
            Earn(game, 300);
            // Switched off in the nameless game. The check after the loop shows that the players
            // who came and went have not changed this setting.
            AudioManager.Instance.SwitchMusic(false);
            foreach (var (name, coins) in (ReadOnlySpan<(string, int)>)[("Maple", 7000), ("Robin", 8000)])
            {
                // The open game belongs to the nameless player. Both names must begin a new one,
                // which has 6000 coins with the gift, and not continue with 301.
                Sign(game, name, "open sesame", keepsOpenGame: false);
                game.WaitFor(() => GameHost.Game.GetCoins() == 6000);
                Earn(game, coins);
                SignOut(game);
                Assert.Equal(301, GameHost.Game.GetCoins());
            }
            Assert.False(AudioManager.Instance.IsMusicOn());
        }
        // In the offline case the connection is cut from the start, so the games can come only
        // from the data folder.
        using var again = GameHost.StartOnMap(data, prepare: () => UseServer(new ResponseLosingConnection { IsCut = !isOnline }));
        Sign(again, "Maple", "open sesame");
        Assert.Equal(7001, GameHost.Game.GetCoins());
        if (isOnline)
        {
            UIMainController.Open<UIDataRemovePopup>();
            again.Step(1).Tap("Confirm").Type("confirm").Tap("DataRemovePopup.Remove");
            // Deleting starts Maple's game anew, and 6000 is a new game with the gift. She stays
            // signed in, which is why SignOut can follow.
            again.WaitFor(() => UIGameWindow.IsMapVisible && GameHost.Game.GetCoins() == 6000);
        }
        SignOut(again);
        Assert.Equal(301, GameHost.Game.GetCoins());
        Sign(again, "Robin", "open sesame");
        // Robin's game must have survived both the restart and the deletion of Maple's.
        Assert.Equal(8001, GameHost.Game.GetCoins());
        Assert.Empty(again.Errors);
    }

    /// <summary>The program is killed some frames after the change has begun.</summary>
    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(60)]
    public void A_crash_while_another_player_signs_in_leaves_each_player_their_game(int frames)
    {
        // The copy can be taken before or after the change has reached the disk, depending on the
        // frames. Both results are accepted, as long as the signed-in player and the open game
        // belong together.
        string data = Path.Combine(folder, "shared");
        using (var game = Start("shared"))
        {
            Earn(game, 300);
            // The values are the id, the token and the name of the user. Calling this directly
            // leaves out the guest book, so the frames are counted from the start of the change.
            GameServer.ChangePlayer(new("77", "of Maple", "Maple"));
            for (int i = 0; i < frames; i++)
                game.RunFrame();
            // Copied while the game still runs, so that nothing it writes when it is disposed gets
            // into the copy.
            data = CopyAfterKill(data);
        }
        using var again = GameHost.StartOnMap(data);
        bool hasChanged = GameServer.SignedInUser != null;
        // 301 coins mark the nameless game. It must be open exactly when nobody is signed in.
        Assert.Equal(hasChanged, GameHost.Game.GetCoins() != 301);
        // Changes to the other of the two players, whose game must also have survived. The last
        // assertion is therefore the reverse of the one above.
        GameServer.ChangePlayer(hasChanged ? null : new("77", "of Maple", "Maple"));
        again.RunFrame().Step(2);
        Assert.Equal(!hasChanged, GameHost.Game.GetCoins() != 301);
    }

    /// <summary>Somebody has copied the data folder to another computer, for a friend.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Players_who_begin_with_copies_of_a_game_each_keep_their_own_once_one_of_them_has_signed_in(bool hasFriendSigned)
    {
        using var first = Start("first");
        Earn(first, 300);
        // The copy is taken after the upload, so both folders hold the same account and the same
        // 301 coins.
        using var copy = Start(CopyAfterKill(Path.Combine(folder, "first"))).WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // Starting the copy has made it the current game. Without this call, the static members
        // used by Sign and Earn would still act on the copy.
        first.App.MakeCurrent();
        Sign(first, "Maple", "open sesame");
        Earn(first, 7000);
        // Has to be read while the first game is current, to ask for Maple's coins after the
        // switch.
        string maple = LoginFields;

        copy.App.MakeCurrent();
        if (hasFriendSigned)
            Sign(copy, "Robin", "open sesame");
        GameHost.Game.SetCurrency(400, SoftCurrencyType.Coins);
        GameHost.Game.AddRewardCoins(1);
        // The extra steps leave time for an unwanted question about two saves to open.
        copy.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(2);
        Assert.Equal((401, false), (GameHost.Game.GetCoins(), copy.IsOpen("SavesResolverWindow")));
        // The copy has uploaded 401 coins under its own account, and Maple's must be untouched by
        // that.
        Assert.Equal(7001, CoinsOnServer(maple));
        Assert.Empty(copy.Errors);
    }

    /// <summary>
    /// The order of events is the point: the login is sent, Maple signs in, and only then does the
    /// earlier answer arrive. The copy must still end up as another player than Maple.
    /// </summary>
    [Fact]
    public void Copies_of_a_game_become_games_of_other_players_also_if_its_player_signs_in_while_an_earlier_login_is_unanswered()
    {
        var connection = new ResponseLosingConnection();
        using var first = GameHost.StartOnMap(Path.Combine(folder, "first"), prepare: () => UseServer(connection));
        Earn(first, 300);
        using var copy = Start(CopyAfterKill(Path.Combine(folder, "first"))).WaitFor(() => GameServer.Instance.IsServerUpToDate);
        first.App.MakeCurrent();
        // The cut makes the next upload fail, so the game goes offline and has to log in again.
        // That is the login which is held back below.
        connection.IsCut = true;
        GameHost.Game.AddRewardCoins(1);
        first.WaitFor(() => !GameServer.Instance.IsOnline);
        // Completing this task lets the held login continue. The connection is restored in the
        // same step as the hold is set, so the first new login is caught.
        var answer = new TaskCompletionSource();
        (connection.Holds, connection.IsCut) = (("link.login.v3", answer.Task), false);
        first.WaitFor(() => connection.IsHolding);
        GameServer.SignIn(new("77", "of Maple", "Maple"));
        // No request has this name, so further logins pass freely. This is set before the old
        // answer is released, or a login that follows could be held as well.
        connection.Holds = ("nothing", Task.CompletedTask);
        answer.SetResult();
        Earn(first, 7000);
        string maple = AppUtils.GetUserTag();

        copy.App.MakeCurrent();
        GameHost.Game.AddRewardCoins(1);
        // The copy notices only when it talks to the server, for which it has the extra coin. It
        // gets a tag of its own and keeps its 301 + 1 coins.
        copy.WaitFor(() => AppUtils.GetUserTag() != maple && GameServer.Instance.IsServerUpToDate);
        Assert.Equal(302, GameHost.Game.GetCoins());
    }

    /// <summary>Robin has hardly played under his name, and says that the copy is his game. Maple signs in on the original while he is asked.</summary>
    [Fact]
    public void A_player_who_takes_a_copy_of_a_game_does_not_get_that_of_a_player_who_has_just_signed_in_on_the_original()
    {
        // Leaves Robin an account with a barely played save, which is what makes the copy ask him
        // whose game is open.
        using (var robins = Start("robins"))
            Sign(robins, "Robin", "open sesame");
        using var first = Start("first");
        Earn(first, 300);
        using var copy = Start(CopyAfterKill(Path.Combine(folder, "first"))).WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // Sign would answer the question at once. Here it must stay open until Maple has signed in
        // on the first computer.
        WriteName(copy, "Robin");
        copy.WaitFor(() => copy.Window("AlertWindowPopup")?.IsWindowCompletelyOpen() == true);
        first.App.MakeCurrent();
        Sign(first, "Maple", "open sesame");
        string maple = AppUtils.GetUserTag();

        copy.App.MakeCurrent();
        copy.Tap(FindAnswer(copy, keepsOpenGame: true));
        // The answer comes too late, because the account of the copied game now has Maple's name.
        // Robin sees a connection message, closes it and signs in again.
        copy.WaitFor(() => copy.IsOpen("LostConnection")).Step(1).Press(Key.Escape).Step(1);
        Sign(copy, "Robin", "open sesame");
        copy.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        Assert.NotEqual(maple, AppUtils.GetUserTag());
        Assert.Empty(copy.Errors);
    }

    /// <summary>
    /// The tag stands for the account on the server, to which clan and friends belong. It must be
    /// the same before the lost response and after the second attempt.
    /// </summary>
    [Fact]
    public void A_player_who_takes_the_open_game_keeps_its_clan_and_friends_if_the_servers_response_is_lost()
    {
        using (var first = Start("first"))
            Sign(first, "Maple", "open sesame");
        var connection = new ResponseLosingConnection { Loses = "link.service" };
        using var game = GameHost.StartOnMap(Path.Combine(folder, "second"), prepare: () => UseServer(connection));
        Earn(game, 300);
        string player = AppUtils.GetUserTag();
        WriteName(game, "Maple");
        game.WaitFor(() => game.Window("AlertWindowPopup")?.IsWindowCompletelyOpen() == true).Tap(FindAnswer(game, keepsOpenGame: true));
        game.WaitFor(() => game.IsOpen("LostConnection")).Step(1).Press(Key.Escape).Step(1);
        // Matches no request, so nothing is lost from here on.
        connection.Loses = "nothing";
        Earn(game, 400);
        Sign(game, "Maple", "open sesame");
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The game has at least 400 + 1 coins. The exact total is left open, because the gift may
        // or may not have been added by now.
        Assert.Equal((player, true), (AppUtils.GetUserTag(), GameHost.Game.GetCoins() >= 401));
    }

    /// <summary>
    /// A player's folder that exists but holds nothing must not count as their settings. The music,
    /// switched off while Maple plays, has to be off after she signs out too.
    /// </summary>
    [Fact]
    public void A_player_whose_folder_was_left_empty_by_a_crash_keeps_the_settings_of_the_computer()
    {
        using var game = Start("shared");
        Sign(game, "Maple", "open sesame");
        AudioManager.Instance.SwitchMusic(false);
        Directory.CreateDirectory(Path.Combine(folder, "shared", "player-2"));
        SignOut(game);
        Assert.False(AudioManager.Instance.IsMusicOn());
    }

    [Fact]
    public void The_memory_of_a_players_run_is_freed_when_another_player_signs_in()
    {
        using var game = Start("shared");
        // The weak reference does not keep the old run alive itself. The host is still in use
        // until the end of the test, so it has to let go of the old run as well.
        var ended = ChangePlayer();
        game.Step(2);
        GC.Collect();
        Assert.False(ended.IsAlive);

        // In a method of its own, so that no local variable still refers to the run.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference ChangePlayer()
        {
            var run = new WeakReference(game.App);
            GameServer.ChangePlayer(new("77", "of Maple", "Maple"));
            // The change takes effect in this frame, in which the host gets a new run.
            game.RunFrame();
            return run;
        }
    }

    /// <summary>
    /// The disk is full twice: first before the change is asked for, which must refuse it, and then
    /// between the request and the frame that carries it out.
    /// </summary>
    [Fact]
    public void Nobody_loses_anything_if_the_disk_is_full_before_or_after_another_player_signs_in()
    {
        string data = Path.Combine(folder, "shared");
        var disk = new FaultyDisk();
        using (var game = GameHost.StartOnMap(data, prepare: () => Disk.Current = disk))
        {
            disk.IsFull = true;
            GameHost.Game.SetCurrency(300, SoftCurrencyType.Coins);
            GameServer.ChangePlayer(new("77", "of Maple", "Maple"));
            game.RunFrame().Step(1);
            // The change is refused with a message, and the nameless game stays open with its
            // coins, although they could not be saved yet.
            Assert.Equal((300, true), (GameHost.Game.GetCoins(), game.IsOpen("LostConnection")));
            disk.IsFull = false;
            // There is space for what this call writes, but none for the frame after it.
            GameServer.ChangePlayer(new("77", "of Maple", "Maple"));
            disk.IsFull = true;
            game.RunFrame().Step(2);
            disk.IsFull = false;
            GameHost.Game.SetCurrency(7000, SoftCurrencyType.Coins);
            // Leaves time to save Maple's 7000 coins now that there is space again.
            game.Step(20);
        }
        using var again = GameHost.StartOnMap(data);
        // The next start opens the nameless game, which must still have its 300 coins.
        Assert.Equal(300, GameHost.Game.GetCoins());
        GameServer.ChangePlayer(new("77", "of Maple", "Maple"));
        again.RunFrame().Step(2);
        // Maple has 7000 coins, or 12,000 if the gift of 5000 was added after them.
        Assert.InRange(GameHost.Game.GetCoins(), 7000, 12_000);
    }

    /// <summary>Otherwise, the server would take the game for a copy at the next start, and the player would not be in their clan.</summary>
    [Fact]
    public void A_played_game_gets_a_name_only_if_the_disk_has_space_for_it()
    {
        var disk = new FaultyDisk();
        using var game = Start("first", disk);
        Earn(game, 300);
        WriteName(game, "Maple");
        // Ends as soon as the word has been written the second time. WaitForSignIn would go on
        // until the player is signed in, which is too late to fill the disk.
        game.WaitFor(() => WriteWordAgain(game));
        disk.IsFull = true;
        // The guest book clears the word when the attempt has failed, so both signs together mean
        // that it is ready for another.
        game.WaitFor(() => game.IsOpen("LostConnection") && game.Find<TextField>("Word").Text == "");
        Assert.Equal((null, false), (GameServer.SignedInUser, game.IsOpen("AlertWindowPopup")));
        disk.IsFull = false;
        game.Step(1).Press(Key.Escape).Step(1);
        // The name is still in the guest book, so the word alone is enough for the second attempt.
        WaitForSignIn(game);
    }

    [Fact]
    public void Players_can_open_their_game_from_the_server_even_if_the_disk_is_full()
    {
        PlayOnFirst();
        var disk = new FaultyDisk();
        using var game = Start("second", disk);
        // The disk has space during the start and is full for everything that sign-in would write.
        // Maple's save must still be opened from the server.
        disk.IsFull = true;
        WriteName(game, "Maple");
        game.WaitFor(() => GameHost.Game.GetCoins() == 7001);
    }

    /// <summary>Another program has the save open while the game starts.</summary>
    [Fact]
    public void A_save_that_could_not_be_read_keeps_nobody_from_opening_a_game_of_their_own()
    {
        Start("first").Dispose();
        // Without the backup, the game cannot fall back on it when the save itself is unreadable.
        File.Delete(Path.Combine(folder, "first", "data.json.last"));
        using var game = Start("first", new FaultyDisk { Held = ("data.json", 1000) });
        // The player has closed the message about it.
        LocalStorage.Instance.Loss = Loss.Nothing;
        GameServer.ChangePlayer(new("77", "of Maple", "Maple"));
        game.RunFrame().Step(2);
        Assert.NotNull(GameServer.SignedInUser);
    }

    [Fact]
    public void Somebody_who_finds_the_question_of_another_player_can_sign_them_out_and_play_on()
    {
        PlayOnFirst();
        using var game = Start("second");
        Sign(game, "Maple", "open sesame");
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The server now has a save that the game here does not know. The coins added next make
        // the game upload its own, and the two collide.
        UploadFromOtherComputer(9000);
        GameHost.Game.AddRewardCoins(20);
        // Answering "no" must lead back to the question about the saves, with Maple still signed
        // in.
        game.WaitFor(() => game.IsOpen("SavesResolverWindow")).Step(1).Tap("SignOut").Step(1).Tap("Button.No").Step(1);
        Assert.Equal((true, "Maple"), (game.IsOpen("SavesResolverWindow"), GameServer.SignedInUser?.Name));
        game.Tap("SignOut").Step(1).Tap("Button.Yes");
        game.WaitFor(() => GameServer.SignedInUser == null && UIGameWindow.IsMapVisible).Step(1);
        // The nameless game of this computer is as new as before, and the question has gone with
        // Maple.
        Assert.Equal((1000, false), (GameHost.Game.GetCoins(), game.IsOpen("SavesResolverWindow")));
        Sign(game, "Maple", "open sesame");
        // Signing out has not answered the question, so it returns with her.
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
    }

    /// <summary>
    /// Somebody must be signed in, as the button is tapped without a check. The map is loaded again
    /// for the nameless game, and the method returns once it is visible.
    /// </summary>
    static void SignOut(GameHost game)
    {
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Tap("GuestBook.LogOut").Step(1).Tap("Button.Yes");
        game.WaitFor(() => GameServer.SignedInUser == null && UIGameWindow.IsMapVisible).Step(1);
    }

    /// <summary>Signs out the player who is signed in, and signs in another one, who has not played the game on this computer.</summary>
    internal static void SwitchPlayer(GameHost game, string name)
    {
        if (GameServer.SignedInUser != null)
            SignOut(game);
        // The new name gets a game of its own instead of taking over the nameless one that is open
        // after signing out.
        Sign(game, name, "open sesame", keepsOpenGame: false);
    }

    // Signs in on the title screen and waits until the player may start. The wait must end by itself, without a tap on the button that skips it.
    static void SignAtTitle(GameHost game, bool closesBook = false)
    {
        // The name field is tapped first here, and the book is opened by the button on the screen,
        // not through UIMainController.
        game.Step(1).Tap("GuestBook").Step(1).Tap("Guest").Type("Maple").Press(Key.Tab).Type("open sesame").Press(Key.Enter);
        WaitForSignIn(game);
        // Closing the book early must not stop the loading that has begun. The wait below covers
        // both cases.
        if (closesBook)
            game.Press(Key.Escape).Step(.3f);
        game.WaitFor(() => !game.IsOpen("TitleGuestBook") && !game.IsOpen("WaitBackground")).Step(1);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Signing_in_on_the_title_screen_loads_the_save_of_that_name(bool closesBook)
    {
        PlayOnFirst();
        using var game = StartToPlay(Path.Combine(folder, "second"));
        SignAtTitle(game, closesBook);
        // The save must already be in use when the player may start, with nothing left to apply
        // later.
        Assert.Equal((7001, false), (GameHost.Game.GetCoins(), StorageController.Instance.WaitForReapply));
        game.Tap("Button.Play");
        game.WaitFor(() => UIGameWindow.IsMapVisible).Step(2);
        // The second value shows that no other window is left open on the map.
        Assert.Equal((7001, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    // Starts a new player's game at the splash scene and accepts the terms. The intro story follows, in place of the play button.
    GameHost StartStory()
    {
        // Unlike StartOnMap, this goes through the first screens, which the tests of the story
        // need.
        var game = GameHost.Start(Path.Combine(folder, "second"), prepare: () => UseServer());
        game.WaitFor(() => game.IsOpen("AcceptTermsPopup")).Step(1).Tap("AcceptTerms.Accept");
        return game.WaitFor(() => game.IsOpen("FirstLoadWindow"));
    }

    /// <summary>
    /// Nothing is tapped after sign-in: the map has to appear by itself, because a player with a
    /// save does not need the story.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Signing_in_during_the_intro_story_on_a_new_computer_loads_the_players_save_at_once(bool closesBook)
    {
        PlayOnFirst();
        using var game = StartStory();
        SignAtTitle(game, closesBook);
        game.WaitFor(() => UIGameWindow.IsMapVisible).Step(2);
        Assert.Equal((7001, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Signing_in_with_a_new_name_during_the_intro_story_continues_it_and_gives_the_gift_on_the_map()
    {
        using var game = StartStory();
        // Opening the book and leaving it without a name must not disturb the story.
        game.Step(1).Tap("GuestBook").Step(1).Press(Key.Escape).Step(1);
        Assert.True(game.IsOpen("FirstLoadWindow"));
        SignAtTitle(game);
        // After sign-in the story goes on, the button of the guest book is gone, and the gift is
        // not there yet. It arrives only on the map, where the coins become 6000.
        Assert.Equal((true, null, 1000), (game.IsOpen("FirstLoadWindow"), game.Find("GuestBook"), GameHost.Game.GetCoins()));
        game.Tap("Story.Next").Step(5).Tap("Story.Next");
        game.WaitFor(() => UIGameWindow.IsMapVisible).Step(5);
        Assert.Equal((6000, "GameUI"), (GameHost.Game.GetCoins(), UIMainController.Instance.GetAllActiveWindowNameId()));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The same conflict as on the map: 301 coins here and 7001 in Maple's own game. The helper
    /// would say "yes" to a question and get 5301, so 7001 means that her own was opened.
    /// </summary>
    [Fact]
    public void Signing_in_on_the_title_screen_over_a_played_game_opens_the_players_own()
    {
        PlayOnFirst();
        using (var game = Start("second"))
            Earn(game, 300);
        using var again = StartToPlay(Path.Combine(folder, "second"));
        again.Step(1).Tap("GuestBook").Step(1).Tap("Guest").Type("Maple").Press(Key.Tab).Type("open sesame").Press(Key.Enter);
        WaitForSignIn(again);
        again.WaitFor(() => again.Find("Button.Play") != null).Step(1).Tap("Button.Play");
        again.WaitFor(() => UIGameWindow.IsMapVisible).Step(1);
        Assert.Equal(7001, GameHost.Game.GetCoins());
        Assert.Empty(again.Errors);
    }

    [Fact]
    public void With_two_barely_played_saves_the_one_that_has_the_sign_in_gift_is_used()
    {
        using (var first = Start("first"))
        {
            Sign(first, "Maple", "open sesame");
            first.WaitFor(() => CoinsOnServer() == 6000);
        }
        using var second = Start("second");
        second.WaitFor(() => CoinsOnServer() == 1000);
        // Makes the save here differ from the first one: 1020 coins and no gift. Using it and
        // adding the gift would give 6020, so exactly 6000 means that the other save was taken.
        GameHost.Game.AddRewardCoins(20);
        Sign(second, "Maple", "open sesame");
        Assert.Equal(6000, GameHost.Game.GetCoins());
    }

    /// <param name="isLost">
    /// Whether the save of the first computer is lost on its way to the second, right after the login there. If not, it was never uploaded.
    /// </param>
    [Theory, InlineData(false), InlineData(true)]
    public void The_local_save_gets_the_sign_in_gift_if_the_other_save_cannot_be_loaded(bool isLost)
    {
        // With the refusing connection, the account gets its name but its save never reaches the
        // server. Otherwise, the save is there with 6000 coins, and its way to the second computer
        // is cut off later.
        using (var first = GameHost.StartOnMap(Path.Combine(folder, "first"), prepare: () => UseServer(isLost ? null : new SaveRefusingConnection())))
        {
            Sign(first, "Maple", "open sesame");
            if (isLost)
                first.WaitFor(() => CoinsOnServer() == 6000);
        }
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(Path.Combine(folder, "second"), prepare: () => UseServer(connection));
        game.WaitFor(() => CoinsOnServer() == 1000);
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Tap("Guest").Type("Maple").Press(Key.Tab).Type("open sesame").Press(Key.Enter);
        WaitForSignIn(game);
        // Set only after sign-in, so that the login succeeds and just the loading of the save
        // fails.
        connection.Loses = isLost ? "state.load" : "nothing";
        game.Step(20);
        // The player gives up waiting for the save.
        if (game.IsOpen("WaitBackground"))
            game.Press(Key.Escape).Step(1);
        // From this level on, the save is not replaced without a question.
        StorageController.Progress.HighestLevel = 5;
        connection.Loses = "nothing";
        // Once the connection works again, the lost save turns up and the player has to choose. If
        // it was never uploaded, there is nothing to ask.
        if (isLost)
        {
            game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
            game.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
        }
        // 1000 coins of the local game and the gift of 5000, in both cases.
        game.WaitFor(() => GameHost.Game.GetCoins() == 6000);
    }

    [Fact]
    public void A_late_sign_in_gift_arrives_while_a_bubble_is_open()
    {
        using var game = GameHost.StartOnMap(folder);
        // Signs in without the guest book, so that nothing has given the gift before it is started
        // by hand below.
        GameServer.SignIn(new("78", "of Zoe", "Zoe"));
        game.Tap("Tap rabbit").Step(1);
        InvokeHelper.Instance.Run(UIGuestBookPopup.GiveLatePresent());
        game.Step(5);
        // The coins have arrived, and the bubble has not been closed by it.
        Assert.Equal((6000, true), (GameHost.Game.GetCoins(), UIGameWindow.IsMessageShown));
    }

    [Fact]
    public void Loading_a_save_in_another_language_switches_the_game_to_that_language()
    {
        using (var game = Start("first"))
        {
            // The language can be switched only once its bundle is on offer.
            game.WaitFor(() => AssetBundlesLoader.Instance.Offered.ContainsKey("lang_es"));
            Language.SwitchLanguage(LanguageCode.ES);
            Sign(game, "Maple", "open sesame");
            // Earn raises the level and waits for the upload, so the save with the language is on
            // the server before the game closes.
            Earn(game, 7000);
        }
        using var second = Start("second");
        second.WaitFor(() =>
            AssetBundlesLoader.Instance.Offered.Count > 0 && BackGroundBundlesLoader.Instance.State == BackGroundBundlesLoader.LoadingState.Done
        );
        Sign(second, "Maple", "open sesame");
        second.WaitFor(() => Language.CurrentLanguage() == LanguageCode.ES);
    }

    /// <summary>
    /// Both computers run Maple's game at once. The second chooses its own save, with which the
    /// 20,001 coins of the first are given up, and the first must not bring them back by itself.
    /// </summary>
    [Fact]
    public void A_save_given_up_on_one_computer_does_not_return_from_another_that_still_runs_it()
    {
        PlayOnFirst();
        using var second = Start("second");
        Sign(second, "Maple", "open sesame");
        second.WaitFor(() => GameServer.Instance.IsServerUpToDate && GameHost.Game.GetCoins() == 7001);
        using var first = Start("first");
        first.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        StorageController.Progress.HighestLevel = 9;
        Earn(first, 20_000);

        second.App.MakeCurrent();
        // The second computer still plays on from 7001 coins, so its upload meets the newer save
        // of the first and the player is asked.
        GameHost.Game.AddRewardCoins(1);
        second.WaitFor(() => second.IsOpen("SavesResolverWindow"));
        second.Step(1).Tap("SavesResolver.Here.Choose").Step(1).Tap("Button.Yes");
        second.WaitFor(() => CoinsOnServer() == 7002);

        // The question opens on the computer that still runs the given-up save, and not on the other.
        first.App.MakeCurrent();
        GameHost.Game.AddRewardCoins(1);
        first.WaitFor(() => first.IsOpen("SavesResolverWindow"));
        second.App.MakeCurrent();
        // A further upload from the chosen save must go through without another question.
        Earn(second, 7500);
        Assert.False(second.IsOpen("SavesResolverWindow"));
    }

    [Fact]
    public void A_save_question_that_is_still_queued_opens_at_once_if_the_player_signs_in()
    {
        using var game = Start("first");
        game.WaitFor(() => CoinsOnServer() == 1000);
        // The question does not open over this tab. It waits until the player returns to the map
        // or, as tested here, signs in.
        UIGameWindow.Instance!.OpenTab(BottomMenu.Settings);
        UploadFromOtherComputer(coins: 9000);
        GameHost.Game.AddRewardCoins(1);
        // Window also finds one that is queued, while IsOpen is true only for one that is shown.
        // The two checks together prove that the question is waiting.
        game.WaitFor(() => game.Window("SavesResolverWindow") != null);
        Assert.False(game.IsOpen("SavesResolverWindow"));
        Sign(game, "Maple", "open sesame");
        game.WaitFor(() => game.IsOpen("SavesResolverWindow"));
    }

    [Fact]
    public void Closing_the_guest_book_during_sign_in_still_gives_the_gift_once()
    {
        using var game = Start("first");
        // In the first round Maple is new and writes her word twice. In the second she is known,
        // and a repeated gift would show as 11,000 coins.
        for (int i = 0; i < 2; i++)
        {
            UIMainController.Open<UIGuestBookPopup>();
            game.Step(1).Tap("Guest").Type("Maple").Tap("Word").Type("open sesame").Tap("GuestBook.Sign");
            if (i == 0)
                game.WaitFor(() => WriteWordAgain(game));
            // Closes the book while the sign-in is still under way.
            game.Press(Key.Escape);
            WaitForSignIn(game);
            WaitForSave(game);
            Assert.Equal(6000, GameHost.Game.GetCoins());
            Assert.True(StorageController.Progress.GiveFBGift);
            SignOut(game);
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_power_loss_right_after_signing_in_does_not_lose_the_gift()
    {
        using var game = Start("first");
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Tap("Guest").Type("Maple").Tap("Word").Type("open sesame").Tap("GuestBook.Sign");
        WaitForSignIn(game);
        // Only the shortest step follows, so the gift must have been saved together with the
        // sign-in and not some time later.
        game.Step();
        using var again = GameHost.StartOnMap(CopyAfterKill(Path.Combine(folder, "first")));
        Assert.Equal(6000, GameHost.Game.GetCoins());
    }

    [Fact]
    public void A_power_loss_right_after_signing_in_does_not_cost_the_player_their_clan_and_friends()
    {
        using var game = Start("first").WaitFor(() => GameServer.Instance.IsServerUpToDate);
        // The tag identifies the account on the server. A different one after the restart would
        // mean that the player has lost what belongs to it.
        string player = AppUtils.GetUserTag();
        game.Step(6);
        WriteName(game, "Maple");
        WaitForSignIn(game);
        game.Step(1);
        game.WaitFor(() => GameServer.Instance.IsOnline);
        string data = CopyAfterKill(Path.Combine(folder, "first"));
        // Only the backup copies were flushed to the disk.
        foreach (string backup in Directory.GetFiles(data, "*.last"))
            File.WriteAllBytes(Path.ChangeExtension(backup, null), []);
        using var again = Start(data).WaitFor(() => GameServer.Instance.IsServerUpToDate);
        Assert.Equal(player, AppUtils.GetUserTag());
    }

    /// <summary>
    /// With a first level of 5, a distance of 3 and at most 3 reminders, they come at levels 5, 8
    /// and 11. Level 14 would be the fourth and is left out.
    /// </summary>
    [Fact]
    public void Players_who_have_not_signed_in_are_reminded_a_limited_number_of_times_some_levels_apart()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection)).WaitFor(() => GameServer.Instance.IsOnline);
        var settings = GameHost.Game.GameSettings;
        (settings.facebook_reminder_min_level, settings.levels_between_facebook_reminder, settings.max_display_attempts_facebook_reminder) = (5, 3, 3);
        var reminder = new GuestBookTooltip();
        var told = new List<int>();
        for (int level = 1; level < 20; level++)
        {
            StorageController.Progress.Level = level;
            // The second visit checks that the reminder does not come again at the same level.
            for (int visit = 0; visit < 2; visit++)
            {
                if (!reminder.IsReady(GameHost.Game))
                    continue;
                told.Add(level);
                reminder.Show();
                game.Step(1);
                Assert.True(game.IsOpen("FacebookSignIn"));
                game.Tap("Close").Step(1);
                // Only one window may open by itself until the player has played again.
                Assert.False(UIGameWindow.MayInterrupt);
                // Counts as playing again, so the next reminder is not held back merely because a
                // window has just been shown.
                game.VisitMachine();
            }
        }
        Assert.Equal([5, 8, 11], told);

        // Zero means no limit here: three reminders have been shown, and another is ready.
        settings.max_display_attempts_facebook_reminder = 0;
        Assert.True(reminder.IsReady(GameHost.Game));
        connection.IsCut = true;
        // Gives the game something to send, by which it notices that the connection is gone. There
        // is no reminder while signing in is impossible.
        StorageController.Instance.SaveAll();
        game.WaitFor(() => !GameServer.Instance.IsOnline);
        Assert.False(reminder.IsReady(GameHost.Game));
        connection.IsCut = false;
        game.WaitFor(() => reminder.IsReady(GameHost.Game));
        Sign(game, "Zoë", "open sesame");
        Assert.False(reminder.IsReady(GameHost.Game));
    }

    /// <summary>
    /// A word that fits no account is not refused but taken for that of a new guest, who has to
    /// repeat it. Two different wrong words thus never create an account, and the right one signs
    /// in at once because it is known.
    /// </summary>
    [Fact]
    public void A_mistyped_password_changes_nothing_because_new_guests_write_theirs_twice()
    {
        PlayOnFirst();
        using var game = Start("second");
        game.WaitFor(() => CoinsOnServer() == 1000);
        UIMainController.Open<UIGuestBookPopup>();
        game.Step(1).Tap("Guest").Type("Maple").Press(Key.Tab);
        foreach (string mistyped in (string[])["open sesam", "open sesami"])
        {
            game.Type(mistyped).Press(Key.Enter);
            // The emptied field is the sign that the guest book has dealt with the word and waits
            // for the next.
            game.WaitFor(() => game.Find<TextField>("Word").Text == "").Step(1);
            Assert.Equal((null, 1000, true), (Device.SocialNetwork.User, GameHost.Game.GetCoins(), game.IsOpen("FacebookSignIn")));
        }

        game.Type("open sesame").Press(Key.Enter);
        game.WaitFor(() => App.Root.GetAllInChildren<Label>().Exists(static label => label.Text == Language.Get("GuestBook.WelcomeBack", "Maple")));
        game.WaitFor(() => GameHost.Game.GetCoins() == 7001);
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The first word is "open sesame". The repetition "open sesami" differs and is reported, and
    /// the third entry equals the first again, which is enough.
    /// </summary>
    [Fact]
    public void A_new_guest_who_mistypes_their_password_the_second_time_is_told_and_needs_only_one_more_try()
    {
        using var game = Start("first");
        WriteName(game, "Maple");
        // Each pair holds the text that must be shown before the word is typed, and then that
        // word.
        foreach (var (textKey, word) in (ReadOnlySpan<(string, string)>)[("GuestBook.WordAgain", "open sesami"), ("GuestBook.WordStillNew", "open sesame")])
        {
            game.WaitFor(() => game.Find<TextField>("Word").Text == "").Step(1);
            Assert.Contains(App.Root.GetAllInChildren<Label>(), label => label.Text == Language.Get(textKey, "Maple"));
            game.Type(word).Press(Key.Enter);
        }

        game.WaitFor(() => GameServer.SignedInUser != null);
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Accounts that were created by an earlier build must still be found, also those from the time when the guest book took only 16 characters.
    /// </summary>
    [Theory]
    [InlineData("Mia Lindgren-östb", "Mia Lindgren-öst", "2729909743800633695", "F84A97C940F018C35B24F3FBC1E4302A8B1B77A90445E81A6C85CCC39322C862")]
    [InlineData("Mia Lindgren-ös🎪", "Mia Lindgren-ös", "4514783734325862079", "82D5F3E3B3B18FBD2B409E4D898756AA66F5686FA592D54C554716940BACFA9E")]
    public void A_name_always_leads_to_the_same_account_and_a_long_one_to_that_of_its_first_16_characters(string name, string start, string id, string token)
    {
        using var game = GameHost.StartOnMap();
        var found = new List<SocialUser>();
        // The first name has 17 characters and loses its last. In the second, the tent takes two
        // UTF-16 units, the 16th and 17th, so a cut after 16 would split it. It is dropped whole,
        // which leaves 15.
        foreach (string typed in (string[])[name, start])
            Device.SocialNetwork.FindAccount(typed, "open sesame", found.Add);
        game.WaitFor(() => found.Count == 2);
        // All the typed forms must give the stored id and token, since a different result would
        // lead existing players to an empty account.
        Assert.All(found, user => Assert.Equal((id, token), (user.Id, user.Token)));
    }

    /// <summary>A connection to another kind of server. An earlier build only tells whether it knows a guest.</summary>
    sealed class OtherServerConnection(string knows = """{"status":"ok","data":{"known":true}}""", HttpStatusCode status = HttpStatusCode.OK)
        : DelegatingHandler(new SocketsHttpHandler())
    {
        /// <summary>
        /// The request still goes to the real server, and only the answer about known names is
        /// replaced. Logins and saves work as usual.
        /// </summary>
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var answer = await base.SendAsync(request, cancellation);
            if (request.RequestUri!.AbsolutePath.EndsWith("link.known"))
                (answer.Content, answer.StatusCode) = (new StringContent(knows), status);
            return answer;
        }
    }

    sealed class SaveRefusingConnection() : DelegatingHandler(new SocketsHttpHandler())
    {
        /// <summary>
        /// Throws before anything is sent, so the server never sees a save from this connection,
        /// while logins and other requests pass.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation) =>
            request.RequestUri!.AbsolutePath.EndsWith("state.save")
                ? throw new HttpRequestException("the connection broke")
                : base.SendAsync(request, cancellation);
    }

    [Fact]
    public void Friends_in_the_social_network_are_friends_in_the_game()
    {
        string friend = CreateAnn();
        using var game = GameHost.StartOnMap(folder, prepare: () =>
        {
            UseServer();
            // Set before the game starts, so that Zoe is already the user of the network at the
            // first login.
            Device.SocialNetwork = new NetworkWithFriends();
        });
        bool isFriend = false;
        game.WaitFor(() =>
        {
            // The answer arrives some time after the request, perhaps during a later poll. The
            // "or" assignment keeps a match that was found once, even if another answer comes
            // without it.
            GameServer.Instance.RequestTavFriendList().OnSuccess(answer => isFriend |= answer.arrfriendinfo.Exists(player => player.usertag == friend));
            game.Step(.5f);
            return isFriend;
        });
    }

    // Creates a player Ann who has Zoe among her friends in the social network. Returns Ann's tag.
    string CreateAnn()
    {
        // The extra fields are added to the login and tie Ann's account to the id "77". Zoe's
        // network names this id as a friend.
        var ann = LogIn("tablet", ""","facebooktoken":"of Ann","facebookid":"77" """).Result;
        // Sent in Ann's session, so the list counts as hers. "78" is the id of Zoe in
        // NetworkWithFriends.
        Post("facebook.sendmyfriendlist", """{"fbfriendidlist":["78"]}""", ann.Session).Wait();
        // The friends of other players change nothing.
        Post("facebook.sendmyfriendlist", """{"fbfriendidlist":["77"]}""", LogIn("laptop").Result.Session).Wait();
        return ann.Tag;
    }

    /// <summary>
    /// A network in which Zoe is signed in from the start, so the test needs no guest book.
    /// </summary>
    sealed class NetworkWithFriends : ISocialNetwork
    {
        public SocialUser? User { get; } = new("78", "of Zoe", "Zoe");

        /// <summary>
        /// Gives Zoe's id for whatever player is asked about.
        /// </summary>
        public string? FindUserId(string player) => User?.Id;

        /// <summary>
        /// Ann has the id "77". The test creates no player for "79", so the list also holds a
        /// friend who is not in the game.
        /// </summary>
        public IReadOnlyList<string> Friends => ["77", "79"];

        /// <summary>
        /// Does not call whenDone, so a sign-in through the guest book would not finish with this
        /// network.
        /// </summary>
        public void FindAccount(string name, string word, Action<SocialUser> whenDone) { }

        public void LogIn(SocialUser user) { }
    }
}
