/*
 * Plays the exchange of invitation codes from the popup through the server to the gifts of both
 * players. Start keeps a save folder for each computer name, so the same name continues a player
 * and a new name brings another. The games run one after another and share static state such as
 * AppUtils and the clipboard, so a test copies what it needs from one game before it starts the
 * next. OpenClaim and Enter work the popup, and the tests then wait for a message, a gift or a
 * saved flag, because the response comes later.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class InvitingTests : OnlineGameTest
{
    GameHost Start(string computer)
    {
        var game = GameHost.StartOnMap(Path.Combine(folder, computer), prepare: () => UseServer());
        // The tests use the tag as the invitation code, and it is empty until the login has
        // succeeded.
        game.WaitFor(() => AppUtils.GetUserTag() != "" && GameServer.Instance.IsOnline);
        return game;
    }

    static void OpenClaim(GameHost game)
    {
        UIMainController.Open<UIInviteFriendsWithCodePopup>();
        game.Step(1.5f).Tap("invite.yours").Step(.3f);
    }

    /// <summary>Another player enters the player's invitation code. Returns the other player's tag.</summary>
    string Invite()
    {
        // The guest needs no game of its own: it logs in and posts straight to the server. Result
        // and Wait block, so the server has answered the claim when the tag is returned.
        var guest = LogIn("guest").Result;
        Post("invite.claimreward", $$"""{"inviteUseId":"{{AppUtils.GetUserTag()}}"}""", guest.Session).Wait();
        return guest.Tag;
    }

    static void Enter(GameHost game, string code)
    {
        // Sets the text directly, so spaces and case reach the game exactly as given. The response
        // is not awaited here; callers must wait for its effect.
        game.Find<KitField>("Code").Text = code;
        game.Tap("invite.claim");
    }

    [Fact]
    public void Invalid_invitation_codes_show_the_reason_and_a_valid_one_rewards_both_players()
    {
        string inviter;
        using (var first = Start("first"))
            inviter = AppUtils.GetUserTag();
        using (var game = Start("second"))
        {
            OpenClaim(game);
            (string, PopupMessage)[] invalid =
            [
                (" ", PopupMessage.EmptyCode),
                ($"#{AppUtils.GetUserTag().ToLowerInvariant()} ", PopupMessage.UserSelf),
                ("NOBODY", PopupMessage.UserInvalid),
            ];
            // A lone space counts as empty, and the player's own tag is recognised despite the #,
            // lower case and trailing space. The window stays usable after a refusal, so the next
            // code goes into the same field.
            foreach (var (code, message) in invalid)
            {
                Enter(game, code);
                game.WaitFor(() => game.IsOpen("LostConnection"));
                game.Step(1);
                Assert.Contains(game.Window("LostConnection")!.GetAllInChildren<Caption>(), caption => caption.Key == message.TextKey);
                game.Tap("Accept").Step(1);
                // A refused code must not use up the player's one chance to enter a code.
                Assert.False(StorageController.Progress.EverInputInviteCode);
            }
            int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
            Enter(game, $" {inviter.ToLowerInvariant()}");
            game.WaitFor(() => game.IsOpen("OpenGiftBoxPopup"));
            Assert.Equal(carrots + 20, GameHost.Owned(SoftCurrencyType.Carrot));
            Assert.False(game.IsOpen("InviteFriendsWithCodePopup"));
            // The inviting player gets their gift only after the new one has reached level 3.
            StorageController.Progress.Level = StorageController.Progress.HighestLevel = 3;
            StorageController.Instance.SaveAll();
            OwnProfile.Instance.Rename("Zoë");
            // The first player's game learns of the level and the new name only through the
            // server, so both must have arrived there before this game ends.
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            Assert.Empty(game.Errors);
        }
        // No second code can be entered, even after a restart. The inviting player gets the same gift and is told who has come.
        using (var game = Start("second"))
        {
            UIMainController.Open<UIInviteFriendsWithCodePopup>();
            Assert.Null(game.Step(1.5f).Find("invite.yours"));
            // Shows that the popup did open, so the missing button above means that entering is
            // closed.
            Assert.NotNull(game.Find("invite.copy"));
        }
        using (var game = Start("first"))
        {
            game.WaitFor(() => GameHost.Owned(SoftCurrencyType.Carrot) == 70);
            // The caption contains the new name, so this also proves that the renaming reached the
            // other player.
            game.WaitFor(() =>
                App.Root.GetAllInChildren<Caption>().Exists(static caption => caption.IsActiveInTree && caption.Text == Language.Get("invite.gift.From", "Zoë"))
            );
        }
    }

    [Fact]
    public void Pasting_an_invitation_in_any_language_enters_only_its_code()
    {
        string inviter,
            invitation;
        using (var first = Start("first"))
        {
            // With German words around the code, finding it cannot depend on English text.
            Language.SwitchLanguage(LanguageCode.DE);
            WebPages.SetAll();
            inviter = AppUtils.GetUserTag();
            UIMainController.Open<UIInviteFriendsWithCodePopup>();
            first.Step(1.5f).Tap("invite.copy");
            invitation = App.Clipboard.Text;
        }
        using var game = Start("second");
        OpenClaim(game);
        // The field needs the focus, or the key presses below would not reach it.
        game.Tap("Code");
        // The whole text, or only the line with the code.
        foreach (string words in (string[])[invitation, invitation.Split('\n')[1]])
        {
            App.Clipboard.Text = words;
            // Selecting everything first lets the second paste replace the code left by the first.
            game.Press(Key.SelectAll).Press(Key.Paste);
            Assert.Equal(inviter, game.Find<KitField>("Code").Text);
        }
    }

    [Fact]
    public void Entering_the_code_of_a_player_you_have_invited_shows_a_message()
    {
        using var game = Start("host");
        // The guest has already used this player's code, so entering the guest's code would make
        // the two invite each other.
        string guest = Invite();
        OpenClaim(game);
        Enter(game, guest);
        game.WaitFor(() => game.IsOpen("LostConnection"));
        Assert.Contains(game.Window("LostConnection")!.GetAllInChildren<Caption>(), caption => caption.Key == PopupMessage.UserOwnGuest.TextKey);
    }

    [Fact]
    public void Closing_the_window_before_the_response_does_not_lose_the_invitation_gift()
    {
        using var game = Start("only");
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        OpenClaim(game);
        Enter(game, "MAPLE");
        // Closes the window without waiting for the response, so the gift has to be credited
        // without the window that sent the request.
        UIMainController.Window<UIInviteFriendsWithCodePopup>().CloseWindow();
        game.WaitFor(() => StorageController.Progress.EverInputInviteCode);
        game.WaitFor(() => GameHost.Owned(SoftCurrencyType.Carrot) == carrots + 20);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Without_a_shared_server_no_invitation_code_can_be_entered()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UIInviteFriendsWithCodePopup>();
        Assert.Null(game.Step(1.5f).Find("invite.yours"));
        game.Tap("invite.copy");
        // Without a server there may be no code to insert, but the placeholder must still not show
        // up in the copied text.
        Assert.DoesNotContain("{0}", App.Clipboard.Text);
    }
}
