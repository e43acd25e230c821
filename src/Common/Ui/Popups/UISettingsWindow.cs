using Hopreel.Phone;

namespace Hopreel.Common.Ui.Popups;

/// <summary>The last tab: switches for music, sound, vibration, reminders and the reels, the language, and the ways to get help.</summary>
public sealed partial class UISettingsWindow : UIBaseWindow, ILocalize
{
    public override void OpenWindow()
    {
        base.OpenWindow();
        var audio = AudioManager.Instance!;
        (musicToggle.On, soundToggle.On, vibrateToggle.On) = (audio.IsMusicOn(), audio.IsSoundOn(), audio.IsVibrateOn());
        (pushToggle.On, reelsToggle.On) = (GameController.PushEnabled, GameController.StopsReels);
        languageMenu.Options = [.. Language.GetLanguages().Select(Language.GetName)];
        languageMenu.Selected = Language.GetLanguages().IndexOf(Language.CurrentLanguage());
        tools.Active = GameSettings.GodFingerEnabled;
        // The whole line, where the device has none.
        vibrateToggle.Parent!.Active = Device.Current.CanVibrate;
        pushToggle.Parent!.Active = Device.Notifications != null;
        (helpButton.Active, rateButton.Active) = (Links.HasSupport, Links.HasRating);
        buildVersion.Say(() => VersionText);
        deviceID.Text = $"UID  {AppUtils.GetDeviceId()}";
    }

    // Each language may name a page of its own, or none.
    public void OnLanguageSwitch() => rateButton.Active = Links.HasRating;

    static string VersionText
    {
        get
        {
            string tag = AppUtils.GetUserTag(), version = Language.Get("SettingsWindow.version", ResourceManager.GetGeneralSettings().GetSimpleVerText());
            return tag == "" ? version : $"{version} #{tag}";
        }
    }

    void OnSwitchLanguage(int index)
    {
        // What it shows as it opens nobody has chosen.
        if (!IsWindowCompletelyOpen()) return;
        var chosen = Language.GetLanguages()[index];
        Language.SwitchLanguage(chosen);
        if (!Language.IsLanguageAvailable(chosen)) AssetBundlesLoader.Instance.Await();
        // The save's language counts at the next start.
        StorageController.Progress.Deeds++;
        StorageController.Instance!.SaveAll();
    }

    static void OnAboutClick() => UIMainController.Open<UIAboutPopup>();

    // Those of features are known by name only.
    static Action Opens(string window) => () => UIMainController.Instance.LoadWindow(window)?.OpenWindow();

    static void Copy(string text)
    {
        App.Clipboard.Text = text;
        // A tag is short enough to be read.
        if (text == AppUtils.GetUserTag()) UIInformationWindowPopup.Tell("GetFacebookId", text);
        else UIInformationWindowPopup.Tell("SettingsWindow.Copied");
    }
}
