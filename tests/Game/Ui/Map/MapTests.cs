/*
 * Covers the notice board and the rabbit on the map and at the machine. The board's tests step
 * through its PagedView or read its captions; the rabbit's tests read the key of the caption in
 * its bubble, which stays the same in any language. Statistics and spins are set directly instead
 * of being played.
 */
using Hopreel.Common.Ui;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Tests.Game.Ui.Map;

public class MapTests
{
    [Fact]
    public void The_notice_board_turns_its_pages_by_itself_and_shows_the_coins_won()
    {
        using var game = GameHost.StartOnMap();
        // Coins for gold on the reels, and for a line of stars.
        MachineStatistics.Instance.OnSpinWinCoin(450);
        // Both kinds add up to the number looked for below: 450 + 800 = 1250.
        MachineStatistics.Instance.OnLineCoins(800);
        var board = game.Find("NoticeBoard")!.GetInChildren<PagedView>()!;
        var seen = new HashSet<int>();
        // Allows eight seconds a page. The set ignores repeats, so its size reaches PageCount only
        // if each page had its turn.
        for (int second = 0; second < 8 * board.PageCount; second++)
        {
            seen.Add(board.Page);
            game.Step(1);
        }
        Assert.Equal(board.PageCount, seen.Count);
        Assert.Contains(board.GetAllInChildren<Label>(), words => words.Text.Contains(Language.FormatNumber(1250)));
    }

    [Fact]
    public void A_tap_on_a_dot_of_the_notice_board_turns_to_its_page()
    {
        using var game = GameHost.StartOnMap();
        var board = game.Find("NoticeBoard")!;
        var pages = board.GetInChildren<PagedView>()!;
        // Runs backwards, so each tap after the first asks for a page other than the current one.
        for (int page = pages.PageCount - 1; page >= 0; page--)
        {
            game.Tap(board.GetInChildren<PageDots>()!.Children[page]);
            Assert.Equal(page, pages.Page);
        }
    }

    [Fact]
    public void Each_tap_on_the_rabbit_shows_another_tip_even_the_first_one_on_its_invitation_to_tap()
    {
        using var game = GameHost.StartOnMap(greets: true, features: new InterfaceFeature());
        StorageController.Progress.Spin = 10;
        // Waits for the bubble that comes by itself. Its key goes into seen first, so the first
        // tap may not repeat it.
        game.VisitMachine().StepUntil(() => Shown() != null);
        var seen = new HashSet<string> { Shown()! };
        for (int tap = 0; tap < 3; tap++)
        {
            game.Tap("Tap rabbit").Step(.5f);
            // Add returns false for a key that was shown before.
            Assert.True(seen.Add(Shown()!));
        }
        game.TapAt(new(0, 500)).Step(.5f);
        Assert.Null(Shown());

        // Null means that no bubble is shown.
        static string? Shown() => UIGameWindow.Instance!.GetInChildren<BubbleTip>()?.GetInChildren<Caption>()!.Key;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_rabbit_looks_out_of_its_hat_as_long_as_its_bubble_is_shown(bool byItself)
    {
        using var game = GameHost.StartOnMap(greets: byItself, features: new InterfaceFeature());
        var rabbit = (Skeleton)game.Find("Tap rabbit")!.Parent!;
        // The height of a bone tells whether the rabbit is out: above -20 it looks out, below -300
        // it is down in the hat.
        float Height() => rabbit.Player.BonePosition("rabbit").Y;
        StorageController.Progress.Spin = 10;
        if (byItself)
            game.VisitMachine().StepUntil(() => UIGameWindow.Instance!.GetInChildren<BubbleTip>() != null).Step(1);
        else
            game.Tap("Tap rabbit").Step(1);
        for (int second = 0; second < 10; second++)
        {
            Assert.NotNull(UIGameWindow.Instance!.GetInChildren<BubbleTip>());
            Assert.True(Height() > -20);
            game.Step(1);
        }
        game.TapAt(new(0, 500)).Step(1);
        Assert.True(Height() < -300);
    }

    [Fact]
    public void The_notice_board_shows_a_new_tip_each_day_even_if_the_game_runs_past_midnight()
    {
        using var game = GameHost.StartOnMap();
        // Includes inactive captions, so the tip is found whichever page is turned up.
        string[] Words() => [.. game.Find("NoticeBoard")!.GetAllInChildren<Caption>(includeInactive: true).Select(words => words.Key)];
        // Must be read before the day is skipped, because Tip.OfTheDay changes with the date.
        string today = Tip.OfTheDay.TextKey;
        Assert.Contains(today, Words());
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.DoesNotContain(today, Words());
        Assert.Contains(Tip.OfTheDay.TextKey, Words());
    }
}
