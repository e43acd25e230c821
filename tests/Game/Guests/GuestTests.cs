/*
 * Checks the guests who walk over the map: when a visit begins, what the guest says, and what the
 * save remembers of it. Tests that wait for a visit begin with Start, which clears away other
 * greetings, tooltips and windows and sets the player's level. They then step the game and watch
 * it through Visit and Words, which are null while there is no guest or no bubble. The tests of a
 * single tap and of the presets use a bare GameHost, because they need no visit.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Guests;
using Hopreel.Game.Slot.View;

namespace Hopreel.Tests.Game.Guests;

public class GuestTests : FolderTest
{
    const int Hedgehog = 1,
        RemovedGuest = 77;

    static NPCController Guests => NPCController.Instance;

    [Fact]
    public void A_guest_introduces_itself_once_and_stays_known_after_a_restart_or_kill()
    {
        using (var game = Start(folder))
        {
            game.StepUntil(() => Words == Language.Get("Guest.hedgehog.Hello"));
            Assert.True(Guests.IsNPCUnlocked(Hedgehog));
            game.Step();
            // The folder is copied while the first game still runs, so the copy lacks whatever a
            // normal close would write. The count of 1 must therefore have reached the disk
            // already.
            using var killed = Start(CopyAfterKill(folder));
            Assert.Equal(1, Guests.GetNPCStatByID(Hedgehog)!.Collected);
        }
        using (var game = Start(folder))
        {
            // On the second visit the guest does not introduce itself again.
            game.StepUntil(() => Guests.GetNPCStatByID(Hedgehog)!.Collected == 2);
            game.Step(1);
            Assert.Null(Words);
            // The guest may first pass behind the rabbit's hat, where a tap does not reach it.
            game.StepUntil(() => Touches.ObjectAt(Host.Middle(game.Find("Tap hedgehog")!))?.Name == "Tap hedgehog");
            game.Tap("Tap hedgehog").Step(.5f);
            Assert.StartsWith("Guest.hedgehog.", UIGameWindow.Instance!.GetInChildren<BubbleTip>()!.GetInChildren<Caption>()!.Key);
            UIGameWindow.Instance.DisableAllBubbleTips();
            game.StepUntil(() => Visit == null);
            // The next guest does not follow at once.
            game.Step(60);
            Assert.Null(Visit);
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void No_guest_comes_to_a_new_player_or_while_a_bubble_or_window_is_open()
    {
        using var game = Start(folder, level: 1);
        game.Step(20);
        Assert.Null(Visit);
        // Level 4 removes the first obstacle, so from here only the bubble can keep the guest
        // away, and after it only the window.
        StorageController.Progress.HighestLevel = 4;
        UIGameWindow.Instance!.ShowBubble(game.Find("Booth")!, "HUD.Stars");
        game.Step(20);
        Assert.Null(Visit);
        UIMainController.Open<UISettingsWindow>();
        game.Step(20);
        Assert.Null(Visit);
        // Closing the window lets the visit begin, which proves that the waits before were long
        // enough to mean something.
        game.Press(Key.Escape).StepUntil(() => Visit != null);
        // A guest who has come waits with the introduction until the player looks at the map.
        UIMainController.Open<UISettingsWindow>();
        game.Step(20);
        Assert.False(Guests.IsNPCUnlocked(Hedgehog));
        Assert.NotNull(Visit);
    }

    [Fact]
    public void New_guests_are_added_to_an_old_save_which_keeps_its_records_of_removed_guests()
    {
        using (var game = Start(folder))
        {
            // Replaces the whole list, so the save holds no record of the hedgehog, just as if it
            // came from before that guest existed.
            StorageController.Part<NPCData>().npcStatList =
            [
                new()
                {
                    ID = RemovedGuest,
                    Unlocked = true,
                    Collected = 5,
                },
            ];
            StorageController.Instance.SaveAll();
        }
        using (var game = Start(folder))
        {
            Assert.False(Guests.GetNPCStatByID(Hedgehog)!.Unlocked);
            Assert.Equal(5, Guests.GetNPCStatByID(RemovedGuest)!.Collected);
            // The removed guest's record says Unlocked, yet it must not appear among the unlocked
            // guests.
            Assert.Empty(Guests.NpcUnlockedList);
        }
    }

    [Fact]
    public void A_guest_reacts_to_a_tap_even_if_its_saved_record_is_corrupt()
    {
        using var game = GameHost.StartOnMap();
        // Counting visits up from zero cannot give -1, so this stands for a corrupt record.
        Guests.GetNPCStatByID(Hedgehog)!.Collected = -1;
        var guest = App.Root.Add(new Character(Guests.GetNPCDefaultConfigureByID(Hedgehog)!));
        game.Step().Tap("Tap hedgehog");
        Assert.True(guest.IsPosing);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_guest_joins_the_audience_after_a_big_win_and_celebrates_on_the_map_afterwards()
    {
        using var game = Start(folder);
        game.StepUntil(() => Words != null);
        game.Choose("Booth");
        var audience = UIMainController.Window<UISlotMachinePopup>().GetInChildren<Audience>()!;
        // Counted before the call, so the test does not depend on the usual size of the audience.
        int usual = audience.GetAllInChildren<Skeleton>().Count;
        audience.CallGuest();
        game.Step(1);
        Assert.Equal(usual + 1, audience.GetAllInChildren<Skeleton>().Count);
        game.Step(4);
        Assert.Equal(usual, audience.GetAllInChildren<Skeleton>().Count);
        game.Choose("Back").Step(1);
        Assert.Equal("win", Visit!.GetInChildren<Character>()!.Player.ClipName);
        // After the celebration, the guest continues the visit.
        game.StepUntil(() => Visit == null);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Every_guest_has_its_own_fair_and_all_animation_clips_and_texts()
    {
        using var game = GameHost.StartOnMap();
        // Compares the order too: the presets must be listed in the same order as the fairs.
        Assert.Equal(AreaSettings.Current.Fairs.Select(fair => fair.Name), NPCPresetSettings.Current.Keys);
        Assert.Distinct(NPCPresetSettings.Current.Values.Select(guest => guest.id));
        foreach (var guest in NPCPresetSettings.Current.Values)
        {
            // Except leaves the clips that the rig lacks, so additional clips in a rig do no harm.
            Assert.Empty(new[] { "idle", "walk", "greeting", "curious", "win", "terror", "fail", "failloop" }.Except(Rigs.Get(guest.template).ClipNames));
            Assert.All(Enumerable.Range(0, guest.says.Length).Select(guest.GetLineKey).Append(guest.HelloKey), key => Assert.True(Language.Has(key), key));
        }
    }

    static GuestVisit? Visit => App.Scenes.Current?.GetInChildren<GuestVisit>();

    static string? Words => UIGameWindow.Instance!.GetInChildren<BubbleTip>()?.GetInChildren<Label>()?.Text;

    /// <summary>Starts on the map of an experienced player, with all other greetings and tooltips done.</summary>
    static GameHost Start(string data, int level = 4)
    {
        // The level is set last, after the windows are closed, so it replaces whatever level the
        // loaded save has.
        var game = GameHost.StartOnMap(data, greets: true);
        MapParts.All = MapParts.All with { Tooltips = [] };
        UIGameWindow.Instance!.DisableAllBubbleTips();
        game.Step(2);
        UIMainController.Instance.CloseAllWindowByEscape();
        (StorageController.Progress.HighestLevel, StorageController.Progress.Spin) = (level, 100);
        return game;
    }
}
