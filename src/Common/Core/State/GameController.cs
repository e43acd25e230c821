namespace Hopreel.Common.Core.State;

/// <summary>
/// The running state of the game: the one door through which currencies, lives, boosters and timed effects change.
/// The values themselves live in the save's progress record; this applies a change, saves, and tells whoever listens.
/// </summary>
public sealed partial class GameController : SceneSingleton<GameController>
{
    /// <summary>The save has been read; managers and views may not be there yet.</summary>
    public event Action? ProgressLoaded;

    public event Action<ValueChangedArgs<int>>? HeartsChanged;

    /// <summary>Every balance, before and after.</summary>
    public event Action<SoftCurrencyType, ValueChangedArgs<int>>? OnCurrencyChanged;

    /// <summary>A currency came or all may have changed: show every count anew.</summary>
    public event Action? OnUpdateCurrencyChanged;

    /// <summary>The player has come to a new level. He may be at the machine, in the middle of a spin.</summary>
    public event Action<int>? LevelReached;

    /// <summary>The state in memory will be thrown away: leave it alone.</summary>
    public event Action? SoftResetBegins;

    public event Action? OnSoftReset;

    /// <summary>Whether the slot machine's body shows; a mini-game hides it.</summary>
    public event Action<bool>? OnSlotMachineBodyShowChanged;

    public event Action? OnLoseLife;

    /// <summary>Called once at the next arrival on the map.</summary>
    public Action? OnMapLoaded;

    /// <summary>Null until the save has been read.</summary>
    internal static ProgressData? Progress => StorageController.HasSave ? StorageController.Progress : null;

    public void InvokeCurrencyChanged(SoftCurrencyType type, ValueChangedArgs<int> change) => OnCurrencyChanged.Raise(type, change);

    public void InvokeLevelReached(int level) => LevelReached.Raise(level);

    public void InvokeSlotMachineBodyChanged(bool shown) => OnSlotMachineBodyShowChanged.Raise(shown);

    /// <summary>One frame of every timer.</summary>
    protected override void OnUpdate()
    {
        if (Progress is not { } progress) return;
        progress.FollowClock();
        foreach (var effect in timedEffects) effect.Follow(progress);
        UpdateHearts(progress);
    }

    static void Save(bool evenInPuzzle = false) => StorageController.Instance!.SaveAll(evenInPuzzle);
}
