namespace Hopreel.Common.Core.State;

/// <summary>Handles minimising the game, coming back to it, and quitting.</summary>
public sealed partial class GameController
{
    /// <summary>
    /// Raised when the player minimises or quits the game, before the game is saved. Listeners are called in the order in which they subscribed: managers
    /// first, then objects on the screen. They need not give the player any rewards here, because the save records what the player is owed.
    /// </summary>
    public event Action? Leaving;

    /// <summary>Raised when the game has deleted the player's save at their request. Listeners must delete what they store outside the save.</summary>
    public event Action? DataRemoved;

    /// <summary>
    /// Deletes the player's data on this device, except the purse and the purchases that the built-in store keeps. Nothing is saved or uploaded after that,
    /// and the game must end.
    /// </summary>
    public void RemoveData()
    {
        StorageController.Instance.DataRemove = true;
        LocalStorage.Instance.DeleteSave();
        DataRemoved.Raise();
    }

    void SubscribeToLeaving()
    {
        App.VisibilityChanged += isVisible =>
        {
            if (isVisible)
                ComeBack();
            else
                Leave();
        };
        App.Idling += () => StorageController.Progress.CorrectForClockChange();
        App.Quitting += () =>
        {
            StorageController.Progress.SavePauseUITime();
            Leave();
        };
    }

    void Leave()
    {
        var storage = StorageController.Instance;
        // Suspends saving until all changes are made, so that one save has them all. Then resumes saving, even if a soft reset still waits for the next scene.
        storage.WaitForReapply = true;
        Leaving.Raise();
        GiveFlyingRewards();
        StorageController.User.lastLoginTime = DateTimeUtils.GetCurrentTime();
        storage.WaitForReapply = false;
        Save();
    }

    void ComeBack()
    {
        var (progress, user) = (StorageController.Progress, StorageController.User);
        user.wakeupCount++;
        user.loginTimeDelta = DateTimeUtils.GetCurrentTime() - user.lastLoginTime;
        progress.ApplyAbsence(user.loginTimeDelta);
        if (user.loginTimeDelta >= MinSecondsBetweenVisits)
            OpenNextHeldBackFeature();
    }
}
