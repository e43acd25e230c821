using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// The mini-game with candy machines. Four machines hide coins or nothing, and the player smashes three of them with
/// wooden spoons. The coins pile up in the box of the spoons. The player receives them when the mini-game is over.
/// </summary>
public sealed class SLAttackPopup : SLMiniGamePopup
{
    const float ColumnGap = 430,
        ShelfY = 110,
        ShelfDrop = 77,
        MachineHeight = 165,
        MachineScale = 1.08f,
        BoxSide = 150;
    const float OwnerY = 310,
        OwnerSide = 170,
        OwnerWidth = 236;

    /// <summary>Seconds from the start of a blow until the spoon hits the machine.</summary>
    const float HitTime = .2f;

    /// <summary>Seconds from the start of a blow until the machine breaks.</summary>
    const float BreakTime = .62f;

    /// <summary>Seconds from the start of a blow until the spoon disappears.</summary>
    const float SpoonTime = .9f;

    /// <summary>Seconds from the moment when the last picked machine breaks until the remaining machine is opened.</summary>
    const float RevealTime = .9f;

    /// <summary>Seconds from the opening of the remaining machine until the player can go on.</summary>
    const float LookTime = .7f;

    static readonly string[] skins = ["default", "teal", "violet", "green"];

    readonly StallOwner owner = new("SLAttackPopup.Owner", OwnerSide, OwnerWidth) { Y = OwnerY };
    readonly Skeleton[] machines = new Skeleton[LinePrize.MachineCount];
    readonly Button[] buttons = new Button[LinePrize.MachineCount];
    readonly Row box = new(20) { Name = "Spoons", Y = TrayY };
    int swingingSpoons;

    protected override string TitleKey => "SLAttackPopup.Title";

    protected override bool CanPayWithHeart => true;

    public override void SetData(WonLine line, Action? callback)
    {
        base.SetData(line, callback);
        owner.ShowRandomPlayer();
        swingingSpoons = 0;
        for (int i = 0; i < machines.Length; i++)
        {
            buttons[i].Interactable = true;
            machines[i].Player.Play("CandyMachineIdle", loop: true);
        }
        box.DestroyChildren();
        for (int i = 0; i < PicksLeft; i++)
            box.Add(
                new SceneObject
                {
                    Width = BoxSide,
                    Height = BoxSide,
                    Children = [new KitIcon("icons/woodenspoon", BoxSide)],
                }
            );
    }

    /// <summary>Smashes a machine, if a spoon is left. The animation of an earlier blow may still be running.</summary>
    public void HammerIt(int number)
    {
        if (PicksLeft == 0 || !buttons[number].Interactable)
            return;
        Pick(number);
        Hand.Active = buttons[number].Interactable = false;
        Run(Play(number, box.Children[PicksLeft], isLast: PicksLeft == 0));
    }

    protected override void FillStall(SceneObject table)
    {
        table.Insert(1, new Image("machine/shelf") { Y = ShelfY - ShelfDrop });
        table.Insert(2, owner);
        for (int i = 0; i < machines.Length; i++)
        {
            int number = i;
            machines[i] = table.Add(
                new Skeleton("candymachine")
                {
                    X = (i % 2 - .5f) * ColumnGap,
                    Y = i < 2 ? ShelfY : CounterY,
                    Scale = MachineScale,
                }
            );
            machines[i].Player.Skin = skins[i];
            buttons[i] = AddFigureButton(machines[i], $"Machine {i}", () => HammerIt(number));
            AddPlate(machines[i], "icons/coins");
        }
        table.Add(box);
    }

    IEnumerator<Wait> Play(int number, SceneObject place, bool isLast)
    {
        var machine = machines[number];
        swingingSpoons++;
        place.DestroyChildren();
        // The spoon strikes from the middle of the stall.
        machine
            .Parent!.Add(
                new Skeleton("woodenspoon", "WoodenSpoonAttack")
                {
                    Position = machine.Position + new Vector2(0, MachineHeight * MachineScale),
                    ScaleX = machine.X < 0 ? 1 : -1,
                }
            )
            .DestroyAfter(SpoonTime);
        yield return Wait.Seconds(HitTime);
        machine.Player.Play("hit");
        yield return Wait.Seconds(BreakTime - HitTime);
        Smash(number);
        int coins = HiddenAmounts[number];
        Reveal(number, missed: coins == 0);
        if (coins > 0)
            PileUp(coins, machine, place);
        else
            AudioManager.PlayUISound("lost");
        IsShowingPick = --swingingSpoons > 0;
        if (!isLast)
            yield break;

        yield return Wait.Seconds(RevealTime);
        for (int i = 0; i < machines.Length; i++)
        {
            if (!buttons[i].Interactable)
                continue;
            machines[i].Player.Play("hit");
            Reveal(i, missed: true);
        }
        yield return Wait.Seconds(LookTime);
        yield return Wait.For(Run(OfferMissedPrizeAndClose(PlayType.OnSlotAttack, Smash)));
    }

    void Smash(int number)
    {
        machines[number].Player.Play("Nuggetdisappear");
        PlayEffect(machines[number], "WoodenSpoonCrush", MachineHeight);
        machines[number].Parent!.Shake(9, .3f);
        AudioManager.Vibrate();
    }

    // Drops the coins into the place in the box where the spoon was.
    static void PileUp(int coins, SceneObject machine, SceneObject place)
    {
        const int coinsPerStep = 250,
            largest = 4;
        const float flight = .45f;
        var pile = place.Add(new KitIcon($"icons/coin-pile-{Math.Min(1 + coins / coinsPerStep, largest)}", BoxSide) { WorldPosition = machine.WorldPosition });
        pile.Add(new Label(Language.FormatNumber(coins), Styles.Gold) { Y = -BoxSide * .36f });
        pile.ScaleFrom(.3f, flight).Ease(Ease.OutBack);
        pile.MoveTo(0, 0, flight)
            .Ease(Ease.InQuad)
            .OnComplete(() =>
            {
                AudioManager.PlayDefaultUISound(AudioClipType.CoinsAdd);
                place.Add(Sparkle.CoinSparkle());
            });
    }
}
