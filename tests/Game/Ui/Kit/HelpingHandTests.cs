/*
 * One game is played from the map to the first spin and on to an empty carrot purse, and after
 * each change the test asks where the hand points. The order matters, because each stage starts
 * from the state the last one left.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public class HelpingHandTests
{
    [Fact]
    public void A_hand_shows_new_players_the_way_to_their_first_spin_and_later_appears_only_when_no_carrots_are_left()
    {
        using var game = GameHost.StartOnMap();
        Assert.Equal("Booth", PointedAt());
        game.Choose("Booth");
        Assert.Equal("Spin", PointedAt());
        StorageController.Progress.Spin = 1;
        GameHost.Game.SetCurrency(1, SoftCurrencyType.Carrot);
        Assert.Equal("", PointedAt());
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        Assert.Equal("FreeCarrots.Tag", PointedAt());
        game.Press(Key.Escape).Step(1);
        Assert.Equal("", PointedAt());

        // Gives the hand time to appear, then names the nearest existing place for each visible
        // hand. No visible hand gives an empty string, two would give names joined by a bar.
        string PointedAt()
        {
            game.Step(4);
            var places = ((string[])["Booth", "Prizes", "Spin", "FreeCarrots.Tag"]).Where(place => game.Find(place) != null);
            var hands = App.Root.GetAllInChildren<HelpingHand>().Where(static hand => hand.Opacity > 0);
            return string.Join('|', hands.Select(hand => places.MinBy(place => Vector2.Distance(Host.Middle(hand), Host.Middle(game.Find(place)!)))));
        }
    }
}
