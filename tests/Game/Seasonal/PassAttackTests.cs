using Hopreel.Common.Gifts;
using Hopreel.Game.Seasonal.Pass;

namespace Hopreel.Tests.Game.Seasonal;

/// <summary>
/// A player who taps twice at once, leaves, comes back, and whose game is killed at any moment, over many seasons. Each token fills a
/// step here, and each step is worth a coin, and a key to who has the golden ticket. In the end he has them all, once.
/// </summary>
public sealed class PassAttackTests : RestlessTest
{
    const int Steps = 31, Rounds = 400;

    /// <summary>Tokens of each season, and those seasons that he had the ticket of.</summary>
    readonly Dictionary<int, int> collected = [];
    readonly HashSet<int> golden = [];

    static VintoPassController Pass => VintoPassController.Instance!;

    static VintoPassData Save => StorageController.Part<VintoPassData>();

    static int Season => Save.CurrentVintoPassEndingTime;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Whatever_happens_each_step_gives_its_gifts_once(int seed)
    {
        Begin(seed);
        int coins = GameHost.Owned(SoftCurrencyType.Coins);
        for (int i = 0; i < Rounds; i++) DoSomething();

        passed += TimeSpan.FromDays(31);
        Restart();
        Restart();
        // What the last season left is handed over in its window.
        Pass.Announce();
        for (int i = 0; i < 9 && StorageController.Progress.PendingRewards.Count > 0; i++) host.Step(2).Press(Key.Escape);
        int keys = golden.Sum(season => collected.GetValueOrDefault(season));
        Assert.True((coins + collected.Values.Sum(), keys) == (GameHost.Game.GetCoins(), GameHost.Game.GetCurrency(SoftCurrencyType.Keys)),
            $"{GameHost.Game.GetCoins() - coins} coins for {collected.Values.Sum()}, {GameHost.Game.GetCurrency(SoftCurrencyType.Keys)} keys for {keys}\n{story}");
        Assert.Empty(host.Errors);
    }

    protected override void Start()
    {
        StartOnMap(() =>
        {
            var settings = VintoPassPresetSettings.Current;
            settings.welcome = 0;
            settings.steps = [.. Enumerable.Repeat(new VintoPassPresetSettings.Step { free = Gift(Goods.Coins), paid = Gift(Goods.Of(SoftCurrencyType.Keys)) }, Steps)];
        });
        StorageController.Progress.HighestLevel = 5;
    }

    static GiftPack Gift(Goods goods) => new() { box = "", gifts = [new(goods, 1)] };

    void DoSomething()
    {
        // What greets him after some days would come on top.
        if (host.IsOpen("MissingForNDaysPopup")) host.Window("MissingForNDaysPopup")!.CloseWindow();
        switch (random.Next(20))
        {
            case < 5: Collect(random.Next(4)); break;
            case < 12: TakeTwice(); break;
            case 12: story.Tell("back key"); host.Press(Key.Escape); break;
            case 13: story.Tell("leave"); host.Minimise().Restore(); break;
            case 14: Sleep(TimeSpan.FromDays(random.Next(9))); break;
            case 15: BuyTicket(); break;
            case 16: Kill(); break;
            case 17: Restart(); break;
            default: story.Tell("open"); UIMainController.Open<UIVintoPassPopup>(); break;
        }
        host.Step(random.Next(3) == 0 ? random.Next(200) / 100f : random.Next(20) / 100f);
    }

    void Collect(int tokens)
    {
        if (Pass.Place.Step + Pass.Waiting + tokens > Steps) return;
        story.Tell($"{tokens} tokens");
        collected[Season] = collected.GetValueOrDefault(Season) + tokens;
        Save.collected += tokens;
        StorageController.Instance!.SaveAll();
    }

    void TakeTwice()
    {
        if (host.Find("Pass.Take") is not { } button) return;
        story.Tell("take");
        host.Down(Host.Middle(button)).Up(Host.Middle(button)).Down(Host.Middle(button)).Up(Host.Middle(button)).Step();
    }

    void BuyTicket()
    {
        story.Tell("golden ticket");
        GameHost.Game.Owe(Goods.SeasonPass, 1).LandAll();
        golden.Add(Season);
    }

}
