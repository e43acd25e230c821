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
        onlineTimeBefore = StorageController.Instance!.data.userData.onlineTime;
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
        var storage = StorageController.Instance!;
        storage.data.userData.onlineTime = onlineTimeBefore + (long)App.Clock.Now;
        storage.data.userData.lastLoginTime = DateTimeUtils.GetCurrentTime();
        storage.SaveAll(fromMatch3: true);
    }

    void ComeBack()
    {
        Progress!.EndEffectsOfAnotherClock();
        var user = StorageController.Instance!.data.userData;
        user.wakeupCount++;
        user.loginTimeDelta = DateTimeUtils.GetCurrentTime() - user.lastLoginTime;
        Progress!.CountAbsence(user.loginTimeDelta);
    }
}
