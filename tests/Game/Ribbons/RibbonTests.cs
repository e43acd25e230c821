/*
 * Checks how achievements are earned, recorded in the save and announced by a popup, and whether
 * the settings rows behind them are complete. Most tests raise a figure of the saved progress,
 * such as the number of spins, and step the game until it notices. Recording and announcing are
 * separate steps: Has sees the first, IsOpen the second, and several tests look at the time
 * between them, when an open window or turning reels hold the popup back.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ribbons;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Core.Settings;

namespace Hopreel.Tests.Game.Ribbons;

public sealed class RibbonTests : FolderTest
{
    /// <summary>
    /// Reads the saved progress and not the screen, so it is already true while the popup still
    /// waits.
    /// </summary>
    static bool Has(AchievementIds id) => StorageController.Progress.CompletedAchievements.Exists(known => known.id == (int)id);

    [Fact]
    public void An_achievement_is_shown_once_and_saved()
    {
        using (var game = GameHost.StartOnMap(folder))
        {
            StorageController.Progress.Spin = 10;
            // Ten spins are enough for CompleteTutorial.
            game.StepUntil(() => game.IsOpen("AchievementPopup"));
            Assert.True(Has(AchievementIds.CompleteTutorial));
            game.StepUntil(() => !game.IsOpen("AchievementPopup"));
            game.Step(5);
            Assert.False(game.IsOpen("AchievementPopup"));
            // The second game below loads this save. Without it, the check there would start from
            // nothing.
            StorageController.Instance.SaveAll();
            Assert.Empty(game.Errors);
        }
        using (var game = GameHost.StartOnMap(folder))
        {
            game.Step(5);
            Assert.False(game.IsOpen("AchievementPopup"));
            // The saved spin count still meets the condition after the restart, so a game that
            // ignored the record would add a second entry here.
            Assert.Single(StorageController.Progress.CompletedAchievements);
        }
    }

    [Fact]
    public void The_achievement_popup_waits_for_open_windows_and_comes_back_only_once_if_one_opens_too_early()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        // The achievement is earned behind the settings window: it is recorded at once, but the
        // popup has to wait.
        StorageController.Progress.Spin = 100;
        game.Step(3);
        Assert.True(Has(AchievementIds.Spin100));
        Assert.False(game.IsOpen("AchievementPopup"));
        game.Press(Key.Escape).StepUntil(() => game.IsOpen("AchievementPopup"));
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        Assert.False(game.IsOpen("AchievementPopup"));

        // The player has had no time to read it, so it opens again.
        game.Press(Key.Escape).StepUntil(() => game.IsOpen("AchievementPopup"));
        // The second interruption comes just as early as the first, but now the popup must stay
        // away, or it could return after each window.
        UIMainController.Open<UISettingsWindow>();
        game.Step(1).Press(Key.Escape).Step(5);
        Assert.False(game.IsOpen("AchievementPopup"));

        // At the slot machine the popup opens between two spins.
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        StorageController.Progress.Spin = 1000;
        game.StepUntil(() => game.IsOpen("AchievementPopup"));
        // A window that the player opens after leaving the machine hides the popup, too.
        game.Press(Key.Escape).Step(.5f);
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        Assert.False(game.IsOpen("AchievementPopup"));
    }

    [Fact]
    public void A_ribbon_that_the_player_taps_opens_their_profile_and_does_not_come_back()
    {
        using var game = GameHost.StartOnMap();
        StorageController.Progress.Spin = 10;
        // The profile covers the popup soon after it opened, which would otherwise bring it back
        // as in the test above. A tap shows that the player has noticed it.
        game.StepUntil(() => game.IsOpen("AchievementPopup")).Step(.5f).Tap("Achievement").Step(1);
        Assert.True(game.IsOpen("UserProfilePopup"));
        game.Press(Key.Escape).Step(4);
        Assert.False(game.IsOpen("AchievementPopup"));
    }

    [Fact]
    public void A_window_that_opens_by_itself_on_the_map_comes_before_the_achievement_popup()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        StorageController.Progress.Spin = 10;
        // Both the popup and this window now wait for the settings window to close. The loop below
        // stops at whichever opens first, so the assertion after it decides the order.
        InvokeHelper.Invoke(() => UIMainController.Open<UIAboutPopup>(), UIGameWindow.WaitUntilMayOpenWindow(2));
        game.Press(Key.Escape).StepUntil(() => game.IsOpen("AboutPopup") || game.IsOpen("AchievementPopup"));
        Assert.True(game.IsOpen("AboutPopup"));
    }

    [Fact]
    public void The_achievement_popup_does_not_reveal_a_win_before_the_reels_stop()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(5);
        // Fixes the outcome of the spin, so that it earns ThreeStars1 without depending on chance.
        var slot = SlotController.Instance;
        (slot.DdaController.EnableDDA, slot.DdaController.dDAPresetTaskType) = (false, DdaController.DDAPresetTaskType.TripleStar);
        slot.Spin_Click();
        // Within this time the game checks for new achievements.
        game.App.Step(.5f);
        // The win is recorded while the popup is still held back. It may open only when ReelsSpin
        // is false.
        Assert.True(Has(AchievementIds.ThreeStars1));
        Assert.False(game.IsOpen("AchievementPopup"));
        game.StepUntil(() => game.IsOpen("AchievementPopup"));
        Assert.False(slot.ReelsSpin);
    }

    [Fact]
    public void Losing_a_heart_restarts_the_count_of_levels_in_a_row()
    {
        using var game = GameHost.StartOnMap();
        // Levels 2, 3 and 4 would be three in a row, but the heart lost before level 4 makes that
        // one the first of a new row. Levels 5 and 6 then complete it.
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
    public void Each_achievement_has_exactly_one_settings_row_and_each_ribbon_has_a_picture_and_text()
    {
        using var game = GameHost.StartOnMap();
        // Both sides are sorted and compared as whole lists, so a missing row fails as well as a
        // duplicate one.
        Assert.Equal(Enum.GetValues<AchievementIds>().Order(), Achievement.All.Select(row => row.uid).Order());
        foreach (var ribbon in Achievement.Ribbons)
        {
            // The steps must be listed by rising threshold.
            Assert.Equal(ribbon.OrderBy(step => step.atLeast), ribbon);
            // A description that starts with the key's own prefix counts as a missing text.
            Assert.All(ribbon, step => Assert.True(App.Art.Has(step.Icon) && !step.Description.StartsWith("Ribbon.")));
        }
    }

    [Fact]
    public void The_players_own_profile_shows_all_ribbons_and_how_far_the_player_has_come()
    {
        using var game = GameHost.StartOnMap();
        StorageController.Progress.Spin = 100;
        game.StepUntil(() => Has(AchievementIds.Spin100));
        UIUserProfilePopup.OpenOwn();
        game.Step(1);
        // This is the second of four steps.
        Assert.Equal("social/rosette-2", Shown("spins").Picture!.Name);
        // Full opacity marks a ribbon that the player has earned. With nothing but spins in the
        // progress, the others must look different.
        Assert.Equal(["spins"], Achievement.Ribbons.Select(ribbon => ribbon.Key).Where(figure => Shown(figure).Opacity == 1));

        game.Tap("Ribbon.spins").Step(1);
        var texts = App.Root.GetAllInChildren<Label>().Select(label => label.Text);
        // The details name both the present count, 100, and the next goal, 1000.
        Assert.Contains(Language.GetPluralized("Ribbon.spins", 100), texts);
        Assert.Contains(Language.Get("Ribbon.Next", Language.GetPluralized("Ribbon.spins", 1000)), texts);

        // Looks the ribbon up anew at each call, by the key of its figure.
        Rosette Shown(string figure) => game.Find($"Ribbon.{figure}")!.GetInChildren<Rosette>()!;
    }

    [Fact]
    public void Every_achievement_row_names_a_known_figure()
    {
        using var game = GameHost.StartOnMap();
        // A row refers to its figure by name, so a misspelt name would otherwise go unnoticed
        // until the row is used.
        Rows.AssertNamesExist("achievementsData", Achievement.All.Select(row => row.figure), name => Achievement.Ribbons.Any(ribbon => ribbon.Key == name));
    }
}
