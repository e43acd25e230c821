using Hopreel.Phone;

namespace Hopreel.Common.Ui.Popups;

/// <summary>
/// The settings, in the last tab of the map: switches for music, sound, vibration, reminders and the reels, the language, and buttons for other things, such
/// as help and invitations.
/// </summary>
public sealed partial class UISettingsWindow : UIBaseWindow, ILocalize
{
    /// <summary>The languages in the menu. The server may offer further ones while the window is open.</summary>
    LanguageCode[] languages = [];

    public override void OpenWindow()
    {
        base.OpenWindow();
        var audio = AudioManager.Instance;
        (musicToggle.IsOn, soundToggle.IsOn, vibrateToggle.IsOn) = (audio.IsMusicOn(), audio.IsSoundOn(), audio.IsVibrateOn());
        (pushToggle.IsOn, reelsToggle.IsOn) = (GameController.PushEnabled, GameController.PlayerStopsReels);
        languages = Language.GetLanguages();
        languageMenu.Options = [.. languages.Select(Language.GetName)];
        // Selects the language that the player has chosen, even if its texts are not downloaded yet, so that they can take their choice back.
        int chosen = Array.FindIndex(languages, code => code.ToString() == Language.Chosen);
        languageMenu.Selected = chosen >= 0 ? chosen : languages.IndexOf(Language.CurrentLanguage());
        tools.Active = GameSettings.GodFingerEnabled;
        // Hides the rows of functions that the device does not have.
        vibrateToggle.Parent!.Active = Device.Current.CanVibrate;
        pushToggle.Parent!.Active = Device.Notifications != null;
        (helpButton.Active, rateButton.Active) = (Links.HasSupport, Links.HasRating);
        buildVersion.SetText(() => VersionText);
        deviceID.Text = $"UID  {AppUtils.GetDeviceId()}";
    }

    // Shows the button for ratings only if there is a page for ratings in the new language.
    public void OnLanguageSwitch() => rateButton.Active = Links.HasRating;

    static string VersionText
    {
        get
        {
            string tag = AppUtils.GetUserTag(),
                version = Language.Get("SettingsWindow.version", ResourceManager.GetGeneralSettings().GetSimpleVerText());
            return tag == "" ? version : $"{version} #{tag}";
        }
    }

    void OnSwitchLanguage(int index)
    {
        // Ignores a change while the window opens, because the window itself then selects the current language in the list.
        if (!IsWindowCompletelyOpen())
            return;
        var chosen = languages[index];
        Language.SwitchLanguage(chosen);
        if (!Language.IsLanguageAvailable(chosen))
            AssetBundlesLoader.Instance.RequestDownload();
        // Saves the language, because the next start takes it from the saved game. Deeds marks the saved game as changed by the player.
        StorageController.Progress.Deeds++;
        StorageController.Instance.SaveAll();
    }

    static void OnAboutClick() => UIMainController.Open<UIAboutPopup>();

    // Returns an action that opens a window by its name, because this code cannot use the types of the features' windows.
    static Action Opens(string window) => () => UIMainController.Instance.LoadWindow(window)?.OpenWindow();

    static void Copy(string text)
    {
        App.Clipboard.Text = text;
        // The message repeats the copied text only if it is the player's tag, because a tag is short enough.
        if (text == AppUtils.GetUserTag())
            UIInformationWindowPopup.Tell("GetFacebookId", text);
        else
            UIInformationWindowPopup.Tell("SettingsWindow.Copied");
    }
}
