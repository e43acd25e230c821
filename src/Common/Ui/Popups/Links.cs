using System.Text.RegularExpressions;
using Hopreel.Phone;

namespace Hopreel.Common.Ui.Popups;

/// <summary>
/// Links that lead out of the game, to web pages and mail addresses. The owner of the game sets them in GeneralSettings.json and in the language
/// files. As long as an address is empty, nothing in the game leads there: no button, no question, and no window that opens by itself.
/// </summary>
public static partial class Links
{
    public static bool HasSupport => ParseLink($"mailto:{Settings.supportAddress}") != null;

    /// <summary>Whether the game has pages of its own at services such as social networks.</summary>
    public static bool HasOurPages => ParseLink(Settings.socialLinksPage) != null;

    public static bool HasUpdate => ParseLink(Settings.updatePage) != null;

    public static bool HasRating => ParseLink(RatingPage) != null;

    static GeneralSettings Settings => ResourceManager.GetGeneralSettings();

    static string RatingPage => Language.Get("RateUs.Link.Android");

    /// <summary>Opens a web or mail address outside the game. Refuses anything else, because links also come from servers.</summary>
    public static void Open(string url)
    {
        if (ParseLink(url) is not { } address)
        {
            App.Log.Warn($"refused to open {url}: it is neither a web nor a mail address");
            return;
        }
        if (Device.Current.Open(address))
            return;
        // Copies the link if the computer cannot open it, because many computers have no mail program. The player can then paste the link elsewhere.
        App.Clipboard.Text = address.Scheme == "mailto" ? $"{address.UserInfo}@{address.Host}" : url;
        UIInformationWindowPopup.Tell("LinkCopied");
    }

    /// <summary>Opens the game's page at a service, such as "facebook".</summary>
    public static void OpenOurPage(string service) => OpenPage(Settings.socialLinksPage, service);

    /// <summary>Opens the page that has the newest build.</summary>
    public static void OpenUpdate() => OpenPage(Settings.updatePage, "hopreel");

    /// <summary>Opens the page where players rate the game.</summary>
    public static void OpenRating() => Open(RatingPage);

    /// <summary>
    /// Copies a text that the player can send to friends. Adds the player's code if friends can reach the same game server. Also adds the address of the page
    /// that offers the game, if there is one.
    /// </summary>
    /// <param name="hasCode">Whether the text already contains another code. The player's code is then left out, because friends would confuse the
    /// two.</param>
    public static void CopyForFriends(string words, bool hasCode = false)
    {
        if (!hasCode && Settings.IsServerShared && AppUtils.GetUserTag() is { Length: > 0 } code)
            words += $"\n{Language.Get("invite.code", $"#{code}")}";
        App.Clipboard.Text = HasUpdate ? $"{words}\n{Settings.updatePage}" : words;
    }

    /// <summary>
    /// Returns the code from a text that a player got from a friend. The text may be in any language, because the code always follows a "#". Returns names and
    /// other short texts unchanged.
    /// </summary>
    public static string ExtractCode(string words) => WordsWithCode().Replace(words, "$1");

    /// <summary>Copies the code by which others can find a player or a clan.</summary>
    public static void CopyCode(string code)
    {
        App.Clipboard.Text = code;
        UIInformationWindowPopup.Tell("GetFacebookId", code);
    }

    /// <summary>
    /// Creates the buttons for the terms and the privacy policy. Each opens a page in the browser, or the game's own window if there is no such page.
    /// </summary>
    public static Row CreateTermsAndPrivacyButtons() =>
        new(36) { Children = [ButtonTo<UITermsPopup>("AcceptTerms.Terms"), ButtonTo<UIPrivacyPopup>("AcceptTerms.Privacy")] };

    /// <summary>Opens a mail to support that already contains what support would have to ask for.</summary>
    /// <param name="subjectKey">Key of the mail's subject, which tells support where the player needs help.</param>
    public static void ReportIssue(string subjectKey)
    {
        int coins = GameController.Instance?.GetCoins() ?? -1,
            level = StorageController.HasSave ? StorageController.Progress.Level : -1;
        MailSupport(Language.Get(subjectKey), GetReportIssueMail(coins, level));
    }

    /// <summary>
    /// Returns the text of a mail that reports a problem to support. It includes facts that the player would otherwise have to look up, such as the game's
    /// version.
    /// </summary>
    public static string GetReportIssueMail(int coins, int level) =>
        Language.Get(
            "Mail.ReportIssue.Text",
            AppUtils.GetUserTag(),
            AppUtils.GetOperatingSystem(),
            AppUtils.GetDeviceModel(),
            AppUtils.GetGameVersion(),
            AppUtils.GetRam(),
            AppUtils.GetDeviceId(),
            coins,
            level
        );

    public static void MailSupport(string subject, string body) => Mail(Settings.supportAddress, subject, body);

    public static void Mail(string email, string subject, string body) =>
        Open($"mailto:{email}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}");

    // The address may already have a query, such as that of a page in a store.
    static void OpenPage(string page, string app) =>
        Open($"{page}{(page.Contains('?') ? '&' : '?')}app={app}&pkg={AppUtils.GetpkgName()}&chn={AppUtils.GetCHN()}");

    /// <summary>Parses a link. Returns null if it is empty, or neither a web nor a mail address.</summary>
    static Uri? ParseLink(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address is { Scheme: "http" or "https" } or { Scheme: "mailto", UserInfo: not "" }
            ? address
            : null;

    // Finds a code only in texts of at least 30 characters. Shorter ones may be names, and no name is that long.
    [GeneratedRegex(@"^(?=.{30}).*\s#([A-Z0-9]{6,8}).*$", RegexOptions.Singleline)]
    private static partial Regex WordsWithCode();

    // Creates a button that opens a web page or, if there is none, the window T. The address of the page is in the language file, under the button's key with
    // "Link" at its end.
    static KitButton ButtonTo<T>(string textKey)
        where T : UIBaseWindow =>
        new(ButtonColour.Blue, textKey, 352)
        {
            WhenClicked = () =>
            {
                string page = Language.Get($"{textKey}Link");
                if (ParseLink(page) != null)
                    Open(page);
                else
                    UIMainController.Open<T>();
            },
        };
}
