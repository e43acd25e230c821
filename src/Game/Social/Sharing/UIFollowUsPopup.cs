/*
 * Builds a popup with a waving bear, a text and one button, whose click runs Follow. That records
 * the click in the player's progress, opens the page and closes the window as accepted.
 */
using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Game.Social.Sharing;

/// <summary>Invites the player to the game's page in the social network.</summary>
public sealed class UIFollowUsPopup : UIPopupWindow
{
    protected internal override void Layout()
    {
        var bear = new Skeleton("bear") { Anchor = Anchor.Bottom, Components = [new FairCharacter("bear", "idle", "wave")] };
        Show(
            new PopupPanel("FollowUsPopup.Title")
            {
                Children =
                [
                    new SceneObject("Bear")
                    {
                        Width = 300,
                        Height = 400,
                        Children = [bear],
                    },
                    PopupPanel.Paragraph("FollowUsPopup.Text"),
                    new KitButton(ButtonColour.Green, "FollowUsPopup.Follow", 420) { WhenClicked = Follow },
                ],
            }
        );
    }

    void Follow()
    {
        // The tooltips that offer this popup test this flag. Closing the window without following
        // leaves it unset, so the invitation can come again.
        StorageController.Progress.EverFollowUs = true;
        Links.OpenOurPage("facebook");
        CloseWindow(PopupCallbackType.Accepted);
    }
}
