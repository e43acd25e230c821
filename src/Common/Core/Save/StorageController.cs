namespace Hopreel.Common.Core.Save;

/// <summary>Holds the running save: every area reads and writes its part here.</summary>
public sealed partial class StorageController : SceneSingleton<StorageController>
{
    SaveUserData? save;

    /// <summary>There is something new in the save.</summary>
    public event Action? Saved;

    /// <summary>Whether there is a save to play with.</summary>
    public static bool HasSave => HasInstance && Instance!.save != null;

    /// <summary>The player's progress, once there is a save.</summary>
    public static ProgressData Progress => Instance!.data.progressData;

    public static UserData User => Instance!.data.userData;

    /// <summary>A feature's part of the save.</summary>
    public static T Part<T>() where T : BaseData => Instance!.data.Part<T>();

    public SaveUserData data
    {
        get => save ?? throw new InvalidOperationException("no save has been read yet");
        set => save = value;
    }

    /// <summary>The first read is done.</summary>
    public bool isReady { get; private set; }

    /// <summary>Nothing is saved while the live state is not yet that of the save.</summary>
    public bool WaitForReapply { get; set; }

    /// <summary>The player had all data removed: nothing is saved in this run any more.</summary>
    public bool DataRemove { get; set; }

    protected override void Init() => Object.KeepAcrossScenes = true;

    /// <summary>Reads the save, but does not apply it.</summary>
    public void ReadAll()
    {
        var storage = LocalStorage.Instance;
        data = storage.GetLocalSaves() ?? storage.GetNewLocalSaves();
        if (ResourceManager.GetGeneralSettings().DebugMode) App.Log.Info($"DEVICE ID: {AppUtils.GetDeviceId()}");
        isReady = true;
    }

    /// <summary>Saves, unless the live state does not count: while it is being applied, or in the middle of a puzzle.</summary>
    public void SaveAll(bool evenInPuzzle = false)
    {
        if (WaitForReapply || DataRemove || (!evenInPuzzle && App.Scenes.Active == SceneNames.Puzzle)) return;
        data.Update();
        LocalStorage.Instance.SaveUserProgress(data);
        Saved.Raise();
    }

    /// <summary>
    /// Makes a change that is saved whole or not at all, at once and down to the disk itself: for what was paid for. False when it
    /// cannot be saved now.
    /// </summary>
    public bool SaveForGood(Action change)
    {
        MakeWhole(change);
        SaveAll(evenInPuzzle: true);
        return !WaitForReapply && !DataRemove && LocalStorage.Instance.Finish();
    }

    /// <summary>
    /// Makes a change that is nothing the player has played: only for what comes by itself to each game of his, such as a season's end. He is not asked for it,
    /// and goes on without it if he has played elsewhere.
    /// </summary>
    public void SaveUnplayed(Action change)
    {
        data.CountMoments();
        MakeWhole(change);
        data.SkipMoment();
        SaveAll();
    }

    /// <inheritdoc cref="SaveUnplayed(Action)"/>
    public T SaveUnplayed<T>(Func<T> change)
    {
        T? result = default;
        SaveUnplayed(() => { result = change(); });
        return result!;
    }

    void MakeWhole(Action change)
    {
        bool waited = WaitForReapply;
        WaitForReapply = true;
        try { change(); }
        finally { WaitForReapply = waited; }
    }
}
