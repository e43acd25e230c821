using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Ui.Hud;

namespace Hopreel.Tests.Game.Ui.Map;

public class MapTests
{
    [Fact]
    public void The_notice_board_turns_by_itself_and_tells_what_was_won()
    {
        using var game = GameHost.StartOnMap();
        // Gold on the reels, and a star.
        MachineStatistics.Instance!.OnSpinWinCoin(450);
        MachineStatistics.Instance.OnLineCoins(800);
        var board = game.Find("NoticeBoard")!.GetBelow<PagedView>()!;
        var seen = new HashSet<int>();
        for (int second = 0; second < 8 * board.PageCount; second++)
        {
            seen.Add(board.Page);
            game.Step(1);
        }
        Assert.Equal(board.PageCount, seen.Count);
        Assert.Contains(board.GetAllBelow<Label>(), words => words.Text.Contains(Language.Number(1250)));
    }

    [Fact]
    public void The_rabbit_has_a_tip_for_whoever_taps_it_and_a_second_tap_ends_it()
    {
        using var game = GameHost.StartOnMap();
        game.Tap("Tap rabbit").Step(.5f);
        Assert.NotNull(UIGameWindow.Instance!.GetBelow<BubbleTip>());
        game.Tap("Tap rabbit").Step(.5f);
        Assert.Null(UIGameWindow.Instance.GetBelow<BubbleTip>());
    }
}
