using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;
using SkiaSharp;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// Base of the mini-games in which the player picks among hidden prizes. The window opens in front of the slot machine and hides the
/// reels. If the window is closed before all picks are made, the remaining picks are made at random, and the player receives everything.
/// </summary>
public abstract partial class SLMiniGamePopup : UIPopupWindow
{
    const float RibbonY = 640,
        StallY = -91,
        PlateWidth = 220,
        PlateHeight = 92,
        MissedOpacity = .5f,
        ContinueY = -928;

    /// <summary>Seconds without a pick until a hand shows a new player what to tap.</summary>
    const float NewPlayerHintDelay = 2.5f;

    /// <summary>Seconds without a pick until a hand shows an experienced player what to tap.</summary>
    const float HintDelay = 9;

    /// <summary>Seconds that the hand points at each figure.</summary>
    const float HintInterval = 1.1f;

    /// <summary>After more mini-games than this, a player counts as experienced and gets hints later.</summary>
    const int GamesToLearn = 4;

    /// <summary>Seconds within which everything that a figure hides starts to fly to its counter.</summary>
    protected const float LaunchSeconds = .3f;

    /// <summary>How far above a figure's foot the hand taps.</summary>
    protected const float TapHeight = 150;

    /// <summary>Height of the stall's counter, on which the figures stand.</summary>
    protected const float CounterY = -430;

    /// <summary>Distance from the stall's counter down to the figures' plates.</summary>
    protected const float PlateDrop = 66;

    /// <summary>Height of the middle of the stall's tray.</summary>
    protected const float TrayY = -746;

    readonly List<Button> figureButtons = [];
    readonly List<Label> plates = [];
    readonly List<int> picks = [];
    Ribbon ribbon = null!;
    Button tapToContinue = null!;
    WonLine? line;
    Action? whenOver;

    /// <summary>
    /// Coins or carrots that the player gets from this mini-game. For each pick that is still to be made, the result of a random pick is included.
    /// </summary>
    public int WonAmount { get; private set; }

    /// <summary>Whether a pick is being shown. Also true when the mini-game is over.</summary>
    protected bool IsShowingPick { get; set; }

    protected PendingReward Reward => line!.Reward;

    /// <summary>The amounts that the figures hide, in the order of the figures.</summary>
    protected int[] HiddenAmounts => line!.Prize.HiddenAmounts;

    protected int PicksLeft => line == null ? 0 : line.Prize.PickCount - picks.Count;

    protected Skeleton Hand { get; } = new("hand");

    /// <summary>Key of the title, which tells the player what to do. After the last pick, the text "KEY.Done" takes its place.</summary>
    protected abstract string TitleKey { get; }

    /// <summary>Prepares the window for a new mini-game. Must be called each time before the window is opened.</summary>
    /// <param name="callback">Called once when the mini-game is over.</param>
    public virtual void SetData(WonLine line, Action? callback)
    {
        this.line = line;
        whenOver = callback;
        picks.Clear();
        offer?.Destroy();
        IsShowingPick = Hand.Active = tapToContinue.Active = false;
        foreach (var plate in plates)
            (plate.Text, plate.Parent!.Opacity) = ("?", 1);
        ribbon.Title.Key = TitleKey;
        WonAmount = line.Prize.Amount;
        GameController.Instance.InvokeSlotMachineBodyChanged(false);
    }

    public override void OpenWindow()
    {
        base.OpenWindow();
        Run(ShowHints());
    }

    public override void CloseWindow()
    {
        Finish();
        base.CloseWindow();
    }

    // The Escape key does not close the window while a pick is being shown.
    public override void TryCloseWindowByEscapeButton()
    {
        if (!IsShowingPick)
            base.TryCloseWindowByEscapeButton();
    }

    /// <summary>
    /// Picks a figure. The amount that the figure hides becomes part of the pending
    /// reward. The player receives this reward at the latest when the mini-game is over.
    /// </summary>
    protected void Pick(int figure)
    {
        IsShowingPick = true;
        picks.Add(figure);
        if (PicksLeft == 0)
            ribbon.Title.Key = $"{TitleKey}.Done";
        int before = WonAmount;
        WonAmount = picks.Sum(place => HiddenAmounts[place]) + line!.Prize.GetAmountOfRemainingPicks(picks);
        // Adds only the difference, because the result of random picks was already counted when the spin was decided.
        if (line.Prize.Goods == Goods.Coins)
            MachineStatistics.Instance.OnLineCoins(WonAmount - before);
        else
            MachineStatistics.Instance.OnAddCarrotsGift(WonAmount - before);
        line.Reward.SetAmount(WonAmount);
    }

    protected override void OnDisable()
    {
        // When the game quits, the pending reward stays in the save, and the next start gives it.
        if (!App.Current.HasQuit)
            Finish();
    }

    protected internal override void Layout()
    {
        // The cover is transparent, so that the background of the slot machine and the counters above it stay fully visible.
        var curtain = Add(new ScreenOverlay { Colour = SKColors.Transparent });
        ribbon = new(TitleKey) { Y = RibbonY };
        var table = Add(new SceneObject("Table") { Anchor = Anchor.Fill, Children = [new Image("machine/stall") { Y = StallY }, ribbon] });
        // No opening sound, because the sound of the line that won the mini-game is still playing.
        WindowAnimation = new UITweenWindowAnimation(table, curtain) { OpenClipType = AudioClipType.None };
        FillStall(table);
        tapToContinue = table.Add(
            new Button
            {
                Name = "Continue",
                Anchor = Anchor.Fill,
                WhenClicked = CloseWindow,
                Children = [new Caption("Button.Continue", Styles.Gold) { Y = ContinueY, Components = [new Pulsing()] }],
            }
        );
        table.Add(Hand);
    }

    /// <summary>Puts the figures and everything else that the game needs on the stall.</summary>
    protected abstract void FillStall(SceneObject table);

    /// <summary>Adds the plate of the next figure, which shows "?" until the amount is revealed.</summary>
    /// <param name="icon">Icon of what the figure hides.</param>
    protected void AddPlate(SceneObject figure, string icon)
    {
        var plate = figure.Parent!.Add(
            new Image("kit/pill-counter")
            {
                X = figure.X,
                Y = figure.Y - PlateDrop,
                Width = PlateWidth,
                Height = PlateHeight,
            }
        );
        plate.Add(new KitIcon(icon, 62) { Anchor = Anchor.Left, X = 50 });
        plates.Add(
            plate.Add(
                new Label("?", Styles.Gold)
                {
                    Anchor = Anchor.Fill,
                    X = 28,
                    Width = -104,
                    Height = -20,
                }
            )
        );
    }

    /// <summary>Adds an invisible button that covers a figure and its plate.</summary>
    protected Button AddFigureButton(SceneObject target, string name, Action pick)
    {
        const float below = PlateDrop + PlateHeight / 2;
        var button = target.Add(
            new Button
            {
                Name = name,
                Anchor = Anchor.Fill,
                Height = below,
                Y = -below / 2,
                Silent = true,
                WhenClicked = pick,
            }
        );
        figureButtons.Add(button);
        return button;
    }

    /// <summary>Plays an effect above a figure's foot. The effect removes itself.</summary>
    protected static void PlayEffect(SceneObject at, string effect, float height)
    {
        if (!App.Templates.Has(effect) || App.Templates.Build(effect) is not { } burst)
            return;
        at.Add(burst).LocalPosition = new(0, height);
        burst.DestroyAfter(.96f);
    }

    /// <summary>Shows on a figure's plate the amount that the figure hides.</summary>
    /// <param name="missed">Whether the player has missed this amount. The plate is then faint.</param>
    protected void Reveal(int figure, bool missed)
    {
        var plate = plates[figure];
        plate.Text = HiddenAmounts[figure] > 0 ? Language.FormatNumber(HiddenAmounts[figure]) : "X";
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
        if (line is not { Reward: var reward })
            return;
        line = null;
        IsShowingPick = true;
        StopRoutines();
        reward.GiveAll();
        GameController.Instance.InvokeSlotMachineBodyChanged(true);
        Events.RaiseOnce(ref whenOver);
    }

    // Before each pick, waits for the player. If they hesitate, points at the figures one after another.
    IEnumerator<Wait> ShowHints()
    {
        var machine = MachineStatistics.Instance.slotMachine;
        float pause = machine.raidx3 + machine.attackx3 > GamesToLearn ? HintDelay : NewPlayerHintDelay;
        for (int picked = -1, at = -1; PicksLeft > 0; )
        {
            bool hesitates = picks.Count == picked;
            picked = picks.Count;
            if (hesitates)
            {
                do at = (at + 1) % figureButtons.Count;
                while (!figureButtons[at].Interactable);
                PointAt(figureButtons[at].Parent!);
            }
            yield return Wait.Seconds(hesitates ? HintInterval : pause);
        }
    }
}
