using System.Net;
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
    const int MinWordLength = 6;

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
    readonly KitField wordField = new(FieldWidth, "GuestBook.Word")
    {
        Name = "Word",
        MaxLength = 24,
        IsSecret = true,
    };
    readonly Column magic = new(gap: 6);
    readonly KitButton sign = new(ButtonColour.Green, "GuestBook.Sign", 400),
        logOut = new(ButtonColour.Red, "GuestBook.LogOut", 400);

    readonly Row present = new(12);
    readonly Caption text = PopupPanel.Paragraph();

    /// <summary>Whether a sign-in is in progress. The player cannot start another one then.</summary>
    bool isSigning;

    /// <summary>The ids of new guests who have written their magic word once since the window opened. The second time, they are signed in.</summary>
    readonly HashSet<string> newGuests = [];

    static ISocialNetwork Network => Device.SocialNetwork;

    static int PresentCoins => ResourceManager.GetGameSettings().facebook_login_reward_coins;

    public override void OpenWindow()
    {
        // Fills in the name with which the player has signed in at another game server or, if there is none, their name in the game.
        (nameField.Text, wordField.Text) = (Network.User?.Name ?? GameController.Instance.GetUserInput(GameController.UserInputNick) ?? "", "");
        newGuests.Clear();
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
                Children = [new Image("social/guest-book") { Children = [name, word, paw, quill] }, text, nameField, magic, present, sign, logOut],
            }
        );
        nameField.Changed += _ => ShowTyped();
        wordField.Changed += _ => ShowTyped();
        nameField.Submitted += _ => wordField.Focus();
        wordField.Submitted += _ => ClickSign();
        // Signing in continues even if the player closes the window.
        sign.Clicked += () => InvokeHelper.Invoke(SignIn());
        logOut.Clicked += GameServer.AskToSignOut;
    }

    void ClickSign()
    {
        if (sign.Interactable)
            sign.Click();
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
        present.Active = isSignedOut && PresentCoins > 0 && !StorageController.Progress.EverLoginToFacebook;
        present.Opacity = text.Opacity = 1;
        wordField.OnLanguageSwitch();
        bool isShared = ResourceManager.GetGeneralSettings().IsServerShared;
        string textKey = (isSignedOut, isShared) switch
        {
            (true, _) when Network.User != null => "GuestBook.TextElsewhere",
            (true, true) => "GuestBook.Text",
            (true, false) => "GuestBook.TextHere",
            (false, true) => "GuestBook.Signed",
            (false, false) => "GuestBook.SignedHere",
        };
        text.SetText(() => Language.Get(textKey, guest?.Name));
        if (isSignedOut)
            ShowTyped();
        else
            (name.Text, word.Text) = (guest!.Name, "");
    }

    // Shows on the page of the guest book what the player types, with the quill behind the last character.
    void ShowTyped()
    {
        (name.Text, word.Text) = (nameField.Text, new('*', wordField.Text.Length));
        var line = wordField.Text == "" ? name : word;
        quill.Position = new(line.X + Math.Min(line.PreferredSize.X, PageWidth) / 2, line.Y);
        sign.Interactable = !isSigning && nameField.Text.Trim() != "" && wordField.Text.Trim().Length >= MinWordLength;
    }

    IEnumerator<Wait> SignIn()
    {
        isSigning = true;
        ShowTyped();
        string refer = UIMainController.Instance.GetAllActiveWindowNameId();
        // New guests write their magic word twice. That is one sign-in, which begins with the first time and ends with the second.
        int newBefore = newGuests.Count;
        if (newBefore == 0)
            AnalyticsController.Track(new ConnectToFacebook(0, false, refer));
        SocialUser? guest = null;
        Network.FindAccount(nameField.Text, wordField.Text, user => guest = user);
        yield return Wait.Until(() => guest != null);

        // Nothing is stored until it is clear which game the guest continues with.
        var (game, isKnown) = (ChosenGame.None, true);
        if (PlayerFolders.Find(guest) is { } folder)
            game = folder == App.Current.Settings.Player ? ChosenGame.Open : ChosenGame.Own;
        else
            yield return Complete(ChooseGame(guest!, (chosen, known) => (game, isKnown) = (chosen, known)));
        if (newGuests.Count == newBefore)
            AnalyticsController.Track(new ConnectToFacebook(9, game != ChosenGame.None, refer));
        if (game == ChosenGame.Own)
        {
            yield return Complete(StampPage(null, PawSeconds));
            GameServer.ChangePlayer(guest);
        }
        else if (game == ChosenGame.Open)
            yield return Complete(TakeOpenGame(guest!, isKnown));
        isSigning = false;
        ShowTyped();
        if (game == ChosenGame.None)
        {
            // Somebody else may find the window.
            wordField.Text = "";
            wordField.Focus();
        }
    }

    /// <summary>Finds out which game a guest without a folder on this computer continues with.</summary>
    /// <param name="choose">Receives the game, and whether the server knows the guest. Not called if the guest does not sign in.</param>
    IEnumerator<Wait> ChooseGame(SocialUser guest, Action<ChosenGame, bool> choose)
    {
        var wait = UIMainController.Open<UIWaitBackground>();
        var asking = GameServer.Instance.AskWhetherKnown(guest);
        yield return Wait.Until(() => asking.IsDone || !wait.IsWindowVisible());
        wait.CloseWindow();
        // Not every server knows this question. Without an answer, each guest counts as new, and says themselves whether the game on this computer is theirs.
        if ((asking.Answer is { code: (int)HttpStatusCode.NotFound } ? new() : asking.Result) is not { } answer)
        {
            // Only the server knows whether the guest has a game, or has mistyped the name or the magic word.
            if (asking.Answer is { gameErrorMessage: not "" })
                UILostConnectionPopup.Tell(PopupMessage.TooManySignIns);
            else
                UILostConnectionPopup.Tell(PopupMessage.CheckConnection with { ButtonKey = "Button.OK" });
            yield break;
        }

        // A mistyped word leads to another identity, so new guests write theirs twice before they sign in.
        if (!answer.known && newGuests.Add(guest.Id))
        {
            wordField.Placeholder = Language.Get("GuestBook.Again");
            string textKey = newGuests.Count == 1 ? "GuestBook.WordAgain" : "GuestBook.WordStillNew";
            text.SetText(() => Language.Get(textKey, guest.Name));
            yield break;
        }

        // Even an untouched game may be that of somebody who has signed in at another game server, and has played it elsewhere. The guest's tag is that of the
        // open game if they have signed in to it on another game server.
        if ((Network.User == null && SavesConflictResolver.IsUntouched(StorageController.Instance.data)) || answer.usertag == AppUtils.GetUserTag())
            choose(ChosenGame.Open, answer.known);
        // Servers of earlier builds do not send the game of a guest whom they know, so it may be one that the guest would miss.
        else if (answer.known && (answer.usertag == "" || (answer.game?.state is { } own && SavesConflictResolver.WouldBeMissed(own))))
            choose(ChosenGame.Own, true);
        else
            yield return Complete(AskWhoseGame(guest, answer.known, game => choose(game, answer.known)));
    }

    /// <summary>
    /// Asks whether the open game is the guest's. Guests who have a game of their own must not be asked, because a wrong answer would cost them theirs.
    /// </summary>
    IEnumerator<Wait> AskWhoseGame(SocialUser guest, bool isKnown, Action<ChosenGame> choose)
    {
        if (!GameServer.CanStore())
            yield break;
        bool? isTheirs = null;
        string text = Language.Get("GuestBook.WhoseText", StorageController.Progress.HighestLevel, Language.FormatNumber(GameController.Instance.GetCoins()));
        // The title names the guest, because they may have left, and the next person at the computer could take the question for their own.
        yield return Complete(Ask(guest.Name, text, "GuestBook.OwnGame", "GuestBook.NewGame", said => isTheirs = said));
        if (isTheirs == true && isKnown)
        {
            var taking = GameServer.Instance.TakeIdentity(guest);
            yield return Wait.For(taking);
            if (taking.Answer!.Status != GameServerResponseStatus.Ok)
            {
                UILostConnectionPopup.Tell(PopupMessage.CheckConnection with { ButtonKey = "Button.OK" });
                yield break;
            }
        }
        if (isTheirs != null)
            choose(isTheirs == true ? ChosenGame.Open : ChosenGame.Own);
    }

    /// <param name="answer">Not called if the player closes the question, or if another one replaces it.</param>
    static IEnumerator<Wait> Ask(string title, string text, string yesKey, string noKey, Action<bool> answer)
    {
        var question = new AlertPopupParameters
        {
            TitleText = title,
            DescriptionText = text,
            ButtonAcceptText = Language.Get(yesKey),
            ButtonDeniedText = Language.Get(noKey),
        };
        UIAlertWindowPopup.Ask(question, said =>
        {
            if (said.CallbackType is PopupCallbackType.Accepted or PopupCallbackType.Denied)
                answer(said.CallbackType == PopupCallbackType.Accepted);
        });
        yield return Wait.Until(static () => !UIMainController.Window<UIAlertWindowPopup>().IsWindowVisible());
    }

    /// <summary>Signs the guest in. The open game is theirs from then on.</summary>
    /// <param name="isKnown">Whether the guest has signed in before, on this computer or another one.</param>
    IEnumerator<Wait> TakeOpenGame(SocialUser guest, bool isKnown)
    {
        GameServer.SignIn(guest);
        // Records the present for signing in, in the same frame as the identity. Players who are known get none here, because they may have received it before.
        var reward = isKnown ? null : RecordPresent();
        // What disappears keeps its place, so that the window does not change its size while the player looks at it.
        present.Opacity = reward != null ? 1 : 0;
        if (isKnown)
        {
            text.Opacity = 0;
            UIInformationWindowPopup.Tell("GuestBook.WelcomeBack", guest.Name);
        }
        yield return Wait.For(GameServer.Instance.FindSaveAfterSignIn(InvokeHelper.Instance.Run(StampPage(reward, isKnown ? WelcomeSeconds : PawSeconds))));
        CloseWindow();
        if (!GameServer.Instance.IsOnline && ResourceManager.GetGeneralSettings().IsServerShared)
            UIInformationWindowPopup.Tell("GuestBook.Offline");
    }

    // Completes a step of the sign-in even if the player closes the window.
    static Wait Complete(IEnumerator<Wait> step) => Wait.For(InvokeHelper.Instance.Run(step));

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
        var reward = GameController.Instance.AddPendingReward(Goods.Coins, PresentCoins);
        AnalyticsController.Track(new CoinsReceived(PresentCoins, "facebook", "bonus"));
        return reward;
    }

    /// <summary>The game with which a guest continues.</summary>
    enum ChosenGame
    {
        /// <summary>None, because the guest does not sign in.</summary>
        None,

        /// <summary>The one that is open.</summary>
        Open,

        /// <summary>Their own one in another folder. It may be new.</summary>
        Own,
    }
}
