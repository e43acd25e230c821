namespace Hopreel.Tests.Game.Core.State;

public sealed class OwedTests : FolderTest
{
    static GameController Game => GameController.Instance!;

    GameHost Start(int hoursLater) => GameHost.StartOnMap(folder, settings => settings with { Start = settings.Start.AddHours(hoursLater) });

    [Fact]
    public void What_a_kill_cut_short_comes_at_the_next_start_and_is_told_once()
    {
        using var killed = Start(0);
        Game.UseInfinityLives(7200);
        foreach (var (goods, amount) in new[] { (Goods.Coins, 100), (Goods.Coins, 20), (Goods.InfiniteLives, 600), (Goods.Hearts, 2), (Goods.Of(SoftCurrencyType.Keys), 3) })
            Game.Owe(goods, amount);
        Game.Owe(Goods.Coins, 7).Land(5);
        // An empty hat, until the player picks another.
        Game.Owe(Goods.Coins, 0).Become(8);
        killed.Step();

        using (var next = Start(1))
        {
            Assert.True(next.IsOpen("LateRewardsPopup"));
            Assert.Equal("×130", next.Find<KitPill>("icons/coins").Number.Text);
            next.Tap("LateRewards.Thanks").Step(1);
            Assert.Equal((1135, 3), (Game.GetCoins(), Game.GetCurrency(SoftCurrencyType.Keys)));
            Assert.InRange(Game.GetInfinityLivesTimeLeft(), 4190, 4200);
            Assert.Empty(next.Errors);
        }
        using (var last = Start(2))
        {
            Assert.False(last.IsOpen("LateRewardsPopup"));
            Assert.Equal(1135, Game.GetCoins());
        }
    }
}
