namespace Hopreel.Common.Core.State;

/// <summary>Leaving the game for a while, coming back, and quitting.</summary>
public sealed partial class GameController
{
    /// <summary>
    /// The player minimises the game or ends it. Raised before that is saved, in the order of subscription: managers first,
    /// then what is on screen. Nobody needs to give anything here: what is owed stands in the save.
    /// </summary>
    public event Action? Leaving;

    /// <summary>The player had all data removed: whoever keeps some outside the save forgets it now.</summary>
    public event Action? DataRemoved;

    /// <summary>
    /// The player had all data removed: what is stored here goes at once, and nothing is saved or uploaded any more. The game must end.
    /// </summary>
    public void RemoveData()
    {
        StorageController.Instance!.DataRemove = true;
        LocalStorage.Instance.DeleteSave();
        DataRemoved.Raise();
    }

    void FollowLeaving()
    {
        App.FocusChanged += hasFocus =>
        {
            if (hasFocus) ComeBack();
            else Leave();
        };
        App.Idling += () => StorageController.Progress.FollowClock();
        App.Quitting += () =>
        {
            StorageController.Progress.SavePauseUITime();
            Leave();
        };
    }

    void Leave()
    {
        var storage = StorageController.Instance!;
        // All that happens now is saved together, also when a soft reset still waits for its scene.
        storage.WaitForReapply = true;
        Leaving.Raise();
        LandWhatIsOnItsWay();
        StorageController.User.lastLoginTime = DateTimeUtils.GetCurrentTime();
        storage.WaitForReapply = false;
        Save(evenInPuzzle: true);
    }

    void ComeBack()
    {
        var (progress, user) = (StorageController.Progress, StorageController.User);
        user.wakeupCount++;
        user.loginTimeDelta = DateTimeUtils.GetCurrentTime() - user.lastLoginTime;
        progress.CountAbsence(user.loginTimeDelta);
        if (user.loginTimeDelta >= VisitsApart) MeetNext();
    }
}
