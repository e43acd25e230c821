using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>A player's profile: picture, clan and progress. On their own profile, players can change their name.</summary>
public sealed partial class UIUserProfilePopup : UIPopupWindow
{
    /// <summary>The server's error code for a player who no longer exists.</summary>
    const int NoSuchPlayer = 103;

    /// <summary>Seconds in which the local player's picture appears beside that of a new friend.</summary>
    const float MeetSeconds = .5f;

    FriendInfoS player = new();

    /// <summary>The last request to add or remove a friend.</summary>
    IPending? friendRequest;

    public UIUserProfilePopup() =>
        portrait = new()
        {
            Name = "Portrait",
            Anchor = Anchor.Top,
            Y = FaceY,
            Size = new(FaceSide),
            Children = [face, pencil],
            WhenClicked = () => UIMainController.Open<UIFacesPopup>(),
        };

    static OwnProfile Own => OwnProfile.Instance;

    bool IsOwn => player.usertag == Own.Profile.usertag;

    /// <summary>Opens the profile at once with the data that the caller has, for example from a list. The rest appears when it has been loaded.</summary>
    public static void Open(FriendInfoS player)
    {
        var page = UIMainController.Window<UIUserProfilePopup>();
        page.Show(player);
        page.OpenWindow();
        page.Load();
    }

    public static void OpenOwn() => Open(Own.Profile);

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var own = Own;
        own.Changed += Refresh;
        WhenDestroyed(() => own.Changed -= Refresh);
    }

    // Called when the local player's profile or clan has changed: they may have chosen another name, or left the clan that their profile shows.
    void Refresh()
    {
        if (IsWindowVisible() && IsOwn)
            Show(Own.Profile);
    }

    void Load()
    {
        // Stops waiting for earlier requests: an answer about another player would replace this profile, and answers about friendships are no longer needed.
        StopRoutines();
        befriend.Interactable = unfriend.Interactable = true;
        Run(Fetch());
    }

    IEnumerator<Wait> Fetch()
    {
        // Waits for the last request to add or remove a friend. Until the server has processed it, the profile would offer the same change again.
        if (friendRequest != null)
            yield return Wait.For(friendRequest);
        var asking = GameServer.Instance.RequestUserProfile(player.usertag);
        yield return Wait.For(asking);
        if (asking.Result is { } profile)
            Show(profile);
        else if (asking.Answer!.code == NoSuchPlayer)
            cover.ShowMessage("Profile.Gone", "icons/exit");
        else if (player is not UserProfileS)
            // Does not call Load: that would drop the answer to anything else that the player has asked for here, such as removing a clan member.
            cover.ShowNoConnection(() => Run(Fetch()));
    }

    void Show(FriendInfoS shown)
    {
        player = shown;
        var profile = shown as UserProfileS;
        face.Show(shown);
        portrait.Touchable = pencil.Active = UIFacesPopup.CanChangeFaceOf(shown);
        panel.Ribbon.ShowName(shown.DisplayName);
        // Unknown facts are left out, because letters and chats contain less about a player than rankings.
        string[] all =
        [
            shown.level > 0 ? Language.Get("HUD.Level", shown.level) : "",
            profile == null ? "" : Language.GetCountryFullName(profile.country),
            shown.usertag == "" ? "" : $"#{shown.usertag}",
        ];
        facts.Text = string.Join("  ·  ", all.Where(static fact => fact != ""));

        (clan as IView<FriendInfoS>)?.Show(shown);
        ribbons.Active = ownButtons.Active = IsOwn;
        friendship.Active = !IsOwn;
        befriend.Active = profile is { IsFriend: false };
        unfriend.Active = me.Active = !IsOwn && profile is { IsFriend: true };
        details.Active = profile != null;
        if (profile != null)
            ShowDetails(profile);
        else
            cover.ShowWaiting();
    }

    void ShowDetails(UserProfileS profile)
    {
        cover.Active = false;
        int levels = ResourceManager.GetGameSettings().LevelCount;
        stars.Text = OutOf(profile.totalstars, levels * 3);
        threeStars.Text = OutOf(profile.tristarwins, levels);
        wins.Text = Language.FormatNumber(profile.totalwins);
        score.Text = Language.FormatNumber(profile.totalscore);
        cup.Show(profile.startourrank);
        bestCup.Show(profile.beststrank);
    }

    // If the number of levels is unlimited, there is no maximum to show.
    static string OutOf(long amount, int max) => max > 0 ? $"{Language.FormatNumber(amount)}/{Language.FormatNumber(max)}" : Language.FormatNumber(amount);

    void AskToUnfriend()
    {
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("Profile.Part"),
            DescriptionText = Language.Get("Profile.PartText", player.DisplayName),
            TemplateType = 1,
        };
        UIAlertWindowPopup.Ask(question, answer =>
        {
            if (answer.CallbackType == PopupCallbackType.Accepted)
                Run(Befriend(isFriend: false));
        });
    }

    IEnumerator<Wait> Befriend(bool isFriend)
    {
        befriend.Interactable = unfriend.Interactable = false;
        var profile = (UserProfileS)player;
        var asking = GameServer.Instance.FollowSomeone(profile.usertag, isFriend);
        friendRequest = asking;
        yield return Wait.For(asking);
        befriend.Interactable = unfriend.Interactable = true;
        if (asking.Answer!.Status != GameServerResponseStatus.Ok)
        {
            UILostConnectionPopup.OfferRetry(this, () => Befriend(isFriend));
            yield break;
        }
        profile.IsFriend = isFriend;
        Show(profile);
        if (!isFriend)
        {
            UIInformationWindowPopup.Tell("Profile.Parted", profile.DisplayName);
            yield break;
        }
        AudioManager.PlayUISound("finishsth");
        me.ScaleFrom(0, MeetSeconds).Ease(Ease.OutBack);
        face.ScaleFrom(1.12f, MeetSeconds).Ease(Ease.OutBounce);
        face.Add(Sparkle.StarBurst());
        UIInformationWindowPopup.Tell(profile.HasMeAsFriend ? "Profile.Friends" : "Profile.Asked", profile.DisplayName);
    }
}
