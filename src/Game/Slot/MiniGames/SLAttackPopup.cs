using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// Four candy machines hide coins, or nothing. The player has three wooden spoons, one for each machine he smashes. What he
/// wins piles up in the spoons' box, and is his when the slot machine celebrates it.
/// </summary>
public sealed class SLAttackPopup : SLMiniGamePopup
{
    const int Machines = 4, Spoons = 3;
    const float ColumnGap = 430, ShelfY = 110, ShelfDrop = 77, MachineHeight = 165, MachineScale = 1.08f, GoneSeconds = .25f, BoxSide = 150, ContinueY = -928;

    static readonly string[] skins = ["default", "teal", "violet", "green"];

    readonly Skeleton[] machines = new Skeleton[Machines];
    readonly Button[] buttons = new Button[Machines];
    readonly Label[] prices = new Label[Machines];
    readonly Row box = new(20) { Name = "Spoons", Y = TrayY };
    Skeleton spoon = null!;
    Button tapToContinue = null!;

    protected override string TitleKey => "SLAttackPopup.Title";

    public override void SetData(WonLine line, Action? callback)
    {
        base.SetData(line, callback);
        tapToContinue.Active = spoon.Active = false;
        for (int i = 0; i < machines.Length; i++)
        {
            machines[i].KillTweens();
            buttons[i].Interactable = machines[i].Active = true;
            machines[i].Opacity = 1;
            prices[i].Text = "?";
            machines[i].Player.Play("CandyMachineIdle", loop: true);
        }
        box.DestroyChildren();
        for (int i = 0; i < Spoons; i++)
            box.Add(new SceneObject { Width = BoxSide, Height = BoxSide, Children = [new KitIcon("icons/woodenspoon", BoxSide)] });
    }

    /// <summary>Smashes a machine, if a spoon is left and none is swinging.</summary>
    public void HammerIt(int number)
    {
        if (Clicked || PicksLeft == 0 || !buttons[number].Interactable) return;
        Pick(number);
        Hand.Active = false;
        box.Children[PicksLeft].DestroyChildren();
        buttons[number].Interactable = false;
        Run(Play(number));
    }

    protected override void SetTable(SceneObject table)
    {
        table.Insert(1, new Image("machine/shelf") { Y = ShelfY - ShelfDrop });
        for (int i = 0; i < machines.Length; i++)
        {
            int number = i;
            machines[i] = table.Add(new Skeleton("candymachine") { X = (i % 2 - .5f) * ColumnGap, Y = i < 2 ? ShelfY : CounterY, Scale = MachineScale });
            machines[i].Player.Skin = skins[i];
            buttons[i] = Frame(machines[i], $"Machine {i}", () => HammerIt(number));
            prices[i] = Plate(machines[i], "icons/coins");
        }
        spoon = table.Add(new Skeleton("woodenspoon") { Active = false });
        table.Add(box);
        tapToContinue = table.Add(new Button
        {
            Name = "Continue", Anchor = Anchor.Fill, WhenClicked = CloseWindow,
            Children = [new Caption("Button.Continue", Styles.Gold) { Y = ContinueY, Components = [new Inviting()] }],
        });
    }

    IEnumerator<Wait> Play(int number)
    {
        var machine = machines[number];
        int price = Hidden[number];
        bool last = PicksLeft == 0;
        (spoon.Position, spoon.Active) = (machine.Position + new Vector2(0, MachineHeight * MachineScale), true);
        spoon.Player.Play("WoodenSpoonAttack");
        yield return Wait.Seconds(.3f);
        Burst(machine, "WoodenSpoonCrush", MachineHeight);
        machine.Player.Play("hit");
        yield return Wait.Seconds(.78f);

        // The second blow is the one that it does not stand.
        machine.Player.Play("hit");
        machine.Parent!.Shake(9, .3f);
        yield return Wait.Seconds(.22f);
        spoon.Active = false;
        machine.Player.Play("Nuggetdisappear");
        Reveal(prices[number], price > 0 ? price.ToString() : "X");
        yield return Wait.Seconds(.3f);
        if (price > 0)
        {
            yield return Wait.Seconds(.3f);
            PileUp(price, machine, box.Children[PicksLeft]);
        }
        else AudioManager.Instance?.PlayUISound("lost");

        Clicked = false;
        yield return Wait.Seconds(1);
        machine.FadeTo(0, GoneSeconds).OnComplete(() => machine.Active = false);
        if (!last) yield break;
        yield return Wait.Seconds(1);
        tapToContinue.Active = true;
    }

    // The coins drop into the place that the spoon has left.
    static void PileUp(int coins, SceneObject machine, SceneObject place)
    {
        const int coinsPerStep = 250, largest = 4;
        const float flight = .45f;
        var pile = place.Add(new KitIcon($"icons/coin-pile-{Math.Min(1 + coins / coinsPerStep, largest)}", BoxSide) { WorldPosition = machine.WorldPosition });
        pile.Add(new Label(Language.Number(coins), Styles.Gold) { Y = -BoxSide * .36f });
        pile.ScaleFrom(.3f, flight).Ease(Ease.OutBack);
        pile.MoveTo(0, 0, flight).Ease(Ease.InQuad).OnComplete(() =>
        {
            AudioManager.Instance?.PlayDefaultUISound(AudioClipType.CoinsAdd);
            place.Add(Sparkle.CoinSparkle());
        });
    }
}
