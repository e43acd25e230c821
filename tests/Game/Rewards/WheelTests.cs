/*
 * Taps the prize wheel in a running game and compares balances and opened windows. One test checks
 * what a turn costs, the other restarts from the same folder to see that the gift was credited
 * once.
 */
using Hopreel.Game.Rewards.Wheel;

namespace Hopreel.Tests.Game.Rewards;

public sealed class WheelTests : FolderTest
{
    static GameController Game => GameController.Instance!;

    /// <summary>
    /// With 500 coins the turn takes them all, with 499 it takes none and another window opens.
    /// </summary>
    [Theory]
    [InlineData(500, 0, "OpenGiftBoxPopup")]
    [InlineData(499, 499, "ReceiveCurrencyPopup")]
    public void A_turn_has_its_price(int coins, int left, string opens)
    {
        using var game = GameHost.StartOnMap();
        Game.SetCurrency(coins, SoftCurrencyType.Coins);
        UIMainController.Open<UITurnplateWindow>();
        game.Step(1);
        game.Tap("Turnplate.Spin").Step();
        Assert.Equal(left, Game.GetCoins());
        game.Step(7);
        Assert.True(game.IsOpen(opens));
    }

    [Theory]
    [InlineData(.1f, false)]
    [InlineData(3, false)]
    [InlineData(3, true)]
    [InlineData(5.2f, true)]     // it rests
    [InlineData(7, true)]        // its gift lies on the table
    public void What_the_wheel_gives_comes_once_however_it_is_left(float after, bool escapes)
    {
        using (var game = GameHost.StartOnMap(folder))
        {
            // The only reward, so chance does not matter.
            ResourceManager.GetSettings<TurnplateSetting>().rewards = [new(Goods.Carrots, 20)];
            UIMainController.Open<UITurnplateWindow>();
            game.Step(1);
            game.Tap("Turnplate.Spin").Step(after);
            if (escapes)
            {
                game.Press(Key.Escape).Step(6);
                Assert.Equal(70, Game.getCarrots());
            }
        }
        // The restarted game reads the save. A second payment or gift would change this pair.
        using (GameHost.StartOnMap(folder)) Assert.Equal((500, 70), (Game.GetCoins(), Game.getCarrots()));
    }
}
