using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Guests;
using Hopreel.Game.Slot.View;

namespace Hopreel.Tests.Game.Guests;

public class GuestTests : FolderTest
{
    const int Hedgehog = 1, Gone = 77;

    static NPCController Guests => NPCController.Instance!;

    [Fact]
    public void Who_lives_at_the_fair_says_once_who_he_is_and_stays_known_after_a_restart_and_a_kill()
    {
        using (var game = Start(folder))
        {
            game.StepUntil(() => Words == Language.Get("Guest.hedgehog.Hello"));
            Assert.True(Guests.IsNPCUnlocked(Hedgehog));
            game.Step();
            using var killed = Start(LeftIn(folder));
            Assert.Equal(1, Guests.GetNPCStatByID(Hedgehog)!.Collected);
        }
        using (var game = Start(folder))
        {
            // He comes again, and no longer says it.
            game.StepUntil(() => Guests.GetNPCStatByID(Hedgehog)!.Collected == 2);
            game.Step(1);
            Assert.Null(Words);
            // He may come by behind the rabbit's hat.
            game.StepUntil(() => Touches.ObjectAt(Host.Middle(game.Find("Tap hedgehog")!))?.Name == "Tap hedgehog");
            game.Tap("Tap hedgehog").Step(.5f);
            Assert.StartsWith("Guest.hedgehog.", UIGameWindow.Instance!.GetBelow<BubbleTip>()!.GetBelow<Caption>()!.Key);
            UIGameWindow.Instance.DisableAllBubbleTips();
            game.StepUntil(() => Stroll == null);
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void Nobody_comes_to_a_newcomer_nor_while_something_else_speaks()
    {
        using var game = Start(folder, level: 1);
        game.Step(20);
        Assert.Null(Stroll);
        StorageController.Progress.HighestLevel = 4;
        UIGameWindow.Instance!.ShowBubble(game.Find("Booth")!, "HUD.Stars");
        game.Step(20);
        Assert.Null(Stroll);
        UIMainController.Open<UISettingsWindow>();
        game.Step(20);
        Assert.Null(Stroll);
        game.Press(Key.Escape).StepUntil(() => Stroll != null);
        // He waits until he is looked at.
        UIMainController.Open<UISettingsWindow>();
        game.Step(20);
        Assert.False(Guests.IsNPCUnlocked(Hedgehog));
        Assert.NotNull(Stroll);
    }

    [Fact]
    public void New_guests_reach_an_old_save_which_keeps_what_it_knows_of_others()
    {
        using (var game = Start(folder))
        {
            StorageController.Part<NPCData>().npcStatList = [new() { ID = Gone, Unlocked = true, Collected = 5 }];
            StorageController.Instance!.SaveAll();
        }
        using (var game = Start(folder))
        {
            Assert.False(Guests.GetNPCStatByID(Hedgehog)!.Unlocked);
            Assert.Equal(5, Guests.GetNPCStatByID(Gone)!.Collected);
            Assert.Empty(Guests.NpcUnlockedList);
        }
    }

    [Fact]
    public void A_guest_answers_whatever_a_damaged_save_says_of_him()
    {
        using var game = GameHost.StartOnMap();
        Guests.GetNPCStatByID(Hedgehog)!.Collected = -1;
        var guest = App.Root.Add(new Character(Guests.GetNPCDefaultConfigureByID(Hedgehog)!));
        game.Step().Tap("Tap hedgehog");
        Assert.True(guest.IsPosing);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_guest_looks_in_at_a_great_win_and_back_on_the_map_all_jump_for_joy()
    {
        using var game = Start(folder);
        game.StepUntil(() => Words != null);
        game.Choose("Booth");
        var audience = UIMainController.Window<UISlotMachinePopup>().GetBelow<Audience>()!;
        int usual = audience.GetAllBelow<Skeleton>().Count;
        audience.CallGuest();
        game.Step(1);
        Assert.Equal(usual + 1, audience.GetAllBelow<Skeleton>().Count);
        game.Step(4);
        Assert.Equal(usual, audience.GetAllBelow<Skeleton>().Count);
        game.Choose("Back").Step(1);
        Assert.Equal("win", Stroll!.GetBelow<Character>()!.Player.ClipName);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Every_guest_has_a_fair_of_his_own_and_the_moves_and_words_that_he_needs()
    {
        using var game = GameHost.StartOnMap();
        Assert.Equal(AreaSettings.Current.Road.Select(fair => fair.Name), NPCPresetSettings.Current.Keys);
        Assert.Distinct(NPCPresetSettings.Current.Values.Select(guest => guest.id));
        foreach (var guest in NPCPresetSettings.Current.Values)
        {
            Assert.Empty(new[] { "idle", "walk", "greeting", "curious", "win", "terror", "fail", "failloop" }.Except(Rigs.Get(guest.template).ClipNames));
            Assert.All(Enumerable.Range(0, guest.says.Length).Select(guest.Line).Append(guest.Hello), key => Assert.True(Language.Has(key), key));
        }
    }

    static SceneObject? Stroll => App.Scenes.Current?.Find("Stroll");

    static string? Words => UIGameWindow.Instance!.GetBelow<BubbleTip>()?.GetBelow<Label>()?.Text;

    /// <summary>Somebody who has been told all else.</summary>
    static GameHost Start(string data, int level = 4)
    {
        var game = GameHost.StartOnMap(data, greets: true);
        MapParts.All = MapParts.All with { Tooltips = [] };
        UIGameWindow.Instance!.DisableAllBubbleTips();
        game.Step(2);
        UIMainController.Instance.CloseAllWindowByEscape();
        (StorageController.Progress.HighestLevel, StorageController.Progress.Spin) = (level, 100);
        return game;
    }
}
