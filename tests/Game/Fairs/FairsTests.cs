using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Fairs;
using Hopreel.Game.Social.Mail;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Fairs;

public class FairsTests : FolderTest
{
    static readonly (string, string) Names =
        ("texts/en_language_all.xml", """<texts><entry name="Fair.Bare">Nowhere</entry><entry name="Fair.Further">Further</entry></texts>""");

    /// <summary>One star from home, though nobody has built anything there.</summary>
    static readonly (string, string)[] bareFair =
        [("settings/AreaSettings.json", """{"Fair.Bare":{"starNeeded":1,"layers":"BareLayers"}}"""), ("settings/BareLayers.json", """[{"name":"world/sky"}]"""), Names];

    [Fact]
    public void Stars_open_the_next_fair_with_its_chest_and_the_way_back_stays_open()
    {
        using (var game = Start())
        {
            GameHost.Game.AddStars(5, ignoreSave: false);
            game.Choose("Tab.Map");
            Assert.Null(game.Find("Fair.Open"));
            game.Choose("Close");

            GameHost.Game.AddStars(1, ignoreSave: false);
            game.Choose("Tab.Map").Choose("Fair.Open");
            game.Step(4);
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
            Assert.Contains("Sea", MailManager.Instance!.mails);
            game.Choose("Fair.Go").StepUntil(() => IsAt("sea/ground")).StepUntil(() => game.IsOpen("OpenGiftBoxPopup"));
            Assert.Empty(game.Errors);
        }
        using (var game = Start())
        {
            Assert.True(IsAt("sea/ground"));
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
            // He had left before he took it, and is told.
            game.Press(Key.Escape).Step(1);
            game.Choose("Tab.Map").Choose("Fair.Travel").StepUntil(() => IsAt("world/ground"));
            // Nobody pays twice for a place, nor is he paid twice.
            game.Step(2);
            game.Choose("Tab.Map").Choose("Fair.Travel").StepUntil(() => IsAt("sea/ground")).Step(3);
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void One_call_opens_one_fair_and_a_kill_in_the_middle_loses_nothing()
    {
        using (var game = Start())
        {
            GameHost.Game.AddStars(100, ignoreSave: false);
            AssetBundlesLoader.Instance.AddLoadedBundle("further", Bundles.Of(("settings/AreaSettings.json", """{"Fair.Further":{"starNeeded":60}}"""), Names));
            UIEpisodeUnlockPopup.Open();
            UIEpisodeUnlockPopup.Open();
            game.Step();
            Assert.Equal(["Fair.Dusk", "Fair.Sea"], AreaController.Opened.Select(area => area.Name));
            using var killed = GameHost.StartOnMap(LeftIn(folder));
            Assert.Equal(2, AreaController.Opened.Count());
            Assert.Equal(2500, GameHost.Owned(SoftCurrencyType.Coins));
        }
    }

    [Fact]
    public void Of_more_fairs_than_the_window_holds_the_next_one_is_in_view()
    {
        using var game = Start();
        AssetBundlesLoader.Instance.AddLoadedBundle("further", Bundles.Of(
            ("settings/AreaSettings.json", $$"""{{{string.Join(',', Enumerable.Range(1, 9).Select(fair => $$"""  "Fair.{{fair}}":{"starNeeded":{{100 + fair}}} """))}}}""")));
        StorageController.Part<TravelData>().opened = AreaSettings.Current.Road.Length - 1;
        GameHost.Game.AddStars(200, ignoreSave: true);
        game.Choose("Tab.Map");
        Assert.InRange(Host.Middle(game.Find("Fair.Open")!).Y, -Screen.CanvasHeight / 2, Screen.CanvasHeight / 2);
        game.Choose("Fair.Open");
        Assert.True(game.IsOpen("EpisodeUnlockPopup"));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void As_a_fair_opens_he_reads_that_a_machine_comes_with_it(int fairs, bool comes)
    {
        using var game = Start();
        StorageController.Part<TravelData>().opened = fairs;
        GameHost.Game.AddStars(100, ignoreSave: true);
        UIEpisodeUnlockPopup.Open();
        game.Step(4);
        Assert.Equal(comes, App.Root.GetAllBelow<Caption>().Exists(words => words.Key == "Fair.Machine"));
    }

    [Fact]
    public void Where_there_is_no_booth_the_first_fair_stands_in_and_the_log_says_why()
    {
        using var game = Start();
        GameHost.Game.AddStars(1, ignoreSave: false);
        AssetBundlesLoader.Instance.AddLoadedBundle("bare", Bundles.Of(bareFair));
        game.Step();
        UIEpisodeUnlockPopup.Open();
        game.Step(4);
        game.Choose("Fair.Go").StepUntil(() => game.Errors.Count > 0);
        Assert.Contains("\"Fair.Bare\" has no \"world/booth\"", Assert.Single(game.Errors));
        game.Step(1);
        game.Choose("Booth");
        Assert.True(game.IsOpen("SlotMachinePopup"));
    }

    GameHost Start() => GameHost.StartOnMap(folder);

    static bool IsAt(string ground) => App.Scenes.Current?.Find(ground) != null;
}
