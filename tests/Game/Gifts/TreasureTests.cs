using Hopreel.Common.Gifts;

namespace Hopreel.Tests.Game.Gifts;

public class TreasureTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_treasure_shows_its_gifts_and_gives_them_once_whether_it_is_tapped_or_not(bool isTapped)
    {
        using var game = GameHost.StartOnMap();
        var popup = UIMainController.Window<UITresureFlyPopup>();
        for (int i = 1; i <= 2; i++)
        {
            int coins = GameHost.Game.GetCoins();
            popup.OpenPopup("giftbox_2", [GameHost.Game.AddPendingReward(Goods.Coins, 700)]);
            game.Step(isTapped ? 1 : 2.2f);
            if (isTapped)
                game.Tap(popup.GetInChildren<ScreenOverlay>()!);
            else
                Assert.Equal(1, popup.GetInChildren<ArcRow>()!.Scale, 2);
            game.Step(4);
            Assert.False(game.IsOpen("TresureFlyPopup"));
            Assert.Equal(coins + 700, GameHost.Game.GetCoins());
        }
        Assert.Empty(game.Errors);
    }
}
