/*
 * Checks the popup in which a treasure's gifts fly to the player. The gifts are first registered
 * with AddPendingReward, and the popup receives what that returns; it closes after a tap or by
 * itself, and the coins are counted once it has finished.
 */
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
        // The second round uses the same popup object, so state left over from the first would
        // show.
        for (int i = 1; i <= 2; i++)
        {
            int coins = GameHost.Game.GetCoins();
            popup.OpenPopup("giftbox_2", [GameHost.Game.AddPendingReward(Goods.Coins, 700)]);
            // A tap that was meant for the slot machine does not hide the gifts before the player has seen them.
            var overlay = popup.GetInChildren<ScreenOverlay>()!;
            game.Step(1).Tap(overlay).Step(1.2f);
            // The row at full size proves that the early tap did not start to hide the gifts.
            Assert.Equal(1, popup.GetInChildren<ArcRow>()!.Scale, 2);
            if (isTapped)
                game.Tap(overlay);
            game.Step(isTapped ? .5f : 4);
            Assert.False(game.IsOpen("TresureFlyPopup"));
            game.Step(3);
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
        // Each of the six kinds comes twice, so twelve gifts share the row.
        popup.OpenPopup("giftbox_2", [.. kinds.Concat(kinds).Select(goods => GameHost.Game.AddPendingReward(goods, 60))]);
        game.Step(2.2f);
        // Keeps the middle of each gift at least 60 units from the screen's edge, leaving room for
        // its half width.
        foreach (var gift in popup.GetAllInChildren<GoodsIcon>())
            Assert.InRange(Math.Abs(Host.Middle(gift).X), 0, Screen.CanvasWidth / 2 - 60);
        game.Step(5);
        // Coins are in the list twice: 1000 at the start + 2 × 60.
        Assert.Equal(1120, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }
}
