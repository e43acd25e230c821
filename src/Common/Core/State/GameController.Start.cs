namespace Hopreel.Common.Core.State;

/// <summary>
/// Coming to life with the map: the settings, the save, the managers that the rest expects, and every later arrival there.
/// </summary>
public sealed partial class GameController
{
    /// <summary>A game started again this soon after its last save counts as a level given up.</summary>
    const int QuickReturnMinutes = 2;

    bool softReset;

    /// <summary>Raised once, when everything stands.</summary>
    public event Action? OnGameReady;

    /// <summary>What wakes the features' managers.</summary>
    public static Action[] Managers { get; internal set; } = [];

    public GameSettings GameSettings { get; private set; } = null!;

    public bool GameStarted { get; private set; }

    protected override void Init()
    {
        base.Init();
        Object.KeepAcrossScenes = true;
        StorageController.Wake();
        GameSettings = ResourceManager.GetGameSettings();
        App.Screen.StaysOn = GameSettings.ScreenNeverSleep;
    }

    protected override void OnStart()
    {
        AppUtils.RestoreTimeScale();
        Reset();
        StorageController.User.loginCount++;
        App.Scenes.Changed += ActiveSceneChanged;
        FollowLeaving();
        OnGameReady.Raise();
    }

    protected override void OnDestroy()
    {
        App.Scenes.Changed -= ActiveSceneChanged;
        base.OnDestroy();
    }

    /// <summary>Throws away what is in memory and starts from the stored save at the next change of scene.</summary>
    public void SoftReset()
    {
        SoftResetBegins.Raise();
        // That was given to the other save.
        Arrived.Clear();
        StorageController.Instance!.WaitForReapply = true;
        softReset = true;
    }

    void Reset()
    {
        var storage = StorageController.Instance!;
        storage.WaitForReapply = true;
        GameStarted = false;
        storage.ReadAll();
        ProgressLoaded.Raise();

        foreach (var wake in Managers) wake.Raise();
        var save = storage.data;
        // Whoever was in no level has given none up, and a clock set back only looks like a quick return.
        int away = DateTimeUtils.GetCurrentTime() - save.progressData.SaveTime;
        save.Apply();
        save.Update();
        GameStarted = true;
        if (save.progressData.Match3LevelStarted && away >= 0 && away / 60 <= QuickReturnMinutes) TrySubstractHeart();

        OnUpdateCurrencyChanged.Raise();
        storage.WaitForReapply = false;
        var progress = save.progressData;
        progress.HighestLevel = Math.Max(progress.HighestLevel, Math.Min(GameSettings.LevelCount, progress.Level));
        MeetNext();
        GiveWhatIsOwed();
    }

    void ActiveSceneChanged(string previous, string current)
    {
        if (softReset)
        {
            softReset = false;
            Reset();
            OnSoftReset.Raise();
            Save();
        }
        if (current != SceneNames.Map) return;

        StorageController.Instance!.WaitForReapply = false;
        Events.RaiseOnce(ref OnMapLoaded);
    }
}
