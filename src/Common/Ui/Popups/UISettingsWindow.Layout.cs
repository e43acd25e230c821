namespace Hopreel.Common.Ui.Popups;

public sealed partial class UISettingsWindow
{
    /// <summary>
    /// Creates the button for the developers' tools, which players never see. The feature Developer provides this function. Without that feature, there is no
    /// button.
    /// </summary>
    public static readonly Supplied<Func<SceneObject>> CreateToolsButton = new(fallback: () => new());

    readonly KitSwitch musicToggle = new() { Name = "Music" },
        soundToggle = new() { Name = "Sound" };
    readonly KitSwitch vibrateToggle = new() { Name = "Vibration" },
        pushToggle = new() { Name = "Push" },
        reelsToggle = new() { Name = "StopsReels" };
    readonly KitDropDown languageMenu = new(300) { Name = "Language" };
    readonly Caption buildVersion = new("", Styles.Small);
    readonly Label deviceID = new("", Styles.Small with { Size = 24 });
    readonly KitSmallButton helpButton = Small(ButtonColour.Blue, "SettingsWindow.Help", () => Links.ReportIssue("SettingsWindow.ReportIssueMail.Subject"));
    readonly KitSmallButton rateButton = Small(ButtonColour.Orange, "SettingsWindow.Rate", Opens("RateUsPopup"));
    readonly SceneObject tools = CreateToolsButton.Value();

    protected internal override void Layout()
    {
        languageMenu.Changed += OnSwitchLanguage;
        musicToggle.Clicked += () => AudioManager.Instance.SwitchMusic(musicToggle.IsOn);
        soundToggle.Clicked += () => AudioManager.Instance.SwitchSound(soundToggle.IsOn);
        vibrateToggle.Clicked += () => AudioManager.Instance.SwitchVibrate(vibrateToggle.IsOn);
        pushToggle.Clicked += () => GameController.PushEnabled = pushToggle.IsOn;
        reelsToggle.Clicked += () => GameController.PlayerStopsReels = reelsToggle.IsOn;
        // The question about the game takes the place of the settings, so that the player is on the map afterwards.
        rateButton.Clicked += CloseWindow;

        Show(
            new PopupPanel("SettingsWindow.Title")
            {
                Gap = 14,
                Children =
                [
                    .. MapParts.All.SettingsObjects,
                    Line("icons/music", "SettingsWindow.Music", musicToggle),
                    Line("icons/sound", "SettingsWindow.Sound", soundToggle),
                    Line("icons/vibration", "SettingsWindow.Vibration", vibrateToggle),
                    Line("icons/push", "SettingsWindow.Push", pushToggle),
                    Line("icons/slot-machine", "SettingsWindow.StopsReels", reelsToggle),
                    Line("icons/language", "SettingsWindow.Language", languageMenu),
                    ButtonRow(
                        helpButton,
                        Small(ButtonColour.Blue, "SettingsWindow.About", OnAboutClick),
                        Small(ButtonColour.Blue, "SettingsWindow.FBLogIn", Opens("FacebookSignIn"))
                    ),
                    ButtonRow(
                        Small(ButtonColour.Orange, "SettingsWindow.Invite", Opens("InviteFriendsWithCodePopup")),
                        rateButton,
                        Small(ButtonColour.Orange, "SettingsWindow.Share", Opens("SysSharePopup"))
                    ),
                    tools,
                    CreateCopyLine(buildVersion, () => AppUtils.GetUserTag() is { Length: > 0 } tag ? tag : buildVersion.Text),
                    CreateCopyLine(deviceID, AppUtils.GetDeviceId),
                ],
            }
        );
    }

    static KitRow Line(string icon, string textKey, SceneObject control) =>
        new(PopupPanel.ContentWidth, 122) { Children = [new KitIcon(icon, 74), new Caption(textKey), new Spacer(), control] };

    // A row as wide as the panel. Buttons made by Small share its width equally.
    static Row ButtonRow(params SceneObject[] buttons) => new(16) { Width = PopupPanel.ContentWidth, Children = buttons };

    static KitSmallButton Small(ButtonColour colour, string textKey, Action clicked) =>
        new(colour, textKey) { WhenClicked = clicked, Components = [new LayoutElement { Grow = 1 }] };

    // Creates a line of small print. A tap on the line copies a text that support may ask for.
    static Button CreateCopyLine(Label print, Func<string> text) =>
        new()
        {
            Width = PopupPanel.ContentWidth,
            Height = 36,
            Children = [print],
            WhenClicked = () => Copy(text()),
        };
}
