using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Phone;

namespace Hopreel.Game.Social.Network;

/// <summary>
/// The guest book (the game's own accounts), where players sign in with their name and a "magic word", which is their password. They then find their game on
/// every computer that uses the same game server. Players who have signed in see their page, and can sign out.
/// </summary>
public class UIGuestBookPopup : UIPopupWindow
{
    const int MinNameLength = 2,
        MinWordLength = 6;

    /// <summary>Seconds without other windows on the map before the present for signing in flies to its counter. The counter has appeared by then.</summary>
    protected const float QuietSeconds = .6f;

    const float FieldWidth = 560,
        PageX = 160,
        LineY = 10,
        PageWidth = 250,
        PawSeconds = .7f,
        WelcomeSeconds = 2;

    readonly Label name = new("", Styles.Body with { Size = 44 })
    {
        X = -PageX,
        Y = LineY,
        Rotation = 3,
        Width = PageWidth,
    };
    readonly Label word = new("", Styles.Body with { Size = 44 })
    {
        X = PageX,
        Y = LineY,
        Rotation = -3,
        Width = PageWidth,
    };
    readonly Image quill = new("social/quill") { Pivot = new(.1f, .05f) };
    readonly Stamp paw = new("social/paw")
    {
        X = PageX + 70,
        Y = -50,
        Rotation = -14,
    };
    readonly KitField nameField = new(FieldWidth, "GuestBook.Name") { Name = "Guest", MaxLength = UIUserInputWindow.MaxNickLength };
    readonly KitField wordField = new(FieldWidth, "GuestBook.Word") { Name = "Word", MaxLength = 24 };
    readonly Column magic = new(gap: 6);
    readonly KitButton sign = new(ButtonColour.Green, "GuestBook.Sign", 400),
        logOut = new(ButtonColour.Red, "GuestBook.LogOut", 400);

    /// <summary>Opens the game that was played on this computer without a name, before somebody signed in.</summary>
    readonly KitSmallButton playOn = new(ButtonColour.Blue, "GuestBook.PlayOn", 560);

    readonly Row present = new(12);
    readonly Caption text = PopupPanel.Paragraph();

    /// <summary>Whether a sign-in is in progress. The player cannot start another one then.</summary>
    bool isSigning;

    static ISocialNetwork Network => Device.SocialNetwork;

    static int PresentCoins => ResourceManager.GetGameSettings().facebook_login_reward_coins;

    public override void OpenWindow()
    {
        // Fills in the name with which the player has signed in at another game server or, if there is none, their name in the game.
        (nameField.Text, wordField.Text) = (Network.User?.Name ?? GameController.Instance.GetUserInput(GameController.UserInputNick) ?? "", "");
        ShowPage();
        base.OpenWindow();
        FocusName();
    }

    protected internal override void Layout()
    {
        magic.Add(wordField, new Caption(() => Language.Get("GuestBook.WordRule", MinWordLength), Styles.Small));
        present.Add(new Caption("GuestBook.Present"), new KitIcon(Goods.Coins.Icon, 60), new Label(Language.FormatNumber(PresentCoins), Styles.Body));
        Show(
            new PopupPanel("GuestBook.Title")
            {
                Gap = 26,
                Children = [new Image("social/guest-book") { Children = [name, word, paw, quill] }, text, nameField, magic, present, sign, playOn, logOut],
            }
        );
        nameField.Changed += _ => ShowTyped();
        wordField.Changed += _ => ShowTyped();
        nameField.Submitted += _ => wordField.Focus();
        wordField.Submitted += _ => ClickSign();
        // Signing in continues even if the player closes the window.
        sign.Clicked += () => InvokeHelper.Invoke(SignIn());
        logOut.Clicked += AskToLogOut;
        playOn.Clicked += () =>
        {
            CloseWindow();
            GameServer.Instance.ContinueWithoutName();
        };
    }

    void ClickSign()
    {
        if (sign.Interactable)
            sign.Click();
    }

    void AskToLogOut()
    {
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("accsettings.logout.title"),
            TemplateType = 1,
            ButtonAcceptText = Language.Get("GuestBook.LogOut"),
            DescriptionText = Language.Get(ResourceManager.GetGeneralSettings().IsServerShared ? "accsettings.logout.desc" : "accsettings.logout.descHere"),
        };
        UIAlertWindowPopup.Ask(question, answer =>
        {
            if (answer.CallbackType == PopupCallbackType.Accepted)
                LogOut();
        });
    }

    void LogOut()
    {
        Network.LogOut();
        AnalyticsController.Track(new DisconnectFacebook());
        ShowPage();
        FocusName();
    }

    void FocusName()
    {
        if (!nameField.Active)
            return;
        nameField.Focus();
        // Selects the whole name, so that typing replaces it.
        nameField.Select(0, nameField.Text.Length);
    }

    void ShowPage()
    {
        var guest = GameServer.SignedInUser;
        bool isSignedOut = guest == null;
        nameField.Active = magic.Active = sign.Active = quill.Active = isSignedOut;
        logOut.Active = paw.Active = !isSignedOut;
        playOn.Active = isSignedOut && LocalStorage.Instance.WaitingGame != null;
        present.Active = isSignedOut && PresentCoins > 0 && !StorageController.Progress.EverLoginToFacebook;
        present.Opacity = 1;
        bool isShared = ResourceManager.GetGeneralSettings().IsServerShared;
        text.Key = (isSignedOut, isShared) switch
        {
            (true, _) when Network.User != null => "GuestBook.TextElsewhere",
            (true, true) => "GuestBook.Text",
            (true, false) => "GuestBook.TextHere",
            (false, true) => "GuestBook.Signed",
            (false, false) => "GuestBook.SignedHere",
        };
        if (isSignedOut)
            ShowTyped();
        else
            (name.Text, word.Text) = (guest!.Name, "");
        // The player has signed in, but has yet to choose between the game of this account and the one on this computer, or the server has not told yet
        // which game belongs to the account.
        if (!isSignedOut && (GameServer.Instance.IsChoosingAccount || (isShared && !GameServer.Instance.IsOnline)))
            text.SetText(() => Language.Get("GuestBook.WelcomeBack", guest!.Name));
    }

    // Shows on the page of the guest book what the player types, with the quill behind the last character.
    void ShowTyped()
    {
        (name.Text, word.Text) = (nameField.Text, new('*', wordField.Text.Length));
        var line = wordField.Text == "" ? name : word;
        quill.Position = new(line.X + Math.Min(line.PreferredSize.X, PageWidth) / 2, line.Y);
        sign.Interactable = !isSigning && nameField.Text.Trim().Length >= MinNameLength && wordField.Text.Trim().Length >= MinWordLength;
    }

    IEnumerator<Wait> SignIn()
    {
        isSigning = true;
        ShowTyped();
        string refer = UIMainController.Instance.GetAllActiveWindowNameId();
        AnalyticsController.Track(new ConnectToFacebook(0, false, refer));
        SocialUser? guest = null;
        Network.FindAccount(nameField.Text, wordField.Text, user => guest = user);
        yield return Wait.Until(() => guest != null);

        // Nothing is stored yet, because a mistyped word would lead to a different identity. So players unknown to the server must first confirm that they are
        // new.
        var wait = UIMainController.Open<UIWaitBackground>();
        var asking = GameServer.Instance.AskWhetherKnown(guest!);
        yield return Wait.Until(() => asking.IsDone || !wait.IsWindowVisible());
        wait.CloseWindow();
        bool? isKnown = asking.Result?.known,
            ownsGame = null,
            isSure = isKnown == false ? null : true;
        // Without an answer, players cannot get their own game. So they must not sign in on a computer with somebody else's, which would get whatever they win.
        var storage = LocalStorage.Instance;
        bool hasOwnGame = storage.Owner == guest!.Id,
            isFirst = storage.LastSignIn == null && !SavesConflictResolver.WouldBeMissed(StorageController.Instance.data);
        if (isKnown == null && !isFirst && !hasOwnGame)
        {
            isSure = false;
            if (asking.Answer is { gameErrorMessage: not "" })
                UILostConnectionPopup.Tell(PopupMessage.TooManySignIns);
            else
                UILostConnectionPopup.OfferRetry(ClickSign);
        }
        if (isSure == null)
        {
            AskWhetherNew(guest!, (sure, owns) => (isSure, ownsGame) = (sure, owns));
            // Also continues if another question replaces this one, because no answer comes then.
            yield return Wait.Until(() => isSure != null || !UIMainController.Window<UIAlertWindowPopup>().IsWindowVisible());
        }
        if (isSure != true)
        {
            AnalyticsController.Track(new ConnectToFacebook(9, false, refer));
            isSigning = false;
            ShowTyped();
            if (IsWindowVisible())
                wordField.Focus();
            yield break;
        }
        GameServer.SignIn(guest!, ownsGame);
        AnalyticsController.Track(new ConnectToFacebook(9, true, refer));
        // Records the present for signing in, in the same frame as the identity. Players who may continue with another game get it there, unless that game has
        // received it before.
        var reward = isKnown == true || ownsGame == false ? null : RecordPresent();
        // The row keeps its place, so that the window does not change its size while the player looks at it.
        present.Opacity = reward != null ? 1 : 0;
        if (isKnown == true)
            UIInformationWindowPopup.Tell("GuestBook.WelcomeBack", guest!.Name);
        yield return Wait.For(
            GameServer.Instance.FindSaveAfterSignIn(InvokeHelper.Instance.Run(StampPage(reward, isKnown == true ? WelcomeSeconds : PawSeconds)))
        );
        isSigning = false;
        CloseWindow();
        // Until the server can be reached, the player sees the game that was open here before.
        if (!hasOwnGame && !GameServer.Instance.IsOnline && !GameServer.Instance.IsChoosingAccount && ResourceManager.GetGeneralSettings().IsServerShared)
            UIInformationWindowPopup.Tell("GuestBook.Offline");
    }

    // The answer is whether the guest wants to sign, and whether the game on this computer is theirs. Null if nobody has played it.
    static void AskWhetherNew(SocialUser guest, Action<bool, bool?> answer)
    {
        string owner = GameServer.Instance.OtherName;
        bool isOthers = owner != "" && !owner.Equals(guest.Name, StringComparison.OrdinalIgnoreCase),
            mayBeOwn = !isOthers && SavesConflictResolver.WouldBeMissed(StorageController.Instance.data);
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("GuestBook.New"),
            DescriptionText = Language.Get(mayBeOwn ? "GuestBook.NewTextPlayed" : "GuestBook.NewText", guest.Name, StorageController.Progress.HighestLevel),
            ButtonAcceptText = Language.Get(mayBeOwn ? "GuestBook.OwnGame" : "GuestBook.Sign"),
            ButtonDeniedText = Language.Get(mayBeOwn ? "GuestBook.NewGame" : "GuestBook.Back"),
        };
        UIAlertWindowPopup.Ask(question, said =>
        {
            bool isAccepted = said.CallbackType == PopupCallbackType.Accepted;
            answer(
                isAccepted || (mayBeOwn && said.CallbackType == PopupCallbackType.Denied),
                isOthers ? false
                    : mayBeOwn ? isAccepted
                    : null
            );
        });
    }

    IEnumerator<Wait> StampPage(PendingReward? reward, float shown)
    {
        quill.Active = false;
        yield return Wait.For(paw.ComeDown());
        if (reward != null)
            FlyPresent(reward);
        // Stops waiting if the player closes the window.
        double end = App.Clock.RealNow + shown;
        yield return Wait.Until(() => App.Clock.RealNow >= end || !IsWindowVisible());
    }

    /// <summary>Lets the present for signing in fly to the player.</summary>
    protected virtual void FlyPresent(PendingReward reward) => UIAnimationAssistant.main.Fly(reward, present.WorldPosition);

    /// <summary>
    /// Gives the player the present for signing in if their game has not received it. Players whose identity is known get none when they sign in, because
    /// their other game should have it already. But if the connection broke, that game may not have been loaded, or its last changes may not have reached the
    /// server.
    /// </summary>
    public static IEnumerator<Wait> GiveLatePresent()
    {
        if (GameServer.SignedInUser == null || StorageController.Progress.EverLoginToFacebook)
            yield break;
        yield return Wait.For(InvokeHelper.Instance.Run(UIGameWindow.WaitUntilMayShowReward(QuietSeconds)));
        if (GameServer.SignedInUser != null && RecordPresent() is { } reward)
            UIAnimationAssistant.main.Fly(reward);
    }

    /// <summary>
    /// Records that the player is owed the present for signing in. Returns null if they have already received it, or if the settings give none.
    /// </summary>
    static PendingReward? RecordPresent()
    {
        var progress = StorageController.Progress;
        if (progress.EverLoginToFacebook)
            return null;
        progress.EverLoginToFacebook = progress.GiveFBGift = true;
        if (PresentCoins <= 0)
            return null;
        AnalyticsController.Track(new CoinsReceived(PresentCoins, "facebook"));
        return GameController.Instance.AddPendingReward(Goods.Coins, PresentCoins);
    }
}
