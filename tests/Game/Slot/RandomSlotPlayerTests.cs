using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Social.Clans;

namespace Hopreel.Tests.Game.Slot;

/// <summary>
/// Simulates a player who taps anything at any moment, minimises and quits the game, and whose computer loses power.
/// In the end the player must have exactly what was decided with the spins.
/// </summary>
public sealed class RandomSlotPlayerTests : RandomPlayerTest
{
    /// <summary>
    /// All rabbits hide the same amount in this test, and so do all candy machines, so that the result of a mini-game is known. The player opens one machine
    /// with each spoon.
    /// </summary>
    const int RabbitCarrots = 5,
        MachineCoins = 100,
        Spoons = 3;

    static readonly int[] GoldPays = [0, 50, 150, 500],
        BagPays = [0, 100, 300, 1000];

    static readonly string[] Targets = ["Rabbit 0", "Rabbit 1", "Rabbit 2", "Machine 0", "Machine 1", "Machine 2", "Machine 3", "Continue"];

    int coins = 1000,
        carrots = 50,
        level = 1;

    static GameController Game => GameController.Instance;
    static SlotController Slot => SlotController.Instance;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Random_taps_crashes_and_restarts_never_change_what_the_spins_have_won(int seed)
    {
        Begin(seed);
        for (int round = 0; round < 12; round++)
        {
            for (int i = 0; i < 25; i++)
                DoSomething();
            ComeToRest();
        }
    }

    protected override void Start()
    {
        passed += TimeSpan.FromHours(1);
        // Gifts of other features on the map would change the balances.
        StartOnMap(features: [new SlotFeature(), new ClansFeature()]);
        CheckBalance();
        ResourceManager.GetSettings<AdvertisementSettings>().placements.Clear();
        SlotMachineSettings.Default.raidCarrots = [RabbitCarrots, RabbitCarrots, RabbitCarrots];
        SlotMachineSettings.Default.attackPrices = [MachineCoins, MachineCoins, MachineCoins, MachineCoins];
        OpenMachine();
        Slot.StartSpinEvent += Expect;
    }

    // Adds what the spin that begins must bring, according to the symbols that its reels will show.
    void Expect()
    {
        var shown = Slot.DdaController.randSymb.Select((stop, reel) => Slot.slotGroupsBeh[reel].Strip.SymbolAt(stop, row: 1)).ToArray();
        story.Tell(string.Join(" ", shown));
        carrots--;
        while (level < StorageController.Progress.Level)
        {
            var gifts = SlotLevel.RewardOf(++level).gifts;
            coins += gifts.Where(gift => gift.Goods == Goods.Coins).Sum(gift => gift.Count);
            carrots += gifts.Where(gift => gift.Goods == Goods.Carrots).Sum(gift => gift.Count);
        }
        coins += GoldPays[shown.Count(symbol => symbol == Symbols.Gold)] + BagPays[shown.Count(symbol => symbol == Symbols.Bag)];
        if (shown.Distinct().Count() > 1)
            return;
        if (shown[0] == Symbols.Star)
            coins += 800;
        if (shown[0] == Symbols.Energy)
            carrots += 10;
        if (shown[0] is Symbols.Raid or Symbols.Defense)
            carrots += RabbitCarrots;
        if (shown[0] == Symbols.Attack)
            coins += Spoons * MachineCoins;
    }

    void DoSomething()
    {
        switch (random.Next(100))
        {
            case < 30:
                Tap("Spin");
                break;
            case < 40:
                Tap("Spin", held: random.Next(100) / 50f);
                break;
            case < 60:
                Tap(Targets[random.Next(Targets.Length)]);
                break;
            case < 75:
                TapAt(new(random.Next(-540, 540), random.Next(-960, 960)), "somewhere");
                break;
            case < 80:
                Tell("back key");
                host.Press(Key.Escape);
                break;
            case < 84:
                Tap("Back");
                break;
            case < 88:
                Leave();
                break;
            case < 90:
                Restart();
                break;
            case < 94:
                host.Step();
                Kill();
                break;
            case < 96:
                GetGifts();
                break;
        }
        Wait(random.Next(3) == 0 ? random.Next(400) / 100f : random.Next(60) / 100f);
        OpenMachine();
    }

    void Tap(string name, float held = 0)
    {
        if (host.Find(name) is { } target)
            TapAt(Host.Middle(target), name, held);
    }

    void TapAt(Vector2 point, string what, float held = 0)
    {
        Tell(what);
        host.Down(point);
        Wait(held);
        host.Up(point).Step();
    }

    void Leave()
    {
        Tell("minimise");
        host.Minimise();
        // The system may end a minimised game, so a start from a copy of its files must have everything.
        using (GameHost.StartOnMap(CopyAfterKill(data)))
            CheckBalance();
        host.Restore();
    }

    void GetGifts()
    {
        Tell("gifts");
        UIAnimationAssistant.main.Fly(Game.AddPendingReward(Goods.Coins, 100));
        UIAnimationAssistant.main.Fly(Game.AddPendingReward(Goods.Carrots, 3));
        (coins, carrots) = (coins + 100, carrots + 3);
    }

    // One wait in four has slow frames.
    void Wait(float seconds)
    {
        float frame = random.Next(4) == 0 ? .1f : App.FrameLength;
        for (; seconds >= 0; seconds -= frame)
            host.App.Step(frame);
    }

    void OpenMachine()
    {
        for (int tries = 0; !host.IsOpen("SlotMachinePopup"); tries++)
        {
            Assert.True(tries < 9, $"the machine cannot be opened, as these windows are open: {UIMainController.Instance.GetAllActiveWindowNameId()}");
            if (UIMainController.Instance.WindowCountInQueue() > 1)
                host.Press(Key.Escape).Step(1);
            else
                host.TapAt(Host.Middle(host.Find("Booth")!)).Step(.3f);
        }
    }

    void ComeToRest()
    {
        Tell("rest");
        for (int i = 0; i < 60 && (i < 16 || IsBusy() || UIGameWindow.Instance!.TopContainerForFlyingTrans.Children.Count > 0); i++)
        {
            if (Slot.controls.Auto)
                Tap("Spin");
            // A mini-game is open, or another window, which the machine waits for.
            if (!Slot.IsVisible)
                host.Press(Key.Escape);
            host.Step(.5f);
        }
        Assert.False(IsBusy(), $"{story}");
        Assert.NotNull(host.Find("Spin"));
        Assert.Empty(UIGameWindow.Instance!.TopContainerForFlyingTrans.Children);
        Assert.Empty(host.Errors);
        CheckBalance();
        if (carrots >= 3)
            return;
        Game.AddRewardCarrots(30, ignoreSave: false);
        carrots += 30;
    }

    static bool IsBusy() => Slot.ReelsSpin || Slot.SlotEvents.MiniGameStarted || Slot.controls.Auto;

    void CheckBalance() =>
        Assert.True(
            (coins, carrots) == (Game.GetCoins(), Game.getCarrots()),
            $"{Game.GetCoins()} coins instead of {coins}, {Game.getCarrots()} carrots instead of {carrots}\n{story}"
        );

    void Tell(string what) => story.Tell($"{what}, {Slot.CurrentState?.GetType().Name}");
}
