using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Social.Network;

namespace Hopreel.Game.Startup;

/// <summary>
/// The guest book (the game's own accounts), opened from the loading window. The present for signing it arrives later, when the player can see it on the
/// map.
/// </summary>
public sealed class UITitleGuestBook : UIGuestBookPopup
{
    protected internal override bool IsCover => true;

    protected override void FlyPresent(PendingReward reward) =>
        InvokeHelper.Invoke(
            () =>
            {
                // Does nothing if the player has switched to another save in the meantime, because the present belongs to the old one.
                if (StorageController.Progress.PendingRewards.Contains(reward))
                    base.FlyPresent(reward);
            },
            UIGameWindow.WaitUntilMayShowReward(QuietSeconds)
        );
}
