/*
 * Wraps the clan form in a popup that closes once the form reports that the clan was changed on
 * the server.
 */
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Lets a founder change their clan.</summary>
public sealed class UIClanEditPopup : UIPopupWindow
{
    readonly UIClanCreateModifyTab form = new();

    public override void OpenWindow()
    {
        // Refills the form at each opening, which drops unsaved edits.
        form.Show(OwnProfile.Instance.Clan);
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        Show(new PopupPanel("clan.edit") { Children = [form] });
        form.Changed += CloseWindow;
    }
}
