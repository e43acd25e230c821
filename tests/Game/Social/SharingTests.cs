using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;
using Hopreel.Game.Social.Sharing;
using SkiaSharp;

namespace Hopreel.Tests.Game.Social;

public sealed class SharingTests : FolderTest
{
    static string[] Pictures(GameHost game)
    {
        string folder = game.App.Settings.PicturesFolder;
        return Directory.Exists(folder) ? Directory.GetFiles(folder) : [];
    }

    // Short frames leave other threads time to draw sharper pictures before the photograph is taken as it is.
    static void Await(GameHost game, Func<bool> answer) => game.WaitFor(answer, frame: .001f).Step(.3f);

    [Fact]
    public void A_photograph_is_saved_sharp_while_its_words_wait_in_the_clipboard()
    {
        // A small window, in which pictures are drawn small, and others draw them anew.
        using var game = GameHost.StartOnMap(settings: usual => usual with { DrawsAhead = true });
        game.Picture(270, 480).Dispose();
        UISysSharePopup.Open(SysShareType.Milestone, 7);
        game.Step(1).Picture(270, 480).Dispose();
        game.Tap("SettingsWindow.Share");
        Await(game, () => game.Find("share.look") != null);
        using var picture = SKBitmap.Decode(Assert.Single(Pictures(game)));
        Assert.Equal(1080, picture.Width);
        Assert.All([(0, 0), (picture.Width - 1, picture.Height - 1)], corner => Assert.Equal(255, picture.GetPixel(corner.Item1, corner.Item2).Alpha));
        // From the cream paper to the brown line around the scene it is a step, not a slope.
        var edge = Enumerable.Range(30, 20).Select(x => (int)picture.GetPixel(x, picture.Height / 2).Green).ToArray();
        Assert.True(edge[0] > 200 && edge[^1] < 60 && edge.Count(green => green is > 60 and < 200) <= 3, string.Join(' ', edge));
        Assert.Contains("level 7", App.Clipboard.Text);
        Assert.Empty(game.Errors);

        // The next photograph is another one, and can be shared as well.
        game.Tap("Close").Step(1);
        UIMainController.Instance.LoadWindow("SysSharePopup")!.OpenWindow();
        game.Step(2).Tap("SettingsWindow.Share");
        Await(game, () => Pictures(game).Length == 2);
        Assert.DoesNotContain("7", App.Clipboard.Text);
    }

    [Fact]
    public void Where_no_picture_can_be_written_the_player_hears_what_to_do_and_tries_again()
    {
        using var game = GameHost.StartOnMap(folder);
        string pictures = game.App.Settings.PicturesFolder;
        File.WriteAllText(pictures, "a file in place of the folder");
        UISysSharePopup.Open(SysShareType.NewHighCoins, 900);
        game.Step(1).Tap("SettingsWindow.Share");
        Await(game, () => game.IsOpen("LostConnection"));
        Assert.Contains("900", App.Clipboard.Text);
        game.Step(1).Tap("Accept").Step(1);
        File.Delete(pictures);
        game.Tap("SettingsWindow.Share");
        Await(game, () => Pictures(game).Length == 1);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_camera_waits_beside_a_great_win_or_many_in_a_row_and_goes_with_the_next_spin()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Window<UISlotMachinePopup>().OpenPopup();
        game.Step(1);
        var slot = SlotController.Instance!;
        slot.ShowCoins(SlotMachineSettings.Shipped.greatWin - 1);
        game.Step(6);
        Assert.Null(game.Find("Share"));
        MachineStatistics.Instance!.slotMachine.sschainWin = 10;
        slot.ShowCoins(1);
        game.Step(6);
        Assert.NotNull(game.Find("Share"));
        slot.ShowCoins(SlotMachineSettings.Shipped.greatWin);
        game.Step(6).Tap("Share").Step(1);
        Assert.True(game.IsOpen("SysSharePopup"));
        game.Tap("Close").Step(1);

        slot.ShowCarrots(SlotMachineSettings.Shipped.raidCarrots.Max());
        game.Step(2);
        Assert.NotNull(game.Find("Share"));
        slot.Spin_Click();
        game.Step(1);
        Assert.Null(game.Find("Share"));

        // A fair may do without.
        GameHost.Game.GameSettings.sharingSettings.enableNativeShare = false;
        game.WaitFor(() => !slot.ReelsSpin);
        slot.ShowCoins(SlotMachineSettings.Shipped.greatWin);
        game.Step(6);
        Assert.Null(game.Find("Share"));
        Assert.Empty(game.Errors);
    }
}
