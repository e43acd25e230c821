using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>A player's page: his face, his clan, and how far he has come. On his own he changes his name.</summary>
public sealed partial class UIUserProfilePopup : UIPopupWindow
{
    /// <summary>The server's code for somebody who has left the fair for good.</summary>
    const int NoSuchPlayer = 103;

    /// <summary>Seconds in which the player comes up beside a new friend.</summary>
    const float Meeting = .5f;

    FriendInfoS player = new();

    /// <summary>What the player has last said about a friendship.</summary>
    IPending? decision;

    public UIUserProfilePopup() => portrait = new()
    {
        Name = "Portrait", Anchor = Anchor.Top, Y = FaceY, Size = new(FaceSide), Children = [face, pencil], WhenClicked = () => UIMainController.Open<UIFacesPopup>(),
    };

    static OwnProfile Own => OwnProfile.Instance!;

    bool IsOwn => player.usertag == Own.Profile.usertag;

    /// <summary>What a list knows of him is seen at once, the rest as it comes.</summary>
    public static void Open(FriendInfoS player)
    {
        var page = UIMainController.Window<UIUserProfilePopup>();
        page.Show(player);
        page.OpenWindow();
        page.Ask();
    }

    public static void OpenOwn() => Open(Own.Profile);

    void Ask()
    {
        // An answer about somebody else would take his place, and nobody waits for one to a friendship any more.
        StopRoutines();
        friendship.Interactable = true;
        Run(Fetch());
    }

    IEnumerator<Wait> Fetch()
    {
        // Before it is heard, his page would offer the same once more.
        if (decision != null) yield return Wait.For(decision);
        var asking = GameServer.Instance!.RequestUserProfile(player.usertag);
        yield return Wait.For(asking);
        if (asking.Result is { } profile) Show(profile);
        else if (asking.Answer!.code == NoSuchPlayer) cover.Tell("Profile.Gone", "icons/exit");
        else if (player is not UserProfileS) cover.TellNoConnection(Ask);
    }

    void Show(FriendInfoS shown)
    {
        player = shown;
        var profile = shown as UserProfileS;
        face.Show(shown);
        portrait.Touchable = pencil.Active = UIFacesPopup.IsFor(shown);
        panel.Ribbon.ShowName(shown.Called);
        // A letter or a chat knows less of him than a ranking.
        facts.Text = string.Join("  ·  ", ((string[])
        [
            shown.level > 0 ? Language.Get("HUD.Level", shown.level) : "", profile == null ? "" : Language.GetCountryFullName(profile.country),
            shown.usertag == "" ? "" : $"#{shown.usertag}",
        ]).Where(static fact => fact != ""));

        (clan as IView<FriendInfoS>)?.Show(shown);
        ribbons.Active = ownButtons.Active = IsOwn;
        friendship.Active = !IsOwn;
        befriend.Active = profile is { IsFriend: false };
        part.Active = me.Active = !IsOwn && profile is { IsFriend: true };
        details.Active = profile != null;
        if (profile != null) ShowDetails(profile);
        else cover.Wait();
    }

    void ShowDetails(UserProfileS profile)
    {
        cover.Active = false;
        int levels = ResourceManager.GetGameSettings().LevelCount;
        stars.Text = OutOf(profile.totalstars, levels * 3);
        threeStars.Text = OutOf(profile.tristarwins, levels);
        wins.Text = Language.Number(profile.totalwins);
        score.Text = Language.Number(profile.totalscore);
        cup.Show(profile.startourrank);
        bestCup.Show(profile.beststrank);
    }

    // Where levels never end there is nothing to compare with.
    static string OutOf(long amount, int most) => most > 0 ? $"{Language.Number(amount)}/{Language.Number(most)}" : Language.Number(amount);

    void Rename() => UIUserInputWindow.AskForNick(() =>
    {
        StopRoutines();
        Show(Own.Profile);
    });

    void AskToPart()
    {
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("Profile.Part"), DescriptionText = Language.Get("Profile.PartText", player.Called), TemplateType = 1,
        };
        UIAlertWindowPopup.Ask(question, answer => { if (answer.CallbackType == PopupCallbackType.Accepted) Run(Befriend(isFriend: false)); });
    }

    IEnumerator<Wait> Befriend(bool isFriend)
    {
        friendship.Interactable = false;
        var profile = (UserProfileS)player;
        var asking = GameServer.Instance!.FollowSomeone(profile.usertag, isFriend);
        decision = asking;
        yield return Wait.For(asking);
        friendship.Interactable = true;
        if (asking.Result == null)
        {
            UILostConnectionPopup.OfferAgain(this, () => Befriend(isFriend));
            yield break;
        }
        profile.IsFriend = isFriend;
        Show(profile);
        if (!isFriend) yield break;
        AudioManager.PlayUISound("finishsth");
        me.ScaleFrom(0, Meeting).Ease(Ease.OutBack);
        face.ScaleFrom(1.12f, Meeting).Ease(Ease.OutBounce);
        face.Add(Sparkle.StarBurst());
        UIInformationWindowPopup.Tell(profile.HearsPlayer ? "Profile.Friends" : "Profile.Asked", profile.Called);
    }
}
