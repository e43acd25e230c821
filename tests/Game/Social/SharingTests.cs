/*
 * Checks the photos that players share: the saved file, the text on the clipboard, and when the
 * slot machine offers its share button. The tests open the share popup directly or through the
 * machine, tap its share button and wait with Await, because the photo is finished some frames
 * later. They then count the files in the pictures folder, decode the picture or read
 * App.Clipboard. Errors that the game has collected are checked at the end of most tests.
 */
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Social.Sharing;
using SkiaSharp;

namespace Hopreel.Tests.Game.Social;

public sealed class SharingTests : FolderTest
{
    /// <summary>
    /// Gives an empty list while the folder does not exist, since Directory.GetFiles would throw.
    /// The same happens when a file has the folder's name.
    /// </summary>
    static string[] Pictures(GameHost game)
    {
        string folder = game.App.Settings.PicturesFolder;
        return Directory.Exists(folder) ? Directory.GetFiles(folder) : [];
    }

    // Short frames give other threads time to render the pictures at full size. After 2 seconds of game time the photo is taken as it is.
    static void Await(GameHost game, Func<bool> answer) => game.WaitFor(answer, frame: .001f).Step(.3f);

    [Fact]
    public void A_shared_photo_is_saved_at_full_resolution_and_its_text_copied_to_the_clipboard()
    {
        // In a small window pictures are rendered small, and other threads render them again for the photo.
        using var game = GameHost.StartOnMap(settings: usual => usual with { DrawsInBackground = true });
        game.TakeScreenshot(270, 480).Dispose();
        UISysSharePopup.Open(SysShareType.Milestone, 7);
        game.Step(1).TakeScreenshot(270, 480).Dispose();
        game.Tap("SettingsWindow.Share");
        Await(game, () => game.Find("share.look") != null);
        // Assert.Single also proves that one tap saves one photo, not several.
        using var picture = SKBitmap.Decode(Assert.Single(Pictures(game)));
        Assert.Equal(1080, picture.Width);
        // Two opposite corners must be opaque, so the photo fills the picture from its first pixel
        // to its last.
        Assert.All([(0, 0), (picture.Width - 1, picture.Height - 1)], corner => Assert.Equal(255, picture.GetPixel(corner.Item1, corner.Item2).Alpha));
        // The edge between the cream paper and the brown line around the scene must be sharp, at most 3 pixels wide.
        var edge = Enumerable.Range(30, 20).Select(x => (int)picture.GetPixel(x, picture.Height / 2).Green).ToArray();
        // The samples are the green values of 20 neighbouring pixels, x from 30 to 49, at half
        // height. They must begin light (over 200) and end dark (under 60). A row such as 230,
        // 230, 150, 90, 40 has two values in between and passes; four or more would mean a blurred
        // edge.
        Assert.True(edge[0] > 200 && edge[^1] < 60 && edge.Count(green => green is > 60 and < 200) <= 3, string.Join(' ', edge));
        Assert.Contains("level 7", App.Clipboard.Text);
        Assert.Empty(game.Errors);

        // Another photo can be shared afterwards, with its own text.
        game.Tap("Close").Step(1);
        // This opens the popup without UISysSharePopup.Open, so no milestone is given. The 7 of
        // the first photo must not turn up in the new text.
        UIMainController.Instance.LoadWindow("SysSharePopup")!.OpenWindow();
        game.Step(2).Tap("SettingsWindow.Share");
        // The first photo stays in the folder, so the second one makes two.
        Await(game, () => Pictures(game).Length == 2);
        Assert.DoesNotContain("7", App.Clipboard.Text);
    }

    [Fact]
    public void If_the_photo_cannot_be_saved_a_message_appears_and_the_player_can_try_again()
    {
        using var game = GameHost.StartOnMap(folder);
        string pictures = game.App.Settings.PicturesFolder;
        // A file with the folder's path keeps the game from creating the folder or writing into
        // it, which makes saving fail.
        File.WriteAllText(pictures, "a file in place of the folder");
        UISysSharePopup.Open(SysShareType.NewHighCoins, 900);
        game.Step(1).Tap("SettingsWindow.Share");
        Await(game, () => game.IsOpen("LostConnection"));
        // The text is copied even though the photo could not be saved.
        Assert.Contains("900", App.Clipboard.Text);
        game.Step(1).Tap("Accept").Step(1);
        // With the obstacle gone, the share button of the same popup must work again, without the
        // popup being reopened.
        File.Delete(pictures);
        game.Tap("SettingsWindow.Share");
        Await(game, () => Pictures(game).Length == 1);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_shared_hat_has_the_carrots_that_it_hid_even_if_the_player_has_opened_two()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        int most = SlotMachineSettings.Default.raidCarrots.Max();
        // Asks for four carrots more than the largest number a raid can hide. The shared text must
        // name the largest number: if that were 5, ShowCarrots(9) would still have to give "with 5
        // carrots".
        SlotController.Instance.ShowCarrots(most + 4);
        game.Step(2).Tap("Share").Step(1).Tap("SettingsWindow.Share");
        Await(game, () => game.Find("share.look") != null);
        Assert.Contains($"with {most} carrots", App.Clipboard.Text);
    }

    [Fact]
    public void A_share_button_appears_after_a_big_win_or_many_in_a_row_until_the_next_spin()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        game.Step(1);
        var slot = SlotController.Instance;
        // One coin below the limit is the largest win that must not bring the button.
        slot.ShowCoins(SlotMachineSettings.Default.greatWin - 1);
        game.Step(6);
        Assert.Null(game.Find("Share"));
        // With a chain of ten wins even a single coin is enough, so here the chain brings the
        // button and not the amount.
        MachineStatistics.Instance.slotMachine.sschainWin = 10;
        slot.ShowCoins(1);
        game.Step(6);
        Assert.NotNull(game.Find("Share"));
        slot.ShowCoins(SlotMachineSettings.Default.greatWin);
        game.Step(6).Tap("Share").Step(1);
        Assert.True(game.IsOpen("SysSharePopup"));
        game.Tap("Close").Step(1);

        slot.ShowCarrots(SlotMachineSettings.Default.raidCarrots.Max());
        game.Step(2);
        Assert.NotNull(game.Find("Share"));
        slot.Spin_Click();
        game.Step(1);
        Assert.Null(game.Find("Share"));

        // Sharing can be switched off in the settings.
        GameHost.Game.GameSettings.sharingSettings.enableNativeShare = false;
        // The spin that was started above has to end before the next win is shown.
        game.WaitFor(() => !slot.ReelsSpin);
        // The same win brought the button earlier in this test, so only the setting can keep it
        // away now.
        slot.ShowCoins(SlotMachineSettings.Default.greatWin);
        game.Step(6);
        Assert.Null(game.Find("Share"));
        Assert.Empty(game.Errors);
    }
}
