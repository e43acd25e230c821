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

    [Fact]
    public void Gifts_of_several_levels_at_once_all_fit_on_the_screen()
    {
        using var game = GameHost.StartOnMap();
        var popup = UIMainController.Window<UITresureFlyPopup>();
        Goods[] kinds = [Goods.Coins, Goods.Carrots, Goods.Of(SoftCurrencyType.Stars), Goods.Rainbow, Goods.InfiniteLives, Goods.DoubleCollect];
        popup.OpenPopup("giftbox_2", [.. kinds.Concat(kinds).Select(goods => GameHost.Game.AddPendingReward(goods, 60))]);
        game.Step(2.2f);
        foreach (var gift in popup.GetAllInChildren<GoodsIcon>())
            Assert.InRange(Math.Abs(Host.Middle(gift).X), 0, Screen.CanvasWidth / 2 - 60);
        game.Step(5);
        Assert.Equal(1120, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }
}
