using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// Four candy machines hide coins, or nothing. The player has three wooden spoons, one for each machine he smashes. What he
/// wins piles up in the spoons' box, and is his when the slot machine celebrates it.
/// </summary>
public sealed class SLAttackPopup : SLMiniGamePopup
{
    const int Machines = 4, Spoons = 3;
    const float ColumnGap = 430, ShelfY = 110, ShelfDrop = 77, MachineHeight = 165, MachineScale = 1.08f, BoxSide = 150;
    const float OwnerY = 310, OwnerSide = 170, OwnerWidth = 236;

    /// <summary>Seconds after which the spoon knocks at the machine, and after which it smashes it.</summary>
    const float KnockTime = .2f, BlowTime = .62f, SpoonTime = .9f;

    /// <summary>Seconds from the last blow until the rest is shown, and from then until the player may go on.</summary>
    const float RevealTime = .9f, LookTime = .7f;

    static readonly string[] skins = ["default", "teal", "violet", "green"];

    readonly StallOwner owner = new("SLAttackPopup.Owner", OwnerSide, OwnerWidth) { Y = OwnerY };
    readonly Skeleton[] machines = new Skeleton[Machines];
    readonly Button[] buttons = new Button[Machines];
    readonly Row box = new(20) { Name = "Spoons", Y = TrayY };
    int swinging;

    protected override string TitleKey => "SLAttackPopup.Title";

    protected override bool TakesHearts => true;

    public override void SetData(WonLine line, Action? callback)
    {
        base.SetData(line, callback);
        owner.Change();
        swinging = 0;
        for (int i = 0; i < machines.Length; i++)
        {
            buttons[i].Interactable = true;
            machines[i].Player.Play("CandyMachineIdle", loop: true);
        }
        box.DestroyChildren();
        for (int i = 0; i < Spoons; i++)
            box.Add(new SceneObject { Width = BoxSide, Height = BoxSide, Children = [new KitIcon("icons/woodenspoon", BoxSide)] });
    }

    /// <summary>Smashes a machine, if a spoon is left. Others may still be swinging.</summary>
    public void HammerIt(int number)
    {
        if (PicksLeft == 0 || !buttons[number].Interactable) return;
        Pick(number);
        Hand.Active = buttons[number].Interactable = false;
        Run(Play(number, box.Children[PicksLeft], isLast: PicksLeft == 0));
    }

    protected override void SetTable(SceneObject table)
    {
        table.Insert(1, new Image("machine/shelf") { Y = ShelfY - ShelfDrop });
        table.Insert(2, owner);
        for (int i = 0; i < machines.Length; i++)
        {
            int number = i;
            machines[i] = table.Add(new Skeleton("candymachine") { X = (i % 2 - .5f) * ColumnGap, Y = i < 2 ? ShelfY : CounterY, Scale = MachineScale });
            machines[i].Player.Skin = skins[i];
            buttons[i] = Frame(machines[i], $"Machine {i}", () => HammerIt(number));
            AddPlate(machines[i], "icons/coins");
        }
        table.Add(box);
    }

    IEnumerator<Wait> Play(int number, SceneObject place, bool isLast)
    {
        var machine = machines[number];
        swinging++;
        place.DestroyChildren();
        // It strikes from the middle of the stall.
        machine.Parent!.Add(new Skeleton("woodenspoon", "WoodenSpoonAttack")
        {
            Position = machine.Position + new Vector2(0, MachineHeight * MachineScale), ScaleX = machine.X < 0 ? 1 : -1,
        }).DestroyAfter(SpoonTime);
        yield return Wait.Seconds(KnockTime);
        machine.Player.Play("hit");
        yield return Wait.Seconds(BlowTime - KnockTime);
        Smash(number);
        int coins = Hidden[number];
        Reveal(number, missed: coins == 0);
        if (coins > 0) PileUp(coins, machine, place);
        else AudioManager.PlayUISound("lost");
        Clicked = --swinging > 0;
        if (!isLast) yield break;

        yield return Wait.Seconds(RevealTime);
        for (int i = 0; i < machines.Length; i++)
        {
            if (!buttons[i].Interactable) continue;
            machines[i].Player.Play("hit");
            Reveal(i, missed: true);
        }
        yield return Wait.Seconds(LookTime);
        yield return Wait.For(Run(End(PlayType.OnSlotAttack, Smash)));
    }

    void Smash(int number)
    {
        machines[number].Player.Play("Nuggetdisappear");
        Burst(machines[number], "WoodenSpoonCrush", MachineHeight);
        machines[number].Parent!.Shake(9, .3f);
        AudioManager.Vibrate();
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
            AudioManager.PlayDefaultUISound(AudioClipType.CoinsAdd);
            place.Add(Sparkle.CoinSparkle());
        });
    }
}
