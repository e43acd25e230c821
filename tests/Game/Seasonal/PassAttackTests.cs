using Hopreel.Common.Gifts;
using Hopreel.Game.Seasonal.Pass;

namespace Hopreel.Tests.Game.Seasonal;

/// <summary>
/// Simulates a player who taps twice at once, minimises the game and comes back, and whose game crashes at any moment, over many seasons.
/// Each token fills a step here. Each step brings a coin, and with the golden ticket also a key. In the end the player must have got all
/// coins and keys exactly once.
/// </summary>
public sealed class PassAttackTests : RandomPlayerTest
{
    const int Steps = 31,
        Rounds = 400;

    /// <summary>How many tokens were collected, by season.</summary>
    readonly Dictionary<int, int> collected = [];

    /// <summary>The seasons in which the player had the golden ticket.</summary>
    readonly HashSet<int> golden = [];

    static VintoPassController Pass => VintoPassController.Instance;

    static VintoPassData Save => StorageController.Part<VintoPassData>();

    static int Season => Save.CurrentVintoPassEndingTime;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Random_taps_crashes_and_restarts_never_lose_or_repeat_the_gifts_of_a_step(int seed)
    {
        Begin(seed);
        int coins = GameHost.Owned(SoftCurrencyType.Coins);
        for (int i = 0; i < Rounds; i++)
            DoSomething();

        passed += TimeSpan.FromDays(31);
        Restart();
        Restart();
        // Gifts left over from the last season are given in a window of their own.
        Pass.Announce();
        for (int i = 0; i < 9 && StorageController.Progress.PendingRewards.Count > 0; i++)
            host.Step(2).Press(Key.Escape);
        int steps = collected.Values.Sum(),
            goldenSteps = golden.Sum(season => collected.GetValueOrDefault(season)),
            wonCoins = GameHost.Game.GetCoins() - coins,
            keys = GameHost.Game.GetCurrency(SoftCurrencyType.Keys);
        Assert.True((wonCoins, keys) == (steps, goldenSteps), $"{wonCoins} coins instead of {steps}, {keys} keys instead of {goldenSteps}\n{story}");
        Assert.Empty(host.Errors);
    }

    protected override void Start()
    {
        StartOnMap(() =>
        {
            var settings = VintoPassPresetSettings.Current;
            settings.welcome = 0;
            settings.steps =
            [
                .. Enumerable.Repeat(new VintoPassPresetSettings.Step { free = Gift(Goods.Coins), paid = Gift(Goods.Of(SoftCurrencyType.Keys)) }, Steps),
            ];
        });
        StorageController.Progress.HighestLevel = 5;
    }

    static GiftPack Gift(Goods goods) => new() { box = "", gifts = [new(goods, 1)] };

    void DoSomething()
    {
        // The gift for coming back after some days would change the balances, and a tap on the question of the back key could end the game.
        foreach (string window in (string[])["MissingForNDaysPopup", "QuitGamePopup"])
            if (host.IsOpen(window))
                host.Window(window)!.CloseWindow();
        switch (random.Next(20))
        {
            case < 5:
                Collect(random.Next(4));
                break;
            case < 12:
                TakeTwice();
                break;
            case 12:
                story.Tell("back key");
                host.Press(Key.Escape);
                break;
            case 13:
                story.Tell("leave");
                host.Minimise().Restore();
                break;
            case 14:
                Sleep(TimeSpan.FromDays(random.Next(9)));
                break;
            case 15:
                BuyTicket();
                break;
            case 16:
                Kill();
                break;
            case 17:
                Restart();
                break;
            default:
                story.Tell("open");
                UIMainController.Open<UIVintoPassPopup>();
                break;
        }
        host.Step(random.Next(3) == 0 ? random.Next(200) / 100f : random.Next(20) / 100f);
    }

    void Collect(int tokens)
    {
        if (Pass.Progress.CompletedSteps + Pass.PendingTokens + tokens > Steps)
            return;
        story.Tell($"{tokens} tokens");
        collected[Season] = collected.GetValueOrDefault(Season) + tokens;
        Save.collected += tokens;
        StorageController.Instance.SaveAll();
    }

    void TakeTwice()
    {
        if (host.Find("Pass.Take") is not { } button)
            return;
        story.Tell("take");
        host.Down(Host.Middle(button)).Up(Host.Middle(button)).Down(Host.Middle(button)).Up(Host.Middle(button)).Step();
    }

    void BuyTicket()
    {
        story.Tell("golden ticket");
        GameHost.Game.AddPendingReward(Goods.SeasonPass, 1).GiveAll();
        golden.Add(Season);
    }
}
