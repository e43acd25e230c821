/*
 * Checks that a rainbow makes the player lucky at the machine just as long as it lasts, both in
 * the text of the win panel and in the controller's draws. Time is moved on with Skip, so the end
 * of the rainbow needs no real waiting.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Slot.Wins;

namespace Hopreel.Tests.Game.Slot;

public sealed class RainbowTests : FolderTest
{
    [Fact]
    public void The_machine_stops_promising_luck_when_the_rainbow_has_ended()
    {
        using var game = GameHost.StartOnMap(folder);
        GameHost.Game.AddPendingReward(Goods.Rainbow, 60).GiveAll();
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(7);
        Assert.Equal("Rainbow luck!", App.Root.GetInChildren<WinPanel>()!.Text);
        // The rainbow lasts 60 seconds, so skipping a minute is enough to end it.
        game.Skip(TimeSpan.FromMinutes(1)).Step(7);
        Assert.Equal("Good luck!", App.Root.GetInChildren<WinPanel>()!.Text);
    }

    [Fact]
    public void A_rainbow_makes_the_player_lucky_at_the_machine_until_it_ends()
    {
        using var game = GameHost.StartOnMap(folder);
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        Assert.False(IsLucky());

        UIAnimationAssistant.main.Fly(GameHost.Game.AddPendingReward(Goods.Rainbow, 60));
        // The rainbow lands on the machine's own countdown, which grows for a moment.
        game.StepUntil(() => game.Find("RainbowTime") is { Scale: > 1 }).Step(3);
        Assert.NotNull(game.Find("RainbowTime"));
        Assert.Equal("RainbowTime", UIGameWindow.Instance!.BubbleTarget?.Name);
        Assert.True(IsLucky());

        game.Skip(TimeSpan.FromMinutes(1)).Step(.5f);
        Assert.Null(game.Find("RainbowTime"));
        Assert.False(IsLucky());
        Assert.Empty(game.Errors);

        // Luck is read after a spin of 16 seconds. The rainbow's 60 seconds are long enough to
        // cover the check made while it lasts.
        bool IsLucky()
        {
            SlotController.Instance.Spin_Click();
            game.Step(16);
            return SlotController.Instance.DdaController.IsLucky;
        }
    }
}
