/*
 * Checks that goods owed to the player survive a killed game, arrive at the next start and are
 * told of once. The hosts of a test share one folder, so a later host finds what an earlier one
 * saved. A killed game is played by a host that is still undisposed when the next one starts.
 */
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Tests.Game.Core.State;

public sealed class OwedTests : FolderTest
{
    static GameController Game => GameController.Instance!;

    /// <summary>
    /// The later start time makes the hours between two hosts count as time spent away.
    /// </summary>
    GameHost Start(int hoursLater) => GameHost.StartOnMap(folder, settings => settings with { Start = settings.Start.AddHours(hoursLater) });

    [Fact]
    public void What_came_late_to_a_game_that_was_left_before_it_could_be_told_is_not_told_in_the_next()
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UIWaitBackground>();
        GameHost.Game.Arrived[Goods.Coins] = 5000;
        UILateRewardsPopup.TellOnce();
        GameHost.Game.SoftReset();
        App.Scenes.Load(SceneNames.Map);
        host.Step(3);
        Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
    }

    [Fact]
    public void What_a_kill_cut_short_comes_at_the_next_start_and_is_told_once()
    {
        using var killed = Start(0);
        Game.UseInfinityLives(7200);
        foreach (var (goods, amount) in new[] { (Goods.Coins, 100), (Goods.Coins, 20), (Goods.InfiniteLives, 600), (Goods.Hearts, 2), (Goods.Of(SoftCurrencyType.Keys), 3) })
            Game.Owe(goods, amount);
        // Five of these seven coins land before the kill, so only two are still owed.
        Game.Owe(Goods.Coins, 7).Land(5);
        // An empty hat, until the player picks another.
        Game.Owe(Goods.Coins, 0).Become(8);
        killed.Step();

        using (var next = Start(1))
        {
            Assert.True(next.IsOpen("LateRewardsPopup"));
            // 100 + 20 + 2 + 8 coins are late. The five that landed are not among them.
            Assert.Equal("×130", next.Find<KitPill>("icons/coins").Number.Text);
            next.Tap("LateRewards.Thanks").Step(1);
            // 1000 coins at the start, 5 landed and 130 late make 1135.
            Assert.Equal((1135, 3), (Game.GetCoins(), Game.GetCurrency(SoftCurrencyType.Keys)));
            // 7200 + 600 seconds less the hour away leave 4200, and the range allows ten seconds
            // for the steps played.
            Assert.InRange(Game.GetInfinityLivesTimeLeft(), 4190, 4200);
            Assert.Empty(next.Errors);
        }
        using (var last = Start(2))
        {
            Assert.False(last.IsOpen("LateRewardsPopup"));
            Assert.Equal(1135, Game.GetCoins());
        }
    }

    [Theory]
    [InlineData("Carrot", 5, false)]
    [InlineData("Carrot", 40, true)]
    [InlineData("Coins", 130, false)]
    public void Little_that_comes_late_flies_to_its_counter_without_a_window(string currency, int amount, bool opens)
    {
        var type = Enum.Parse<SoftCurrencyType>(currency);
        using var killed = Start(0);
        Game.Owe(Goods.Of(type), amount);
        killed.Step();
        using var next = GameHost.StartOnMap(folder);
        int balance = Game.GetCurrency(type);
        Assert.Equal(opens, next.IsOpen("LateRewardsPopup"));
        // The balance was read before the four seconds of flight, so the counter must catch up
        // with a sum the player already owns.
        Assert.Equal(balance, next.Step(4).Find<UICurrencyItem>(currency).GetTextValue());
        Assert.Equal((type == SoftCurrencyType.Coins ? 1000 : 50) + amount, balance);
    }
}
