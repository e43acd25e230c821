using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game;

/// <summary>
/// Simulates a player who taps any button at any moment, for many days, and whose game crashes again and again. After each restart, the player must
/// have the same balances as before, including the rewards that were still pending.
/// </summary>
public sealed class RandomVisitorTests : RandomPlayerTest
{
    static readonly SoftCurrencyType[] currencies = [SoftCurrencyType.Coins, SoftCurrencyType.Carrot, SoftCurrencyType.Stars];

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Random_taps_and_crashes_neither_lose_nor_double_anything(int seed)
    {
        Begin(seed);
        GameHost.Game.AddRewardCoins(5000);
        for (int i = 0; i < 150; i++)
        {
            DoSomething();
            host.Step(random.Next(3) == 0 ? random.Next(300) / 100f : random.Next(50) / 100f);
            if (host.App.HasQuit || i % 5 == 0)
                StartAgain();
        }
    }

    protected override void Start()
    {
        StartOnMap(greets: true);
        (Device.Current, Device.Notifications) = (new FakeDevice(), new FakeNotifications());
        // Declines all purchases, because the store would deliver them later, at a time of its own.
        IapController.Store = new FairStore((_, _, _, _) => { }, new(), () => 0, StoreFailure.Declined);
        SpecialOffersController.Instance.Add(OfferTests.Shipped);
    }

    void DoSomething()
    {
        var buttons = App.Root.GetAllInChildren<Button>().FindAll(button => button.IsInteractableInTree);
        switch (random.Next(20))
        {
            case 0:
                story.Tell("minimise");
                host.Minimise().Restore();
                break;
            case 1:
                Sleep(TimeSpan.FromDays(1));
                break;
            case 2:
                story.Tell("back key");
                host.Press(Key.Escape);
                break;
            case 3:
                story.Tell("somewhere");
                host.TapAt(new(random.Next(-540, 540), random.Next(-960, 960)));
                break;
            case var _ when buttons.Count > 0:
                var button = buttons[random.Next(buttons.Count)];
                story.Tell(button.Name);
                host.TapAt(Host.Middle(button));
                break;
        }
    }

    void StartAgain()
    {
        // Changes are written before the next frame, so those of the last frame may be lost.
        bool hasQuit = host.App.HasQuit;
        string before = hasQuit ? "" : Wealth(withPending: true);
        host.Step();
        string after = host.App.HasQuit ? before : Wealth(withPending: true);
        passed += TimeSpan.FromHours(1);
        Kill();
        string now = Wealth(withPending: false);
        Assert.True(hasQuit || now == before || now == after, $"{now} for {after}\n{story}");
    }

    static string Wealth(bool withPending) =>
        string.Join(", ", currencies.Select(type => $"{(withPending ? GameHost.Owned(type) : GameHost.Game.GetCurrency(type))} {type}"));
}
