namespace Hopreel.Game.Net;

/// <summary>Tells the player that there is a newer build. A player whose build is too old can only update, ask for help or quit.</summary>
public sealed class UIUpdatePopup : UIPopupWindow
{
    public enum UpdateType
    {
        SoftUpdate,
        HardUpdate,
    }

    readonly Caption updateText = PopupPanel.Paragraph("ForcedUpdatePopup.Text");
    readonly KitButton skipButton,
        exitButton;
    readonly KitSmallButton helpButton = new(ButtonColour.Blue, "SettingsWindow.Help", 236)
    {
        WhenClicked = () => Links.ReportIssue("ForcedUpdatePopup.ReportIssueMail.Subject"),
    };
    PopupPanel panel = null!;

    public UIUpdatePopup()
    {
        skipButton = new(ButtonColour.Blue, "ForcedUpdatePopup.Skip") { WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) };
        exitButton = new(ButtonColour.Red, "ForcedUpdatePopup.Exit") { WhenClicked = App.Quit };
    }

    protected internal override bool IsCover => true;

    /// <summary>Does nothing if the settings name no web page with the newest build.</summary>
    public static void Tell(UpdateType type)
    {
        if (!Links.HasUpdate)
            return;
        bool must = type == UpdateType.HardUpdate;
        var popup = UIMainController.Window<UIUpdatePopup>();
        popup.exitButton.Active = must;
        popup.skipButton.Active = popup.panel.CloseButton.Active = !must;
        popup.helpButton.Active = Links.HasSupport;
        popup.updateText.Key = must ? "ForcedUpdatePopup.CriticalText" : "ForcedUpdatePopup.Text";
        popup.PreventWindowEscape(must);
        if (must)
            popup.OpenWindow();
        else
            popup.OpenWindowInQueue();
    }

    // Keeps the window open if the update is required, even when a save from another computer closes all windows.
    public override void CloseWindow()
    {
        if (!IsEscapePrevented)
            base.CloseWindow();
    }

    protected internal override void Layout()
    {
        panel = new PopupPanel("ForcedUpdatePopup.Title")
        {
            Children =
            [
                new GreetingRabbit(),
                updateText,
                new Row(36)
                {
                    Children = [skipButton, exitButton, new KitButton(ButtonColour.Green, "ForcedUpdatePopup.Update") { WhenClicked = Links.OpenUpdate }],
                },
                helpButton,
            ],
        };
        Show(panel);
    }
}
