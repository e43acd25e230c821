namespace Hopreel.Common.Core.State;

/// <summary>
/// The state of the running game. All changes of currencies, lives, boosters and timed effects go through this class. It changes the values in the save's
/// <see cref="ProgressData"/>, saves the game and raises events.
/// </summary>
public sealed partial class GameController : SceneSingleton<GameController>
{
    /// <summary>Raised when the save has been read. Managers and objects on the screen may not exist yet.</summary>
    public event Action? ProgressLoaded;

    public event Action<ValueChangedArgs<int>>? HeartsChanged;

    /// <summary>Raised when a balance has changed, with the values before and after.</summary>
    public event Action<SoftCurrencyType, ValueChangedArgs<int>>? OnCurrencyChanged;

    /// <summary>Raised when a save has been loaded. All balances may have changed, so every counter must be updated.</summary>
    public event Action? OnUpdateCurrencyChanged;

    /// <summary>Raised when the player has reached a new level. They may be at the slot machine, in the middle of a spin.</summary>
    public event Action<int>? LevelReached;

    /// <summary>Raised before the game restarts from another save, which <see cref="StorageController"/> already contains.</summary>
    public event Action? SoftResetBegins;

    public event Action? OnSoftReset;

    /// <summary>Raised when the slot machine's body is shown (true) or hidden by a mini-game (false).</summary>
    public event Action<bool>? OnSlotMachineBodyShowChanged;

    public event Action? OnLoseLife;

    /// <summary>Called once, when the map is loaded the next time.</summary>
    public Action? OnMapLoaded;

    /// <summary>Null until the save has been read.</summary>
    internal static ProgressData? Progress => StorageController.HasSave ? StorageController.Progress : null;

    public void InvokeCurrencyChanged(SoftCurrencyType type, ValueChangedArgs<int> change) => OnCurrencyChanged.Raise(type, change);

    public void InvokeLevelReached(int level) => LevelReached.Raise(level);

    public void InvokeSlotMachineBodyChanged(bool shown) => OnSlotMachineBodyShowChanged.Raise(shown);

    protected override void OnUpdate()
    {
        if (Progress is not { } progress)
            return;
        progress.CorrectForClockChange();
        foreach (var effect in timedEffects)
            effect.Update(progress);
        UpdateHearts(progress);
    }

    static void Save() => StorageController.Instance.SaveAll();
}
