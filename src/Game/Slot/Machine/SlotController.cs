using Hopreel.Game.Slot.Machine.States;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// The slot machine. Its screen puts it on an object that stays active while a mini-game hides the reels, and shows what
/// it tells. When that object goes away, the running spin ends at once and the player gets all that it has won.
/// </summary>
public sealed partial class SlotController : SceneSingleton<SlotController>
{
    readonly StateMachine stateMachine = new();
    readonly SlotStatistic statistic = new();

    public SlotController()
    {
        settings = SlotMachines.PlayedSettings;
        var strips = settings.CreateReels();
        DdaController = new(strips, settings.plansSpins, settings.wildShare);
        winController = new(settings, strips);
        slotGroupsBeh = [.. strips.Select(strip => new SlotGroupBehavior(settings, strip, this))];
        for (int i = 0; i < strips.Length; i++)
        {
            int reel = i;
            slotGroupsBeh[i].Landed += () => Land(reel);
        }
        MPlayer = new();
        controls = new(settings, MPlayer);
        SlotEvents = new(this);

        iddleState = new(this);
        preSpinState = new(this);
        spinState = new(this);
        winState = new(this);
        freeInputWinState = new(this);
        looseState = new(this);
    }

    /// <summary>The reels begin to turn.</summary>
    public event Action? StartSpinEvent;

    /// <summary>A reel has met its stop; the first is 0.</summary>
    public event Action<int>? ReelStopEvent;

    /// <summary>Only this reel still turns, and creeps up to its stop: it may bring three alike.</summary>
    public event Action<int>? HoldBreathEvent;

    /// <summary>The reels stand, and the wins are known.</summary>
    public event Action? EndSpinEvent;

    /// <summary>Show the winning lines and symbols: <see cref="WinController.Wins"/>.</summary>
    public event Action? AnyWinShowEvent;

    /// <summary>The player has seen enough of them: show how it ends.</summary>
    public event Action? WinShowHurryEvent;

    /// <summary>Show them no longer.</summary>
    public event Action? WinShowCancelEvent;

    /// <summary>So many coins have been won: let them rain.</summary>
    public event Action<int>? GoldWinShowEvent;

    /// <summary>So many carrots have been won.</summary>
    public event Action<int>? CarrotWinShowEvent;

    public SlotMachineSettings settings { get; }
    public DdaController DdaController { get; }
    public WinController winController { get; }
    public SlotGroupBehavior[] slotGroupsBeh { get; }
    public SlotPlayer MPlayer { get; }
    public SlotControls controls { get; }
    public SlotEvents SlotEvents { get; }

    public IddleState iddleState { get; }
    public PreSpinState preSpinState { get; }
    public SpinState spinState { get; }
    public WinState winState { get; }
    public FreeInputWinState freeInputWinState { get; }
    public LooseState looseState { get; }

    public State? CurrentState => stateMachine.CurrentState;

    /// <summary>From the start of a spin until its result has been shown.</summary>
    public bool ReelsSpin { get; private set; }

    /// <summary>Whether the player may stake otherwise now.</summary>
    public bool CanChangeBet => !ReelsSpin && controls.CanChangeBet;

    /// <summary>Spins that come by themselves wait until the player has seen it. His own need not.</summary>
    public bool IsCelebrated { get; set; }

    public void ChangeState(State newState) => stateMachine.ChangeState(newState);

    public void Spin_Click()
    {
        if (IsRunning) CurrentState?.Spin_Click();
    }

    public void Spin_LongPointerDown()
    {
        if (IsRunning) CurrentState?.Spin_LongPointerDown();
    }

    protected override void OnEnable()
    {
        GameController.Instance!.Leaving += controls.ResetAutoSpinsMode;
        ChangeState(iddleState);
    }

    protected override void OnDisable()
    {
        // At the end of the game the save says what is owed.
        if (App.Current.HasQuit) return;
        GameController.Instance!.Leaving -= controls.ResetAutoSpinsMode;
        controls.ResetAutoSpinsMode();
        Abandon();
        ResetWin();
        ChangeState(iddleState);
    }
}
