using System.Text.Json.Nodes;
using Hopreel.Phone;

namespace Hopreel.Game.Net;

// Signing in and out: whose game is open on this computer. Each player has a folder of their own, see PlayerFolders. The window in
// which players sign in, UIGuestBookPopup, finds out which game they continue with:
//
//     Game                            What happens
//     their own, in another folder    ChangePlayer: the run ends, and the next one opens that folder
//     the one that is open            SignIn: the game gets their name
//                                     FindSaveAfterSignIn: the game logs in with the name, and loads the save that the server may have of them
partial class GameServer
{
    /// <summary>
    /// The animation that a player who has just signed in sees while the game finds out whether the server has a save of theirs. Null if no player is waiting
    /// for that. Setting it to null ends their wait.
    /// </summary>
    IPending? signInAnimation;

    /// <summary>
    /// The player's identity in the social network. Null if they have not signed in. Also null if the game server is on another computer and they have not
    /// signed in there, because its operator must not learn the identity then.
    /// </summary>
    public static SocialUser? SignedInUser => Device.SocialNetwork.User is { } user && LocalStorage.Instance.MayShareIdentity(user.Id) ? user : null;

    /// <summary>Signs the player in. The game that is open is theirs from then on.</summary>
    public static void SignIn(SocialUser user)
    {
        Device.SocialNetwork.LogIn(user);
        LocalStorage.Instance.RecordSignIn(user.Id);
        // Must be on the disk before the server learns the name. If a power loss took it from the game, the server would take the game for a copy.
        ProtectedStore.Flush();
    }

    /// <summary>
    /// Returns an action that lets a player who begins a new game in the next run keep the present language and sound. They need not accept the terms again.
    /// </summary>
    public static Action CopySettings() => Preferences.Copy([Terms.AcceptedKey, Language.LastLanguageKey, .. AudioManager.SwitchKeys]);

    /// <summary>
    /// Whether the open game can be stored. If the disk is full, tells the player, who can neither leave the game nor give it their name then, because what has
    /// no space on the disk would be lost. A save that could not be read is never stored anyway, so it stops nobody.
    /// </summary>
    public static bool CanStore()
    {
        StorageController.Instance.SaveAll();
        if (LocalStorage.Instance.Flush() || LocalStorage.Instance.IsUnreadable)
            return true;
        UILostConnectionPopup.Tell(PopupMessage.DiskFullTooltip);
        return false;
    }

    /// <summary>Begins again in the player's own folder on this computer, where they are signed in.</summary>
    /// <param name="player">Null for the game without a name.</param>
    public static void ChangePlayer(SocialUser? player)
    {
        if (!CanStore())
            return;
        var keepSettings = CopySettings();
        PlayerFolders.Open(player, () =>
        {
            // Players who have played here before have settings of their own. A folder alone does not tell: a crash may have left an empty one.
            if (!Terms.AreAccepted)
                keepSettings();
            if (player != null)
                SignIn(player);
        });
    }

    /// <summary>Signs the player out if they confirm it, because only their magic word (password) opens their game again.</summary>
    public static void AskToSignOut()
    {
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("accsettings.logout.title"),
            TemplateType = 1,
            ButtonAcceptText = Language.Get("GuestBook.LogOut"),
            DescriptionText = Language.Get("accsettings.logout.desc", SignedInUser!.Name),
        };
        UIAlertWindowPopup.Ask(question, static answer =>
        {
            if (answer.CallbackType != PopupCallbackType.Accepted)
                return;
            AnalyticsController.Track(new DisconnectFacebook());
            ChangePlayer(null);
        });
    }

    /// <summary>Makes an identity lead to the game that is open, in place of the one to which it has led until now.</summary>
    public GameServerRequest<object> TakeIdentity(SocialUser user) =>
        GameServerAPI.Post<object>(
            "link.service",
            new JsonObject
            {
                ["service"] = "facebook",
                ["token"] = user.Token,
                ["nameless"] = !hasToldName,
            },
            $"Bearer {LocalStorage.Instance.GetGameToken()}"
        );

    /// <summary>
    /// Keeps a player who has just signed in waiting until the game has loaded the save that the server has of them, or until they close the waiting window.
    /// </summary>
    /// <param name="animation">The animation that the player sees before the waiting window.</param>
    public Routine FindSaveAfterSignIn(IPending animation) => Run(WaitForSave(animation));

    IEnumerator<Wait> WaitForSave(IPending animation)
    {
        if (!HasServer)
            yield break;
        signInAnimation = animation;
        isLoginWanted = true;
        yield return Wait.For(animation);
        var wait = UIMainController.Open<UIWaitBackground>();
        yield return Wait.Until(() => signInAnimation == null || !wait.IsWindowVisible() || (!HasUserChanged && loginsEnded == loginsBegun));
        signInAnimation = null;
        wait.CloseWindow();
    }
}
