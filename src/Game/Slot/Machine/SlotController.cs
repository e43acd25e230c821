using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine.States;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

// The machine is always in one of these states, which are classes in the folder States:
//
//     State               What happens                                     Press of the spin button   Next state
//     iddleState          nothing                                          starts a spin              preSpinState
//     preSpinState        checks whether the player can pay for a spin                                spinState, or iddleState if they cannot
//     spinState           takes the payment and runs the spin              speeds up the reels        winState or looseState
//     winState            gives the player the wins, also by mini-games    ends the display           freeInputWinState, or preSpinState after a press
//     freeInputWinState   shows the win until the next spin                starts a spin              preSpinState
//     looseState          shows the loss until the next spin               starts a spin              preSpinState
//
// Automatic and free spins go on from the last two states by themselves. A press during automatic spins ends these and starts no spin.
// While a great win is shown, a press starts none either, so that the player can read the amount.
// When the player leaves the machine, it goes to iddleState from any state.
// Each of the four kinds of spins has a class, such as FreeSpinState, with which spinState pays for the spin and starts it.
//
//     SlotController.Spin.cs      the course of a spin
//     SlotControls.cs             the bet, its payment, and automatic and free spins
//     SlotEvents.cs               the rewards of lines
//     ../MiniGames                the mini-games, which SlotEvents opens
//     ../Rules/DdaController.cs   what decides the symbols
//     ../Rules/WinController.cs   what they win

/// <summary>
/// The slot machine: runs the spins and gives the player what they win. The machine's window shows what the events of
/// this class report. The window adds this component to an object that stays active while a mini-game hides the reels.
/// When that object is disabled, the running spin ends at once and the player receives everything that the spin has won.
/// </summary>
public sealed partial class SlotController : SceneSingleton<SlotController>
{
    readonly StateMachine stateMachine = new();
    readonly SlotStatistic statistic = new();

    public SlotController()
    {
        settings = SlotMachines.ChosenSettings;
        var strips = settings.CreateReels();
        DdaController = new(strips, settings.plansSpins, settings.wildShare);
        winController = new(settings, strips);
        slotGroupsBeh = [.. strips.Select(strip => new SlotGroupBehavior(settings, strip, this))];
        for (int i = 0; i < strips.Length; i++)
        {
            int reel = i;
            slotGroupsBeh[i].Landed += () => OnReelLanded(reel);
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

    /// <summary>Raised when the reels begin to turn.</summary>
    public event Action? StartSpinEvent;

    /// <summary>Raised when a reel has reached its stop. The argument is the number of the reel, from 0.</summary>
    public event Action<int>? ReelStopEvent;

    /// <summary>
    /// Raised when only the last reel still turns and may complete a line with a reward
    /// (<see cref="LinePrize"/>). This reel then approaches its stop slowly. The argument is its number, from 0.
    /// </summary>
    public event Action<int>? SuspenseEvent;

    /// <summary>Raised when all reels stand still and the wins are known.</summary>
    public event Action? EndSpinEvent;

    /// <summary>Raised when the winning lines and symbols must be shown. The wins are in <see cref="WinController.Wins"/>.</summary>
    public event Action? AnyWinShowEvent;

    /// <summary>
    /// Raised when the player has ended the display of a win early. The celebration must then end, and the total amount must be shown at once.
    /// </summary>
    public event Action? WinShowHurryEvent;

    /// <summary>Raised when the display of a win must be removed.</summary>
    public event Action? WinShowCancelEvent;

    /// <summary>Raised when the player has received coins that they have won. The argument is the number of coins.</summary>
    public event Action<int>? GoldWinShowEvent;

    /// <summary>Raised when the player has received carrots that they have won. The argument is the number of carrots.</summary>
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

    /// <summary>True from the start of a spin until the reels stand still and everything that the spin has won has been shown.</summary>
    public bool ReelsSpin { get; private set; }

    /// <summary>Whether a press of the spin button stops automatic spins, or reels that turn until the player stops them.</summary>
    public bool CanStop => controls.Auto || WaitsForStop;

    public bool CanChangeBet => !ReelsSpin && !controls.Auto && controls.CanChangeBet;

    /// <summary>
    /// Whether a new level is being celebrated. Automatic and free spins wait for the end of the celebration. Spins that the player starts do not wait.
    /// </summary>
    public bool IsCelebratingLevel { get; set; }

    /// <summary>Whether the machine's window is open, with no other window and no act (a short show in place of an ad) in front of it.</summary>
    public bool IsVisible =>
        AdvertisementManager.Instance is not { IsShowing: true }
        && !(Object is UIBaseWindow window && (!window.IsWindowVisible() || UIMainController.Instance.IsBehind(window)));

    public void ChangeState(State newState) => stateMachine.ChangeState(newState);

    public void Spin_Click()
    {
        if (IsRunning)
            CurrentState?.Spin_Click();
    }

    public void Spin_LongPointerDown()
    {
        if (IsRunning)
            CurrentState?.Spin_LongPointerDown();
    }

    protected override void OnEnable()
    {
        GameController.Instance.Leaving += controls.ResetAutoSpinsMode;
        ChangeState(iddleState);
    }

    protected override void OnDisable()
    {
        // When the game quits, pending rewards stay in the save, and the next start gives them.
        if (App.Current.HasQuit)
            return;
        GameController.Instance.Leaving -= controls.ResetAutoSpinsMode;
        controls.ResetAutoSpinsMode();
        FinishAtOnce();
        ResetWin();
        ChangeState(iddleState);
    }
}
