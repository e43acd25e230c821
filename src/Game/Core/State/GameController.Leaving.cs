using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Core.State;

/// <summary>Leaving the game for a while, coming back, and quitting.</summary>
public sealed partial class GameController
{
    long onlineTimeBefore;

    /// <summary>
    /// The player had all data removed: what is stored here goes at once, and nothing is saved or uploaded any more. The game must end.
    /// </summary>
    public void RemoveData()
    {
        StorageController.Instance!.WaitForReapply = true;
        GlobalStorageController.Instance.LocalStorage.DeleteSave();
    }

    void FollowLeaving()
    {
        onlineTimeBefore = StorageController.User.onlineTime;
        App.FocusChanged += hasFocus =>
        {
            if (Progress == null) return;
            if (hasFocus) ComeBack();
            else Leave();
        };
        App.Quitting += () =>
        {
            Progress?.SavePauseUITime();
            Leave();
        };
    }

    void Leave()
    {
        if (!StorageController.HasSave) return;
        PendingReward.Settle();
        StorageController.User.onlineTime = onlineTimeBefore + (long)App.Clock.Now;
        StorageController.User.lastLoginTime = DateTimeUtils.GetCurrentTime();
        Save(fromMatch3: true);
    }

    void ComeBack()
    {
        var (progress, user) = (StorageController.Progress, StorageController.User);
        progress.EndEffectsOfAnotherClock();
        user.wakeupCount++;
        user.loginTimeDelta = DateTimeUtils.GetCurrentTime() - user.lastLoginTime;
        progress.CountAbsence(user.loginTimeDelta);
    }
}
