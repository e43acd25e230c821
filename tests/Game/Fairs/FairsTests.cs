/*
 * Plays through the opening of fairs in a running game: stars are added, the map's button or
 * UIEpisodeUnlockPopup opens the next fair, "Fair.Go" travels there, and the fair's chest opens as
 * a gift box. State is read through static members such as GameHost.Game, AreaController and
 * StorageController, so a game must be started before they are used. Runs that start on the same
 * folder share one save, which is how the tests check what survives a restart. Additional fairs
 * come from bundles that are loaded into the running game.
 */
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Fairs;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Social.Mail;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Fairs;

public class FairsTests : FolderTest
{
    /// <summary>
    /// Texts for the names of two fairs that exist only in these tests. This must stay above
    /// bareFair: static fields are initialised in the order of the text, and bareFair copies this
    /// value, so below it the copy would hold nulls.
    /// </summary>
    static readonly (string, string) Names = (
        "texts/en_language_all.xml",
        """<texts><entry name="Fair.Bare">Nowhere</entry><entry name="Fair.Further">Further</entry></texts>"""
    );

    /// <summary>A fair that opens for one star. It has only a sky, and no booth.</summary>
    static readonly (string, string)[] bareFair =
    [
        ("settings/AreaSettings.json", """{"Fair.Bare":{"starNeeded":1,"layers":"BareLayers"}}"""),
        ("settings/BareLayers.json", """[{"name":"world/sky"}]"""),
        Names,
    ];

    [Fact]
    public void The_sign_to_the_next_fair_stays_until_the_player_has_had_time_to_see_it()
    {
        using var game = Start();
        GameHost.Game.AddStars(6, ignoreSave: false);
        game.StepUntil(IsSignShown);
        Assert.Equal("Fair.Open", game.Find<ButtonArea>("ButtonArea").Plate.Words.Key);
        // The 20 seconds behind the settings window must not count as time in which the player
        // could see the sign, so it has to remain for at least six more seconds afterwards.
        UIMainController.Open<UISettingsWindow>();
        game.Step(20);
        game.Press(Key.Escape);
        for (int second = 0; second < 6; second++)
        {
            game.Step(1);
            Assert.True(IsSignShown());
        }

        bool IsSignShown() => game.Find("ButtonArea") is { IsActiveInTree: true };
    }

    [Fact]
    public void Stars_open_the_next_fair_with_its_chest_once_and_the_player_can_travel_back()
    {
        using (var game = Start())
        {
            // Five stars are one too few for the next fair, so the map has no button yet. The
            // sixth star brings it.
            GameHost.Game.AddStars(5, ignoreSave: false);
            game.Choose("Tab.Map");
            Assert.Null(game.Find("Fair.Open"));
            GameHost.Game.AddStars(1, ignoreSave: false);
            game.Step();
            // A star that arrives while the player taps the button does not replace it.
            var button = game.Find("Fair.Open")!;
            GameHost.Game.AddStars(1, ignoreSave: false);
            game.Step();
            Assert.True(button.Exists());
            game.Choose("Fair.Open");
            game.Step(4);
            // The box opens only after the journey, yet the total already includes the chest's
            // coins. They are therefore recorded when the fair opens, and the later checks for the
            // same 2500 show that neither the restart nor another journey adds them again.
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
            Assert.Contains("Sea", MailManager.Instance.mails);
            game.Choose("Fair.Go").StepUntil(() => IsAt("sea/ground")).StepUntil(() => game.IsOpen("OpenGiftBoxPopup"));
            Assert.Empty(game.Errors);
        }
        // Starts on the same folder after the first game has been disposed, so it continues that
        // save at the new fair.
        using (var game = Start())
        {
            Assert.True(IsAt("sea/ground"));
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
            // The player quit before taking the chest's gifts, so a window reports them.
            game.Press(Key.Escape).Step(1);
            game.Choose("Tab.Map").Choose("Fair.Travel").StepUntil(() => IsAt("world/ground"));
            // Travelling to a fair again does not bring its chest a second time.
            game.Step(2);
            game.Choose("Tab.Map").Choose("Fair.Travel").StepUntil(() => IsAt("sea/ground")).Step(3);
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void The_chest_of_a_new_fair_opens_before_a_tooltip_appears()
    {
        // With greetings on, other hints compete with the chest for the player's attention after
        // the arrival.
        using var game = GameHost.StartOnMap(folder, greets: true);
        GameHost.Game.AddStars(6, ignoreSave: false);
        UIEpisodeUnlockPopup.Open();
        game.Step(4).Tap("Fair.Go").Step(3);
        Assert.True(game.IsOpen("OpenGiftBoxPopup"));
    }

    [Fact]
    public void Opening_a_fair_twice_at_once_opens_only_one_and_a_crash_meanwhile_loses_nothing()
    {
        using (var game = Start())
        {
            GameHost.Game.AddStars(100, ignoreSave: false);
            // The 100 stars also suffice for this fair, which needs 60. Without it, the second
            // call below might find nothing to open, and the test would prove little.
            AssetBundlesLoader.Instance.AddLoadedBundle("further", Bundles.Of(("settings/AreaSettings.json", """{"Fair.Further":{"starNeeded":60}}"""), Names));
            UIEpisodeUnlockPopup.Open();
            UIEpisodeUnlockPopup.Open();
            game.Step();
            Assert.Equal(["Fair.Dusk", "Fair.Sea"], AreaController.OpenFairs.Select(area => area.Name));
            // Starts from a copy of the files while the first game is still running, so only what
            // was already written to disk counts, without anything that a normal quit would save.
            using var killed = GameHost.StartOnMap(CopyAfterKill(folder));
            Assert.Equal(2, AreaController.OpenFairs.Count());
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
        }
    }

    /// <summary>
    /// In the first case the other save dates from before the stars, so the player must stay at
    /// Fair.Dusk. In the second it is taken after the opening, so it leads to Fair.Sea.
    /// </summary>
    [Theory]
    [InlineData(false, "Fair.Dusk")]
    [InlineData(true, "Fair.Sea")]
    public void A_new_fair_and_its_chest_do_not_appear_in_another_save_that_replaces_the_current_one(bool hasFair, string place)
    {
        using var game = Start();
        // Kept as text, so that later changes to the current save do not reach this snapshot.
        string other = $"{StorageController.Instance.data}";
        GameHost.Game.AddStars(6, ignoreSave: false);
        UIEpisodeUnlockPopup.Open();
        game.Step(4);
        if (hasFair)
            other = $"{StorageController.Instance.data}";
        // Switches while the opened fair is still waiting for the player, which is when leftovers
        // of the old save could appear in the new one.
        GameServer.SwitchToSave(FieldJson.Read<SaveUserData>(other));
        game.Step(5);
        // The player gets the chest's gifts that are in the other save, and a window reports them.
        if (hasFair)
            game.Press(Key.Escape).Step(5);
        // The name of the game's main window alone means that no popup is left open.
        Assert.Equal((place, "GameUI"), (AreaController.GetCurrentAreaData().Name, UIMainController.Instance.GetAllActiveWindowNameId()));
    }

    [Fact]
    public void In_a_long_list_of_fairs_the_next_one_to_open_is_in_view()
    {
        using var game = Start();
        // Adds nine fairs, from "Fair.1" for 101 stars to "Fair.9" for 109. In the outer string
        // the first and last of the three braces are the JSON object's own; the other two enclose
        // the inserted list.
        AssetBundlesLoader.Instance.AddLoadedBundle(
            "further",
            Bundles.Of(
                (
                    "settings/AreaSettings.json",
                    $$"""{{{string.Join(',', Enumerable.Range(1, 9).Select(fair => $$"""  "Fair.{{fair}}":{"starNeeded":{{100 + fair}}} """))}}}"""
                )
            )
        );
        // Leaves only the last fair to open, at the far end of the list. This must follow the
        // loading of the bundle, which changes the number of fairs.
        StorageController.Part<TravelData>().opened = AreaSettings.Current.Fairs.Length - 1;
        GameHost.Game.AddStars(200, ignoreSave: true);
        game.Choose("Tab.Map");
        // Positions are measured from the middle of the canvas, so the visible range is half its
        // height in both directions.
        Assert.InRange(Host.Middle(game.Find("Fair.Open")!).Y, -Screen.CanvasHeight / 2, Screen.CanvasHeight / 2);
        game.Choose("Fair.Open");
        Assert.True(game.IsOpen("EpisodeUnlockPopup"));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void The_window_for_a_new_fair_mentions_the_slot_machine_that_comes_with_it(bool comes)
    {
        using var game = Start();
        // Must happen before the window opens, since the window is built from the machines known
        // at that moment.
        if (!comes)
            SlotMachines.Current.Clear();
        GameHost.Game.AddStars(100, ignoreSave: true);
        UIEpisodeUnlockPopup.Open();
        game.Step(4);
        // Compares the key of the text and not its words, so the wording can change without
        // breaking the test.
        Assert.Equal(comes, App.Root.GetAllInChildren<Caption>().Exists(words => words.Key == "Fair.Machine"));
    }

    [Fact]
    public void A_fair_without_a_booth_is_replaced_by_the_first_fair_and_the_error_is_logged()
    {
        using var game = Start();
        // One star pays for the bare fair only, so that is the one that opens next.
        GameHost.Game.AddStars(1, ignoreSave: false);
        AssetBundlesLoader.Instance.AddLoadedBundle("bare", Bundles.Of(bareFair));
        game.Step();
        UIEpisodeUnlockPopup.Open();
        game.Step(4);
        game.Choose("Fair.Go").StepUntil(() => game.Errors.Count > 0);
        // Assert.Single also fails if the error is logged more than once.
        Assert.Contains("\"Fair.Bare\" has no \"world/booth\"", Assert.Single(game.Errors));
        game.Step(1);
        // The bare fair has no booth, so finding one that opens the slot machine shows that the
        // player is at a complete fair again.
        game.Choose("Booth");
        Assert.True(game.IsOpen("SlotMachinePopup"));
    }

    GameHost Start() => GameHost.StartOnMap(folder);

    /// <summary>
    /// Tells fairs apart by the name of their ground picture. While no scene is loaded the result
    /// is false, so it can be polled during a journey.
    /// </summary>
    static bool IsAt(string ground) => App.Scenes.Current?.Find(ground) != null;
}
