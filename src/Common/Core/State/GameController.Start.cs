namespace Hopreel.Common.Core.State;

/// <summary>Starts the game: reads the save and creates the features' managers. Reads the save again when the player switches to another.</summary>
public sealed partial class GameController
{
    /// <summary>In whole minutes. If the player was in a level and starts the game again this soon after the last save, the level counts as lost.</summary>
    const int QuickReturnMinutes = 2;

    /// <summary>Raised once, when the save has been applied and all managers exist.</summary>
    public event Action? OnGameReady;

    /// <summary>Actions that create the features' managers. Called once.</summary>
    public static Action[] Managers { get; internal set; } = [];

    public GameSettings GameSettings { get; private set; } = null!;

    public bool GameStarted { get; private set; }

    /// <summary>Whether the game restarts from another save at the next change of scene.</summary>
    public bool IsSoftResetPending { get; private set; }

    protected override void Init()
    {
        base.Init();
        Object.KeepAcrossScenes = true;
        StorageController.EnsureCreated();
        GameSettings = ResourceManager.GetGameSettings();
        App.Screen.StaysOn = GameSettings.ScreenNeverSleep;
    }

    protected override void OnStart()
    {
        AppUtils.RestoreTimeScale();
        ReadSave();
        foreach (var createManager in Managers)
            createManager.Raise();
        ApplySave();
        StorageController.User.loginCount++;
        App.Scenes.Changed += ActiveSceneChanged;
        SubscribeToLeaving();
        OnGameReady.Raise();
    }

    protected override void OnDestroy()
    {
        App.Scenes.Changed -= ActiveSceneChanged;
        base.OnDestroy();
    }

    /// <summary>Restarts the game from the save that <see cref="StorageController"/> now contains, at the next change of scene.</summary>
    public void SoftReset()
    {
        SoftResetBegins.Raise();
        // Forgets these rewards, because they belong to the save that is discarded.
        LateRewards.Clear();
        StorageController.Instance.WaitForReapply = true;
        IsSoftResetPending = true;
    }

    void ReadSave()
    {
        var storage = StorageController.Instance;
        storage.WaitForReapply = true;
        GameStarted = false;
        storage.ReadAll();
        ProgressLoaded.Raise();
    }

    void ApplySave()
    {
        var storage = StorageController.Instance;
        var save = storage.data;
        // Seconds since the last run, to find out whether the player gave up a level. Negative if the clock was set back, which does not count as a quick
        // return.
        int away = DateTimeUtils.GetCurrentTime() - save.progressData.SaveTime;
        save.Apply();
        save.Update();
        GameStarted = true;
        if (save.progressData.Match3LevelStarted && away >= 0 && away / 60 <= QuickReturnMinutes)
            TrySubstractHeart();

        OnUpdateCurrencyChanged.Raise();
        storage.WaitForReapply = false;
        var progress = save.progressData;
        progress.HighestLevel = Math.Max(progress.HighestLevel, Math.Min(GameSettings.LevelCount, progress.Level));
        OpenNextHeldBackFeature();
        GivePendingRewards();
    }

    void ActiveSceneChanged(string previous, string current)
    {
        if (IsSoftResetPending)
        {
            IsSoftResetPending = false;
            ReadSave();
            ApplySave();
            OnSoftReset.Raise();
            Save();
        }
        if (current != SceneNames.Map)
            return;

        StorageController.Instance.WaitForReapply = false;
        Events.RaiseOnce(ref OnMapLoaded);
    }
}
