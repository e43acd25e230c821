/*
 * Checks what happens to rewards that were promised but not yet delivered when a game ends. A
 * first host adds pending rewards and saves them to the shared folder; a later host on that folder
 * must pay them out, and show a window if they are worth one. Whether the first host is disposed
 * before the second starts decides if the game was quit properly or killed.
 */
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Tests.Game.Core.State;

public sealed class PendingRewardTests : FolderTest
{
    static GameController Game => GameController.Instance;

    /// <summary>
    /// Hosts started with the same folder continue one save, and hoursLater sets how long the
    /// player was away.
    /// </summary>
    GameHost Start(int hoursLater) => GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddHours(hoursLater) });

    [Fact]
    public void The_message_about_late_rewards_is_dropped_if_the_game_switches_to_another_save_first()
    {
        using var host = GameHost.StartOnMap();
        UIMainController.Open<UIWaitBackground>();
        GameHost.Game.LateRewards[Goods.Coins] = 5000;
        // The message is requested while another window is open, so it is still waiting when the
        // reset comes.
        UILateRewardsPopup.TellOnce();
        GameHost.Game.SoftReset();
        App.Scenes.Load(SceneNames.Map);
        host.Step(3);
        Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
    }

    [Fact]
    public void Rewards_interrupted_by_a_crash_arrive_at_the_next_start_and_are_reported_once()
    {
        using var killed = Start(0);
        Game.UseInfinityLives(7200);
        (Goods, int)[] rewards = [(Goods.Coins, 100), (Goods.Coins, 20), (Goods.InfiniteLives, 600), (Goods.Hearts, 2), (Goods.Of(SoftCurrencyType.Keys), 3)];
        foreach (var (goods, amount) in rewards)
            Game.AddPendingReward(goods, amount);
        // Gives five of the seven coins now and leaves two pending.
        Game.AddPendingReward(Goods.Coins, 7).Give(5);
        // An empty hat in a mini-game: the reward stays 0 until the player picks another hat.
        Game.AddPendingReward(Goods.Coins, 0).SetAmount(8);
        // The step lets the game run on before the next host reads the folder. This host is not
        // disposed until the test ends, which is what makes it a crash.
        killed.Step();

        using (var next = Start(1))
        {
            Assert.True(next.IsOpen("LateRewardsPopup"));
            // 100 + 20 + 2 + 8 coins are late; the five already given are not counted again.
            Assert.Equal("×130", next.Find<KitPill>("icons/coins").Number.Text);
            // The counter shows the coins only when they have landed there, though the player already has them.
            var counter = UIGameWindow.Instance!.CurrencyController.GetCurrencyItem(SoftCurrencyType.Coins);
            // 1000 coins at the start and the 5 given before the crash. The 130 late ones are held
            // back until they fly.
            Assert.Equal(1005, counter.GetTextValue());
            Game.AddRewardCoins(10);
            // Coins earned meanwhile must show at once, without revealing the 130 that are held
            // back.
            Assert.Equal(1015, counter.GetTextValue());
            next.Tap("LateRewards.Thanks").Step(4);
            // 1005 + 10 + 130 coins. Balance and counter agree again once the flight is over.
            Assert.Equal((1145, 3, 1145), (Game.GetCoins(), Game.GetCurrency(SoftCurrencyType.Keys), counter.GetTextValue()));
            // 7200 + 600 seconds less the hour between the starts leave 4200, with ten seconds
            // allowed for the steps.
            Assert.InRange(Game.GetInfinityLivesTimeLeft(), 4190, 4200);
            Assert.Empty(next.Errors);
        }
        using (var last = Start(2))
        {
            Assert.False(last.IsOpen("LateRewardsPopup"));
            Assert.Equal(1145, Game.GetCoins());
        }
    }

    [Fact]
    public void A_reward_that_is_flying_when_the_player_quits_arrives_at_once_and_is_not_reported_as_late()
    {
        // The block disposes the host while the carrots are still flying, which stands for a
        // proper quit.
        using (var game = Start(0))
        {
            UIAnimationAssistant.main.Fly(Game.AddPendingReward(Goods.Carrots, 40));
            game.Step();
        }
        using var next = Start(1);
        // 50 carrots at the start and the 40 that were in flight.
        Assert.Equal((90, false), (Game.getCarrots(), next.IsOpen("LateRewardsPopup")));
    }

    [Fact]
    public void Late_rewards_are_shown_right_after_a_message_about_lost_data_before_the_player_can_play()
    {
        using var killed = Start(0);
        Game.AddPendingReward(Goods.Carrots, 40);
        killed.Step();
        // The loss is set in prepare so that it is known before the map opens and can be announced
        // first.
        using var next = GameHost.StartOnMap(folder, prepare: () => LocalStorage.Instance.Loss = Loss.Some);
        Assert.True(next.IsOpen("LostConnection"));
        next.Press(Key.Escape).Step(.1f);
        Assert.Equal("LateRewardsPopup|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
    }

    [Theory]
    [InlineData("Carrot", 5, false)]
    [InlineData("Carrot", 40, true)]
    [InlineData("Coins", 130, false)]
    public void Small_late_rewards_fly_to_their_counter_without_opening_a_window(string currency, int amount, bool opens)
    {
        var type = Enum.Parse<SoftCurrencyType>(currency);
        using var killed = Start(0);
        Game.AddPendingReward(Goods.Of(type), amount);
        killed.Step();
        using var next = GameHost.StartOnMap(folder);
        int balance = Game.GetCurrency(type);
        Assert.Equal(opens, next.IsOpen("LateRewardsPopup"));
        if (opens)
            next.Tap("LateRewards.Thanks");
        // LateRewards empties as the goods land, so the counter is compared only after that.
        next.StepUntil(() => Game.LateRewards.Count == 0);
        Assert.Equal(balance, next.Find<UICurrencyItem>(currency).GetTextValue());
        Assert.Equal((type == SoftCurrencyType.Coins ? 1000 : 50) + amount, balance);
    }
}
