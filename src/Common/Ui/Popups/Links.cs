using Hopreel.Phone;

namespace Hopreel.Common.Ui.Popups;

/// <summary>Ways out of the game: to a page in the browser, or to a letter.</summary>
public static class Links
{
    /// <summary>Opens a web or mail address outside the game, and nothing else: links come from servers too.</summary>
    public static void Open(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https" or "mailto"))
        {
            App.Log.Warn($"not a link to open: {url}");
            return;
        }
        if (Device.Current.Open(address)) return;
        // Many computers have no mail program: the player gets the address to use elsewhere.
        App.Clipboard.Text = address.Scheme == "mailto" ? $"{address.UserInfo}@{address.Host}" : url;
        UIInformationWindowPopup.Tell("LinkCopied");
    }

    /// <summary>Opens the game's page at a service, such as "facebook".</summary>
    public static void OpenOurPage(string service) => OpenPage(ResourceManager.GetGeneralSettings().socialLinksPage, service);

    /// <summary>Opens the page that has the newest build.</summary>
    public static void OpenUpdate() => OpenPage(ResourceManager.GetGeneralSettings().updatePage, "hopreel");

    /// <summary>Copies words for friends, with the page where they find the game.</summary>
    public static void CopyForFriends(string words) => App.Clipboard.Text = $"{words}\n{ResourceManager.GetGeneralSettings().updatePage}";

    /// <summary>Buttons that show the terms and the privacy promise in the browser.</summary>
    public static Row TermsAndPrivacy() => new(36) { Children = [ButtonTo("AcceptTerms.Terms"), ButtonTo("AcceptTerms.Privacy")] };

    /// <summary>A letter to support that says already what it would have to ask for.</summary>
    public static void ReportIssue()
    {
        int coins = GameController.Instance?.GetCoins() ?? -1, level = StorageController.HasSave ? StorageController.Progress.Level : -1;
        Mail(ResourceManager.GetGeneralSettings().supportAddress, Language.Get("SettingsWindow.ReportIssueMail.Subject"), GetReportIssueMail(coins, level));
    }

    /// <summary>Tells what the player would have to look up.</summary>
    public static string GetReportIssueMail(int coins, int level) => Language.Get("Mail.ReportIssue.Text",
        AppUtils.GetUserTag(), AppUtils.GetOperatingSystem(), AppUtils.GetDeviceModel(), AppUtils.GetGameVersion(), AppUtils.GetRam(), AppUtils.GetDeviceId(), coins, level);

    public static void Mail(string email, string subject, string body) =>
        Open($"mailto:{email}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}");

    static void OpenPage(string page, string app) => Open($"{page}?app={app}&pkg={AppUtils.GetpkgName()}&chn={AppUtils.GetCHN()}");

    // The address stands beside the word, under a key of its own.
    static KitButton ButtonTo(string textKey) => new(ButtonColour.Blue, textKey, 352) { WhenClicked = () => Open(Language.Get($"{textKey}Link")) };
}
