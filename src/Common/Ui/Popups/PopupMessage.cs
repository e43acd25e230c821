/*
 * Describes messages as language keys and a picture path rather than finished text, so
 * UILostConnectionPopup.Tell can look them up whenever it shows one. Callers pass a shared
 * instance from the list, or let a kind of save loss pick one.
 */
namespace Hopreel.Common.Ui.Popups;

/// <summary>A message for <see cref="UILostConnectionPopup"/>: its text, its button and its icon. Add new messages to the list below.</summary>
public sealed record PopupMessage(string TextKey, string ButtonKey = "LostConnectionPopup.OK", string Icon = "icons/info")
{
    /// <summary>
    /// Entries that name only Icon keep the usual OK button. CheckConnection has its own button
    /// text because OfferRetry repeats the request when that button is pressed.
    /// </summary>
    public static readonly PopupMessage CheckConnection = new("LostConnectionPopup.CheckConnection", "LostConnectionPopup.TryAgain", "icons/connection-lost"),
        UserInvalid = new("LostConnectionPopup.userMissing"),
        HasInputUserCode = new("LostConnectionPopup.codeUsed"),
        UserOwnGuest = new("LostConnectionPopup.ownGuest"),
        UserSelf = new("LostConnectionPopup.selfCodeError"),
        EmptyCode = new("LostConnectionPopup.emptyCode"),
        TooManySignIns = new("GuestBook.TooMany"),
        FailedToGetAd = new("FailedToGetAdPopup.WatchingFailed", Icon: "icons/ads"),
        WaitForIAPInitialized = new("LostConnectionPopup.IAPInitFailed", Icon: "icons/shop"),
        PurchaseFailed = new("LostConnectionPopup.PurchaseFailed", Icon: "icons/shop"),
        IAPNotAllowed = new("LostConnectionPopup.iAPNotAllowed", Icon: "icons/shop"),
        MissingForNDaysTooltip = new("MissingForNDaysPopup.Tooltip", "MissingForNDaysPopup.Tooltip.Button", "icons/daily-bonus"),
        DiskFullTooltip = new("DiskFullPopup.Desctiption", Icon: "icons/warning"),
        PictureNotSaved = new("share.notSaved", Icon: "icons/warning"),
        SaveLost = new("SaveLostPopup.Description", Icon: "icons/warning"),
        SaveLostForSupport = new("SaveLostPopup.Description.Support", Icon: "icons/warning"),
        SavePartlyLost = new("SavePartlyLostPopup.Description", Icon: "icons/warning"),
        SaveUnreadable = new("SaveUnreadablePopup.Description", Icon: "icons/warning");

    /// <summary>
    /// Checks for a support address on each call, so a total loss gets the support text only if a
    /// mail link can be built from the settings. Any other value gives null, which callers must
    /// check, because Tell reads the message's icon immediately.
    /// </summary>
    public static PopupMessage? Of(Loss loss) =>
        loss switch
        {
            Loss.Some => SavePartlyLost,
            Loss.All => Links.HasSupport ? SaveLostForSupport : SaveLost,
            Loss.Unreadable => SaveUnreadable,
            _ => null,
        };
}
