/*
 * Opens the treasure popup twice in one game and lets it run without any input, checking its
 * contents while it is shown and that it has closed 3.7 seconds after opening. The second round
 * shows that the same window can be used again.
 */
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Tests.Game.Ui.Rewards;

public class TreasureTests
{
    [Fact]
    public void A_treasure_shows_what_is_in_it_and_goes_by_itself()
    {
        using var game = GameHost.StartOnMap();
        var popup = UIMainController.Window<UITresureFlyPopup>();
        for (int i = 0; i < 2; i++)
        {
            popup.OpenPopup(5, "icons/coins", "icons/carrot");
            game.Step(2.2f);
            Assert.Equal(1, popup.GetBelow<ArcRow>()!.Scale, 2);
            Assert.Equal("3", popup.GetBelow<Skeleton>()!.Player.Skin);
            game.Step(1.5f);
            Assert.False(game.IsOpen("TresureFlyPopup"));
        }
        Assert.Empty(game.Errors);
    }
}
