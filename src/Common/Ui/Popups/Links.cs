using System.Text.RegularExpressions;
using Hopreel.Phone;

namespace Hopreel.Common.Ui.Popups;

/// <summary>
/// Ways out of the game: to a page in the browser, or to a letter. Who owns the game names them, in GeneralSettings.json and in the texts.
/// Where none is named, nothing leads there: no button, no question, and no window that opens by itself.
/// </summary>
public static partial class Links
{
    public static bool HasSupport => Find($"mailto:{Settings.supportAddress}") != null;

    /// <summary>The game has pages at services, such as social networks.</summary>
    public static bool HasOurPages => Find(Settings.socialLinksPage) != null;

    public static bool HasUpdate => Find(Settings.updatePage) != null;

    public static bool HasRating => Find(RatingPage) != null;

    static GeneralSettings Settings => ResourceManager.GetGeneralSettings();

    static string RatingPage => Language.Get("RateUs.Link.Android");

    /// <summary>Opens a web or mail address outside the game, and nothing else: links come from servers too.</summary>
    public static void Open(string url)
    {
        if (Find(url) is not { } address)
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
    public static void OpenOurPage(string service) => OpenPage(Settings.socialLinksPage, service);

    /// <summary>Opens the page that has the newest build.</summary>
    public static void OpenUpdate() => OpenPage(Settings.updatePage, "hopreel");

    /// <summary>Opens the page where players tell others how they like the game.</summary>
    public static void OpenRating() => Open(RatingPage);

    /// <summary>Copies words for friends, with the player's code if they can come to the same server, and the page where they find the game.</summary>
    /// <param name="hasCode">The words name another code already, and two would be mixed up.</param>
    public static void CopyForFriends(string words, bool hasCode = false)
    {
        if (!hasCode && Settings.IsServerShared && AppUtils.GetUserTag() is { Length: > 0 } code) words += $"\n{Language.Get("invite.code", $"#{code}")}";
        App.Clipboard.Text = HasUpdate ? $"{words}\n{Settings.updatePage}" : words;
    }

    /// <summary>The code in words for friends, in whatever language: it stands behind a "#". Names and other short words stay as they are.</summary>
    public static string CodeIn(string words) => WordsWithCode().Replace(words, "$1");

    /// <summary>Copies the code by which a player or a clan is found.</summary>
    public static void CopyCode(string code)
    {
        App.Clipboard.Text = code;
        UIInformationWindowPopup.Tell("GetFacebookId", code);
    }

    /// <summary>Buttons that show the terms and the privacy promise: a page in the browser, or the game's own.</summary>
    public static Row TermsAndPrivacy() => new(36) { Children = [ButtonTo<UITermsPopup>("AcceptTerms.Terms"), ButtonTo<UIPrivacyPopup>("AcceptTerms.Privacy")] };

    /// <summary>A letter to support that says already what it would have to ask for.</summary>
    public static void ReportIssue()
    {
        int coins = GameController.Instance?.GetCoins() ?? -1, level = StorageController.HasSave ? StorageController.Progress.Level : -1;
        MailSupport(Language.Get("SettingsWindow.ReportIssueMail.Subject"), GetReportIssueMail(coins, level));
    }

    /// <summary>Tells what the player would have to look up.</summary>
    public static string GetReportIssueMail(int coins, int level) => Language.Get("Mail.ReportIssue.Text",
        AppUtils.GetUserTag(), AppUtils.GetOperatingSystem(), AppUtils.GetDeviceModel(), AppUtils.GetGameVersion(), AppUtils.GetRam(), AppUtils.GetDeviceId(), coins, level);

    public static void MailSupport(string subject, string body) => Mail(Settings.supportAddress, subject, body);

    public static void Mail(string email, string subject, string body) =>
        Open($"mailto:{email}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}");

    static void OpenPage(string page, string app) => Open($"{page}?app={app}&pkg={AppUtils.GetpkgName()}&chn={AppUtils.GetCHN()}");

    /// <summary>Null for nothing, and for what is neither a web nor a mail address.</summary>
    static Uri? Find(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address is { Scheme: "http" or "https" } or { Scheme: "mailto", UserInfo: not "" } ? address : null;

    // No name is so long.
    [GeneratedRegex(@"^(?=.{30}).*\s#([A-Z0-9]{6,8}).*$", RegexOptions.Singleline)]
    private static partial Regex WordsWithCode();

    // The address stands beside the word, under a key of its own.
    static KitButton ButtonTo<T>(string textKey) where T : UIBaseWindow => new(ButtonColour.Blue, textKey, 352)
    {
        WhenClicked = () =>
        {
            string page = Language.Get($"{textKey}Link");
            if (Find(page) != null) Open(page);
            else UIMainController.Open<T>();
        },
    };
}
