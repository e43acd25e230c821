/*
 * Checks how letters arrive, wait, open and pay, how days are counted as visits, and how lives
 * wait in the inbox while the hearts are full. Many tests start the game several times on the same
 * folder, because the save must carry letters, gifts and visits from one run to the next. A kill
 * is played by copying the folder while the game still runs and starting the next game on the
 * copy. Coins and Letters read static state, so they refer to the game that is running at that
 * moment.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Mail;

namespace Hopreel.Tests.Game.Social;

/// <summary>Letters from the characters of the fair, and lives that wait in the save.</summary>
public sealed class MailTests : FolderTest
{
    /// <summary>
    /// What the player owns, including coins still on their way to the counter.
    /// GameHost.Game.GetCoins() gives the lower number until they have landed.
    /// </summary>
    static int Coins => GameHost.Owned(SoftCurrencyType.Coins);

    static MailManager Letters => MailManager.Instance;

    [Fact]
    public void The_letter_after_an_update_gives_its_coins_on_opening_and_counts_them_up_in_ten_steps()
    {
        // The first run only leaves a save behind, so that the next start counts as an update.
        using (var before = GameHost.StartOnMap(folder))
            Assert.Empty(Letters.mails);
        using (var game = StartUpdated(greets: true))
        {
            game.StepUntil(() => game.IsOpen("MailPopup"));
            // The letter has paid and left the letterbox as soon as it is open, although the
            // counter still stands at 1000. A kill from here on cannot lose the gift or repeat it.
            Assert.Equal((2000, 0), (Coins, Letters.mails.Count));
            Assert.Equal(1000, GameHost.Game.GetCoins());
            // Getting a letter does not count as play, so it cannot cause a question which save to keep.
            Assert.Empty(StorageController.Instance.data.UpdateMoments().Stretches);
            game.Step(1);
            // The second tap must neither pay again nor disturb the counting.
            game.Tap("Post.Take").Tap("Post.Take");
            var landed = new List<int>();
            float seconds = 0;
            for (; game.IsOpen("MailPopup"); seconds += App.FrameLength)
            {
                game.Step();
                // Notes each new value of the counter once. While the list is empty, the
                // comparison is with the 1000 coins from before.
                if (GameHost.Game.GetCoins() is var coins && coins != landed.LastOrDefault(1000))
                    landed.Add(coins);
            }
            Assert.InRange(seconds, 1.8, 2.3);
            // The range runs from 11 to 20, so the counter must show 1100, 1200 and so on up to
            // 2000.
            Assert.Equal(Enumerable.Range(11, 10).Select(part => part * 100), landed);
            Assert.Empty(game.Errors);
        }
        // The build is the same as in the last run, so the letter must not come a second time.
        using var again = StartUpdated(greets: true);
        again.Step(3);
        Assert.Equal((2000, false), (Coins, again.IsOpen("MailPopup")));
    }

    [Theory, InlineData("kill"), InlineData("close"), InlineData("another"), InlineData("two taps")]
    public void An_interrupted_letter_gives_its_gifts_exactly_once(string how)
    {
        var game = GameHost.StartOnMap(folder);
        Letters.AddMail("UpdateApp");
        Letters.AddMail("Welcome");
        Letters.OpenNext();
        // The letter is already open, so opening it again is refused and cannot pay twice.
        if (how == "two taps")
            Assert.False(Letters.Open("UpdateApp"));
        game.Step(.5f);
        if (how == "close")
            game.Press(Key.Escape).Step(3);
        if (how == "another")
        {
            // Opens the second letter while the first is still on screen. The gifts of both must
            // arrive.
            Letters.OpenNext();
            game.Step(1).Press(Key.Escape).Step(3);
        }
        // The gifts must arrive in this run already. The next start would also credit them.
        if (how is "close" or "another")
            Assert.Empty(StorageController.Progress.PendingRewards);
        // The copy has to be made before Dispose, so that it holds only what a killed game would
        // have left on the disk.
        string left = how == "kill" ? CopyAfterKill(folder) : folder;
        game.Dispose();
        using var next = GameHost.StartOnMap(left);
        next.Step(3);
        // The player starts with 1000 coins. The first letter adds 1000, and Welcome another 500
        // if it was opened too.
        Assert.Equal((how == "another" ? 2500 : 2000, 0), (GameHost.Game.GetCoins(), StorageController.Progress.PendingRewards.Count));
        Assert.Equal(how == "another" ? [] : ["Welcome"], Letters.mails);
    }

    [Fact]
    public void A_letter_on_its_way_stays_in_the_letterbox_if_the_player_starts_something_else()
    {
        using (GameHost.StartOnMap(folder)) { }
        using var game = StartUpdated(greets: true);
        // Waits for the moment when the postman is in flight but the letter is not yet open.
        game.StepUntil(() => UIGameWindow.Instance!.TopContainerForFlyingTrans.GetInChildren<Postman>() != null);
        game.Choose("Booth").Step(2);
        Assert.Equal((false, 1), (game.IsOpen("MailPopup"), Letters.mails.Count));
    }

    [Fact]
    public void Letters_arrive_by_day_and_level_and_those_without_a_text_wait_for_their_content_bundle()
    {
        using (GameHost.StartOnMap(folder))
            Assert.Empty(Letters.mails);
        using var game = GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddDays(3) });
        GameHost.Game.InvokeLevelReached(6);
        Assert.Equal(["Welcome", "Lamps"], Letters.mails);
        // The counter of hearts shows only the lives in the inbox.
        Assert.Equal((2, 0), (MessagesManager.Instance.Count, MessagesManager.Instance.LifeCount));
        // Put in front, it would be the next letter to open. OpenNext must pass over it, open
        // Welcome and leave the other two in their order.
        Letters.mails.Insert(0, "OfMissingBundle");
        Letters.OpenNext();
        game.Step(1);
        Assert.True(game.IsOpen("MailPopup"));
        Assert.Equal(["OfMissingBundle", "Lamps"], Letters.mails);
    }

    [Fact]
    public void A_day_counts_as_visited_even_if_the_game_is_killed()
    {
        string left = folder;
        for (int day = 0; day < 3; day++)
        {
            using var game = GameHost.StartOnMap(left, settings => settings with { StartTime = settings.StartTime.AddDays(day) });
            game.Step(60);
            Assert.Equal(day + 1, StorageController.Part<MailData>().visits);
            // Copied before the game is disposed at the end of the round, so the next day builds
            // only on what was already saved during play.
            left = CopyAfterKill(left);
        }
    }

    // While the game is minimised or the computer sleeps, no frames run. Right after that, the game does not know the server's time yet.
    [Theory, InlineData(false), InlineData(true)]
    public void A_day_counts_as_visited_if_the_game_was_open_overnight(bool sleeps)
    {
        using var game = GameHost.StartOnMap(folder);
        GameServerTimer.UpdateServerTS(App.Clock.UtcMilliseconds);
        _ = sleeps ? game.Skip(TimeSpan.FromDays(1)) : game.Minimise().Idle(TimeSpan.FromDays(1)).Restore().Step();
        // Only when the server's time is known again can the next frame notice the new day.
        GameServerTimer.UpdateServerTS(App.Clock.UtcMilliseconds);
        game.Step();
        Assert.Equal(2, StorageController.Part<MailData>().visits);
    }

    [Fact]
    public void A_day_counts_as_visited_once_in_a_save_adopted_from_another_computer()
    {
        string elsewhere;
        using (GameHost.StartOnMap(folder))
            elsewhere = $"{StorageController.Instance.data}";
        using var game = GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddDays(1) });
        for (int time = 0; time < 2; time++)
        {
            // In the first round the adopted save is from yesterday with one visit, so today is
            // added and makes two. In the second round it already contains today and must stay at
            // two.
            GameServer.SwitchToSave(FieldJson.Read<SaveUserData>(elsewhere));
            game.Step(3);
            Assert.Equal(2, StorageController.Part<MailData>().visits);
            elsewhere = $"{StorageController.Instance.data}";
        }
    }

    [Fact]
    public void The_counter_of_hearts_has_one_badge_even_after_a_switch_to_another_save()
    {
        using var game = GameHost.StartOnMap(folder);
        // The game adopts a copy of its own save, which must not add a second badge to the
        // counter.
        GameServer.SwitchToSave(FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}"));
        game.Step(3);
        Assert.Single(UIGameWindow.Instance!.Hearts.Children, static child => child.Name == "Lives");
    }

    [Fact]
    public void The_letterbox_badge_is_red_only_for_letters_with_gifts_and_only_until_it_is_opened()
    {
        using var game = GameHost.StartOnMap();
        StorageController.Progress.Spin = 1;
        // Includes inactive objects, so the badge is found even while there is nothing for it to
        // show.
        var badge = game.Find("Inbox")!.GetInChildren<Badge>(includeInactive: true)!;
        Assert.Equal((false, "!"), After("Sea"));
        Assert.Equal((true, "2"), After("Welcome"));
        // Opening the inbox takes away the red but not the number, since both letters are still
        // unread.
        game.Tap("Inbox").Step(1).Press(Key.Escape).Step(1);
        Assert.Equal((false, "2"), (badge.IsRed, badge.GetInChildren<Label>()!.Text));
        Assert.Equal((true, "3"), After("Week"));

        (bool, string) After(string letter)
        {
            Letters.AddMail(letter);
            // The badge needs a frame to take in the new letter before it is read.
            game.Step();
            return (badge.IsRed, badge.GetInChildren<Label>()!.Text);
        }
    }

    [Theory, InlineData("Inbox"), InlineData("Lives")]
    public void Lives_received_with_full_hearts_wait_in_the_inbox_until_a_heart_is_missing(string by)
    {
        using (var game = GameHost.StartOnMap(folder))
        {
            // All hearts are full, so the three lives wait in the inbox.
            GameHost.Game.RefillHearts(3);
            game.Step();
            Assert.Equal((0, 3), (MessagesManager.Instance.Count, Assert.Single(MessagesManager.Instance.Entries).Count));
        }
        using (var game = GameHost.StartOnMap(folder))
        {
            // Makes room for exactly one life. The three lives come from the save of the previous
            // run.
            GameHost.Game.RemoveOneHeart();
            game.Step().Tap(by).Step(1);
            Assert.True(game.IsOpen("InboxPopup"));
            // There is no game server. The lives appear once the request for its letters has failed.
            game.StepUntil(() => game.Find("Inbox.Take") != null);
            // The place is worked out once, so the second tap hits the same spot even if the
            // button has changed or gone.
            var take = Host.Middle(game.Find("Inbox.Take")!);
            game.TapAt(take).TapAt(take).Step(3);
            // The first tap fills the hearts from four to five and leaves two of the three lives.
            // The second must not use up another.
            Assert.Equal((5, 2), (GameHost.Game.GetHearts(), MessagesManager.Instance.Entries.Single().Count));
        }
    }

    // Starts the game as its next build.
    GameHost StartUpdated(bool greets) =>
        GameHost.StartOnMap(folder, prepare: () => ResourceManager.GetGeneralSettings().androidVersionCode = "2", greets: greets);
}
