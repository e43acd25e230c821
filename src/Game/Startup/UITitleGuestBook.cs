using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Social.Network;

namespace Hopreel.Game.Startup;

/// <summary>The guest book in front of the loading window. Its present comes when the player is at the fair and sees it.</summary>
public sealed class UITitleGuestBook : UIGuestBookPopup
{
    protected internal override bool IsCover => true;

    protected override void Bring(PendingReward reward) => InvokeHelper.Invoke(() =>
    {
        // Whoever goes on with another game of his leaves it in this one.
        if (StorageController.Progress.PendingRewards.Contains(reward)) base.Bring(reward);
    }, UIGameWindow.WaitForCalm(CalmBefore));
}
