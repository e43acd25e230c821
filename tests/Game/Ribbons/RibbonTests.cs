using Hopreel.Game.Ribbons;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Core.Settings;

namespace Hopreel.Tests.Game.Ribbons;

public sealed class RibbonTests : FolderTest
{
    static bool Has(AchievementIds id) => StorageController.Progress.CompletedAchievements.Exists(known => known.id == (int)id);

    [Fact]
    public void What_is_achieved_is_shown_once_and_kept()
    {
        using (var game = GameHost.StartOnMap(folder))
        {
            StorageController.Progress.Spin = 10;
            game.StepUntil(() => game.IsOpen("AchievementPopup"));
            Assert.True(Has(AchievementIds.CompleteTutorial));
            game.StepUntil(() => !game.IsOpen("AchievementPopup"));
            game.Step(5);
            Assert.False(game.IsOpen("AchievementPopup"));
            StorageController.Instance!.SaveAll();
            Assert.Empty(game.Errors);
        }
        using (var game = GameHost.StartOnMap(folder))
        {
            game.Step(5);
            Assert.False(game.IsOpen("AchievementPopup"));
            Assert.Single(StorageController.Progress.CompletedAchievements);
        }
    }

    [Fact]
    public void It_waits_while_a_window_is_open_and_leaves_when_one_opens()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        StorageController.Progress.Spin = 100;
        game.Step(3);
        Assert.True(Has(AchievementIds.Spin100));
        Assert.False(game.IsOpen("AchievementPopup"));
        game.Press(Key.Escape).StepUntil(() => game.IsOpen("AchievementPopup"));
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        Assert.False(game.IsOpen("AchievementPopup"));

        // At the machine it comes between two spins.
        game.Press(Key.Escape).Step(1);
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        StorageController.Progress.Spin = 1000;
        game.StepUntil(() => game.IsOpen("AchievementPopup"));
    }

    [Fact]
    public void It_tells_no_win_that_the_reels_still_hide()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(5);
        var slot = SlotController.Instance!;
        (slot.DdaController.EnableDDA, slot.DdaController.dDAPresetTaskType) = (false, DdaController.DDAPresetTaskType.TripleStar);
        slot.Spin_Click();
        // As long as it takes to look again.
        game.App.Step(.5f);
        Assert.True(Has(AchievementIds.ThreeStars1));
        Assert.False(game.IsOpen("AchievementPopup"));
        game.StepUntil(() => game.IsOpen("AchievementPopup"));
        Assert.False(slot.ReelsSpin);
    }

    [Fact]
    public void A_heart_that_is_lost_begins_the_row_of_levels_anew()
    {
        using var game = GameHost.StartOnMap();
        GameHost.Game.InvokeLevelReached(2);
        GameHost.Game.InvokeLevelReached(3);
        GameHost.Game.RemoveOneHeart();
        GameHost.Game.InvokeLevelReached(4);
        game.Step(1);
        Assert.False(Has(AchievementIds.Complete3LevelWithOutFail));
        GameHost.Game.InvokeLevelReached(5);
        GameHost.Game.InvokeLevelReached(6);
        game.Step(1);
        Assert.True(Has(AchievementIds.Complete3LevelWithOutFail));
    }

    [Fact]
    public void Each_row_of_the_table_is_another_achievement_and_each_ribbon_can_be_shown()
    {
        using var game = GameHost.StartOnMap();
        Assert.Equal(Enum.GetValues<AchievementIds>().Order(), Achievement.All.Select(row => row.uid).Order());
        foreach (var ribbon in Achievement.Ribbons)
        {
            Assert.Equal(ribbon.OrderBy(step => step.atLeast), ribbon);
            Assert.All(ribbon, step => Assert.True(App.Art.Has(step.Icon) && !step.Words.StartsWith("Ribbon.")));
        }
    }

    [Fact]
    public void They_hang_on_the_players_own_page()
    {
        using var game = GameHost.StartOnMap();
        UIUserProfilePopup.OpenOwn();
        game.Step(1);
        foreach (var ribbon in Achievement.Ribbons) Assert.NotNull(game.Find($"Ribbon.{ribbon.Key}"));
    }

    [Fact]
    public void Every_row_names_a_figure_that_is_known()
    {
        using var game = GameHost.StartOnMap();
        Rows.AssertKnown("achievementsData", Achievement.All.Select(row => row.figure), name => Achievement.Ribbons.Any(ribbon => ribbon.Key == name));
    }
}
