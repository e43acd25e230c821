/*
 * Runs a mini-game around a single tap on one of three rabbits. FillStall builds the scene once,
 * and SetData, which needs those objects, resets them before each opening. A tap goes through
 * HandIt, which first books the prize with the base class's Pick and then starts Play for the
 * animation. Play ends in the base class's offer of a missed prize, which also closes the window.
 */
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// The mini-game with rabbits. Three rabbits hide carrots in their hats. The player picks one and gets its carrots, then all amounts are shown.
/// </summary>
public sealed class SLRaidPopup : SLMiniGamePopup
{
    const float RabbitGap = 318,
        OwnerY = 330,
        OwnerSide = 240,
        OwnerWidth = 560,
        AmountX = 110,
        AmountWidth = 250,
        AmountHeight = 150;

    /// <summary>Seconds from the start of the carrots' flight until the other rabbits show what they hide.</summary>
    const float RevealDelay = .7f;

    readonly StallOwner owner = new("SLRaidPopup.Owner", OwnerSide, OwnerWidth) { Y = OwnerY };
    readonly KitIcon basket = new("icons/carrot-pile-3", 150) { Y = TrayY };
    readonly Label amount = new("", Styles.Logo)
    {
        X = AmountX,
        Y = TrayY,
        Width = AmountWidth,
        Height = AmountHeight,
    };
    readonly RabbitInHat[] rabbits = new RabbitInHat[LinePrize.RabbitCount];
    readonly Button[] buttons = new Button[LinePrize.RabbitCount];
    Skeleton jumpingRabbit = null!;

    protected override string TitleKey => "SLRaidPopup.Title";

    public override void SetData(WonLine line, Action? callback)
    {
        base.SetData(line, callback);
        // Undoes what the previous game's Play changed. Closing the window stops that routine at
        // whatever step it has reached, so nothing here may rely on it having finished.
        jumpingRabbit.Active = amount.Active = false;
        basket.X = 0;
        owner.ShowRandomPlayer();
        for (int i = 0; i < rabbits.Length; i++)
        {
            buttons[i].Interactable = rabbits[i].Active = true;
            rabbits[i].StartIdling();
        }
    }

    /// <summary>Picks a rabbit. Only the first pick counts.</summary>
    public void HandIt(int number)
    {
        // Also ignores taps after the mini-game is over, because PicksLeft is 0 once the base
        // class has cleared its line.
        if (PicksLeft == 0)
            return;
        // Must come before Play, which shows WonAmount. The prize is then already in the pending
        // reward if the window closes during the animation.
        Pick(number);
        Run(Play(number));
    }

    protected override void FillStall(SceneObject table)
    {
        // Index 1 lies between the stall's picture and the ribbon, which the table already
        // contains.
        table.Insert(1, owner);
        table.Add(basket, amount);
        for (int i = 0; i < rabbits.Length; i++)
        {
            // The lambda needs its own copy, because all lambdas would share i, which is past the
            // last rabbit after the loop.
            int number = i;
            // Gives X = -318, 0 and 318 for the rabbits 0, 1 and 2.
            rabbits[i] = table.Add(new RabbitInHat { X = (i - 1) * RabbitGap, Y = CounterY });
            buttons[i] = AddFigureButton(rabbits[i], $"Rabbit {i}", () => HandIt(number));
            // Buttons and plates are added in the rabbits' order, because the base class finds
            // them and the hidden amounts by the same number.
            AddPlate(rabbits[i], "icons/carrot");
        }
        jumpingRabbit = table.Add(new Skeleton("rabbit") { Y = CounterY, Active = false });
    }

    IEnumerator<Wait> Play(int number)
    {
        var picked = rabbits[number];
        foreach (var button in buttons)
            button.Interactable = false;
        // Hides the owner, because the jumping rabbit needs the space.
        owner.FadeTo(0, .5f);
        PointAt(picked);
        picked.Player.Play("hatjump2");
        AudioManager.PlayUISound("rabbitClick");
        yield return Wait.Seconds(.1f);
        PlayEffect(picked, "RabbitClickCrush", TapHeight);
        yield return Wait.Seconds(.9f);

        Hand.Active = false;
        (jumpingRabbit.X, jumpingRabbit.Active) = (picked.X, true);
        jumpingRabbit.Player.Play("rabbitjump");
        picked.Player.Play("rabbitjump_hat");
        yield return Wait.Seconds(.4f);
        AudioManager.PlayDefaultUISound(AudioClipType.CoinsAdd);
        Reveal(number, missed: false);
        yield return Wait.Seconds(.4f);
        ShowSum(WonAmount);
        basket.MoveXTo(-AmountX, .3f).Ease(Ease.OutBack);
        UIAnimationAssistant.main.Fly(Reward, buttons[number].WorldPosition, launchSeconds: LaunchSeconds);
        yield return Wait.Seconds(RevealDelay);
        for (int i = 0; i < rabbits.Length; i++)
            if (i != number)
                Reveal(i, missed: true);
        // Until this routine clears IsShowingPick, Escape cannot close the window.
        yield return Wait.For(Run(OfferMissedPrizeAndClose(PlayType.OnSlotRaid, OpenOther)));

        void OpenOther(int other)
        {
            rabbits[other].PlayOnce("hatjump3");
            // WonAmount already includes the accepted prize here: after a pick of 200 and an offer
            // of 500, the label changes from +200 to +700.
            ShowSum(WonAmount);
        }
    }

    void ShowSum(int carrots)
    {
        (amount.Text, amount.Active) = ($"+{Language.FormatNumber(carrots)}", true);
        amount.ScaleFrom(0, .4f).Ease(Ease.OutBack);
    }
}
