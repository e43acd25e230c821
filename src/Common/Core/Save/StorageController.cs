namespace Hopreel.Common.Core.Save;

/// <summary>Holds the save of the running game. All features read and change their part of the save here.</summary>
public sealed partial class StorageController : SceneSingleton<StorageController>
{
    SaveUserData? save;

    /// <summary>Raised each time the game is saved. The file itself may be written later, at the start of the next frame.</summary>
    public event Action? Saved;

    /// <summary>Like <see cref="isReady"/>, but can be asked before there is a storage controller.</summary>
    public static bool HasSave => HasInstance && Instance.isReady;

    /// <summary>The player's progress. Only available when a save has been loaded.</summary>
    public static ProgressData Progress => Instance.data.progressData;

    public static UserData User => Instance.data.userData;

    /// <summary>Returns a feature's part of the save.</summary>
    public static T Part<T>()
        where T : BaseData => Instance.data.Part<T>();

    public SaveUserData data => save ?? throw new InvalidOperationException("no save has been read yet");

    /// <summary>Whether a save has been read in this run.</summary>
    public bool isReady => save != null;

    /// <summary>Whether saving is suspended, because a save must still be applied or a change is incomplete.</summary>
    public bool WaitForReapply { get; set; }

    /// <summary>Whether the game has deleted the player's data, at their request. Nothing is saved after that in this run.</summary>
    public bool DataRemove { get; set; }

    protected override void Init() => Object.KeepAcrossScenes = true;

    /// <summary>Reads the save, but does not apply it.</summary>
    public void ReadAll()
    {
        var storage = LocalStorage.Instance;
        save = storage.GetLocalSaves() ?? storage.GetNewLocalSaves();
        if (ResourceManager.GetGeneralSettings().DebugMode)
            App.Log.Info($"DEVICE ID: {AppUtils.GetDeviceId()}");
    }

    /// <summary>Saves the game. Does nothing while saving is suspended, or after the player's data was removed.</summary>
    public void SaveAll()
    {
        if (WaitForReapply || DataRemove)
            return;
        data.Update();
        LocalStorage.Instance.SaveUserProgress(data);
        Saved.Raise();
    }

    /// <summary>
    /// Makes a change and saves it at once, completely or not at all, so that it survives a power loss. Use it for what the player has paid for. Returns
    /// false if the change could not be saved.
    /// </summary>
    public bool SaveDurably(Action change)
    {
        ChangeWithoutSaving(change);
        SaveAll();
        return !WaitForReapply && !DataRemove && LocalStorage.Instance.Flush();
    }

    /// <summary>
    /// Makes a change that does not count as progress when two saves are compared. If the player has played on another computer, the save from there then
    /// replaces this one without a question, and the change is lost. So use this only for changes that happen automatically in each of the player's saves,
    /// such as the end of a season.
    /// </summary>
    public void SaveAutomaticChange(Action change)
    {
        data.UpdateMoments();
        ChangeWithoutSaving(change);
        data.MarkAsCounted();
        SaveAll();
    }

    /// <inheritdoc cref="SaveAutomaticChange(Action)"/>
    public T SaveAutomaticChange<T>(Func<T> change)
    {
        T? result = default;
        SaveAutomaticChange(() =>
        {
            result = change();
        });
        return result!;
    }

    // Saving is suspended during the change, so that no save contains only a part of it.
    void ChangeWithoutSaving(Action change)
    {
        bool waited = WaitForReapply;
        WaitForReapply = true;
        try
        {
            change();
        }
        finally
        {
            WaitForReapply = waited;
        }
    }
}
