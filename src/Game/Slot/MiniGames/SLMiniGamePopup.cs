using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;
using SkiaSharp;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// A pick game over the slot machine, whose body hides meanwhile. It tells its opener once when it is over. What has not
/// been picked when it closes is picked blindly and given.
/// </summary>
public abstract partial class SLMiniGamePopup : UIPopupWindow
{
    const float RibbonY = 640, StallY = -91, PlateWidth = 220, PlateHeight = 92, MissedOpacity = .5f, ContinueY = -928;

    /// <summary>Seconds after which a newcomer who hesitates is shown what he can tap, and whoever knows these games; and those for each tap.</summary>
    const float NewcomersPause = 2.5f, LongPause = 9, HintTime = 1.1f;

    /// <summary>After so many the player knows them.</summary>
    const int GamesToLearn = 4;

    /// <summary>Where the hand taps a figure, above its foot.</summary>
    protected const float TapHeight = 150;

    /// <summary>The stall's counter: where figures stand, how far below them their plates are, and the middle of the tray.</summary>
    protected const float CounterY = -430, PlateDrop = 66, TrayY = -746;

    readonly List<Button> frames = [];
    readonly List<Label> plates = [];
    readonly List<int> picks = [];
    Ribbon ribbon = null!;
    Button tapToContinue = null!;
    WonLine? line;
    Action? whenOver;

    /// <summary>Coins or carrots that the player gets here. What he does not pick is picked blindly.</summary>
    public int Won { get; private set; }

    /// <summary>Whether a pick is being played out.</summary>
    protected bool Clicked { get; set; }

    protected PendingReward Reward => line!.Reward;

    /// <summary>What the figures hide, from the first on.</summary>
    protected int[] Hidden => line!.Prize.Hidden;

    protected int PicksLeft => line == null ? 0 : line.Prize.Picks - picks.Count;

    protected Skeleton Hand { get; } = new("hand");

    /// <summary>Says what to do. KEY.Done says that it is done.</summary>
    protected abstract string TitleKey { get; }

    /// <summary>Sets up a new game. Call it before each opening.</summary>
    public virtual void SetData(WonLine line, Action? callback)
    {
        this.line = line;
        whenOver = callback;
        picks.Clear();
        offer?.Destroy();
        Clicked = Hand.Active = tapToContinue.Active = false;
        foreach (var plate in plates) (plate.Text, plate.Parent!.Opacity) = ("?", 1);
        ribbon.Title.Key = TitleKey;
        Won = line.Prize.Amount;
        GameController.Instance!.InvokeSlotMachineBodyChanged(false);
    }

    public override void OpenWindow()
    {
        base.OpenWindow();
        Run(Hint());
    }

    public override void CloseWindow()
    {
        Finish();
        base.CloseWindow();
    }

    // What has been picked is shown and paid first.
    public override void TryCloseWindowByEscapeButton()
    {
        if (!Clicked) base.TryCloseWindowByEscapeButton();
    }

    /// <summary>The player gets what this figure hides, at the latest when the game is over.</summary>
    protected void Pick(int figure)
    {
        Clicked = true;
        picks.Add(figure);
        if (PicksLeft == 0) ribbon.Title.Key = $"{TitleKey}.Done";
        int before = Won;
        Won = picks.Sum(place => Hidden[place]) + line!.Prize.AmountLeft(picks);
        if (line.Prize.Goods == Goods.Coins) MachineStatistics.Instance!.OnLineCoins(Won - before);
        line.Reward.Become(Won);
    }

    protected override void OnDisable()
    {
        // At the end of the game the save says what is owed.
        if (!App.Current.HasQuit) Finish();
    }

    protected internal override void Layout()
    {
        // Nothing dims: the machine's stage stands behind, and the counters above it are to be watched.
        var curtain = Add(new Cover { Colour = SKColors.Transparent });
        ribbon = new(TitleKey) { Y = RibbonY };
        var table = Add(new SceneObject("Table") { Anchor = Anchor.Fill, Children = [new Image("machine/stall") { Y = StallY }, ribbon] });
        // The fanfare of the line that won it still sounds.
        WindowAnimation = new UITweenWindowAnimation(table, curtain) { OpenClipType = AudioClipType.None };
        SetTable(table);
        tapToContinue = table.Add(new Button
        {
            Name = "Continue", Anchor = Anchor.Fill, WhenClicked = CloseWindow,
            Children = [new Caption("Button.Continue", Styles.Gold) { Y = ContinueY, Components = [new Inviting()] }],
        });
        table.Add(Hand);
    }

    /// <summary>Puts the figures and what goes with them on the stall.</summary>
    protected abstract void SetTable(SceneObject table);

    /// <summary>Hangs up the plate of the next figure. It hides how much of something that has.</summary>
    protected void AddPlate(SceneObject figure, string icon)
    {
        var plate = figure.Parent!.Add(new Image("kit/pill-counter") { X = figure.X, Y = figure.Y - PlateDrop, Width = PlateWidth, Height = PlateHeight });
        plate.Add(new KitIcon(icon, 62) { Anchor = Anchor.Left, X = 50 });
        plates.Add(plate.Add(new Label("?", Styles.Gold) { Anchor = Anchor.Fill, X = 28, Width = -104, Height = -20 }));
    }

    /// <summary>An invisible button over something that can be picked, and over its plate.</summary>
    protected Button Frame(SceneObject target, string name, Action pick)
    {
        const float below = PlateDrop + PlateHeight / 2;
        var frame = target.Add(new Button { Name = name, Anchor = Anchor.Fill, Height = below, Y = -below / 2, Silent = true, WhenClicked = pick });
        frames.Add(frame);
        return frame;
    }

    /// <summary>Lets an effect burst above a figure's foot and go by itself.</summary>
    protected static void Burst(SceneObject at, string effect, float height)
    {
        if (!App.Templates.Has(effect) || App.Templates.Build(effect) is not { } burst) return;
        at.Add(burst).LocalPosition = new(0, height);
        burst.DestroyAfter(.96f);
    }

    /// <summary>What a figure hides pops out on its plate.</summary>
    /// <param name="missed">The player does not get it.</param>
    protected void Reveal(int figure, bool missed)
    {
        var plate = plates[figure];
        plate.Text = Hidden[figure] > 0 ? Language.Number(Hidden[figure]) : "X";
        plate.Parent!.Opacity = missed ? MissedOpacity : 1;
        plate.ScaleFrom(.3f, .35f).Ease(Ease.OutBack);
    }

    protected void PointAt(SceneObject figure)
    {
        Hand.Position = figure.Position + new Vector2(0, TapHeight);
        Hand.Active = true;
        Hand.Player.Play("idle");
    }

    void Finish()
    {
        if (line is not { Reward: var reward }) return;
        line = null;
        Clicked = true;
        StopRoutines();
        reward.LandAll();
        Events.RaiseOnce(ref whenOver);
    }

    // To whoever hesitates, before each pick.
    IEnumerator<Wait> Hint()
    {
        var machine = MachineStatistics.Instance!.slotMachine;
        float pause = machine.raidx3 + machine.attackx3 > GamesToLearn ? LongPause : NewcomersPause;
        for (int picked = -1, at = -1; PicksLeft > 0;)
        {
            bool hesitates = picks.Count == picked;
            picked = picks.Count;
            if (hesitates)
            {
                do at = (at + 1) % frames.Count;
                while (!frames[at].Interactable);
                PointAt(frames[at].Parent!);
            }
            yield return Wait.Seconds(hesitates ? HintTime : pause);
        }
    }
}
