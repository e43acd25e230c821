using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>The rankings of this month: players and clans, in the world and in the player's country, and the player's friends.</summary>
public sealed class UILeaderboardPopup : UIPopupWindow
{
    const float ListHeight = 840,
        FriendsGap = 14,
        FriendsHeight = ListHeight - KitSearch.RowHeight - 106 - 2 * FriendsGap;
    const float TabWidth = 150,
        IconSide = 76,
        MarkSide = 46;

    /// <summary>The panel is this much higher than usual, so that the raised tab at the bottom does not cover its edge.</summary>
    const float RoomForTab = 22;

    readonly KitTabs tabs = new(TabWidth, ListHeight);
    readonly Caption headline = new("", Styles.Body with { Size = 36 }) { Width = PopupPanel.ContentWidth, Height = 50 };

    // This button is shown to players who have no friends and have not signed the guest book (the game's own accounts), because they get neighbours (simulated
    // players) as their first friends when they sign it.
    readonly KitSmallButton signIn = new(ButtonColour.Green, "SettingsWindow.FBLogIn", 400) { WhenClicked = () => UIMainController.Open<UIGuestBookPopup>() };
    readonly KitSmallButton lives = new(ButtonColour.Green, "Inbox.ForFriends", 400) { WhenClicked = UIInboxPopup.OpenFriends };
    readonly KitSearch search = new("Ranks.Search");
    readonly WinnersStand stand = new();
    Action? markListsOutdated;

    /// <summary>Null until the server has answered.</summary>
    bool? hasFriends;

    static GameServer Server => GameServer.Instance;

    static UserProfileS Me => OwnProfile.Instance.Profile;

    static ISOCountryCode Country => (ISOCountryCode)Me.country;

    // The country whose clans are shown: that of the player's clan or, without a clan, the player's own. If it is unknown, the largest country is used: the
    // United States.
    static ISOCountryCode ClansCountry =>
        (ISOCountryCode)(OwnProfile.Instance.Clan?.location ?? Me.country) is not ISOCountryCode.XX and var country ? country : ISOCountryCode.US;

    public override void OpenWindow()
    {
        stand.Clear();
        search.Clear();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        var first = AddTab(
            "World",
            "icons/profile",
            "icons/language",
            () => Language.Get("Ranks.World"),
            CreatePlayerList(() => Server.RequestPersonalRankList(ListType.PersonalRankMonthGlobal))
        );
        AddTab(
            "Country",
            "icons/profile",
            "icons/map",
            () => Language.Get("Ranks.Country", Language.GetCountryFullName((int)Country)),
            CreatePlayerList(() => Server.RequestPersonalRankList(ListType.PersonalRankMonthCountry))
        );
        AddTab(
            "Clans",
            "icons/clan",
            "icons/language",
            () => Language.Get("Ranks.Clans"),
            CreateClanList(() => Server.RequestClanRankList(ListType.ClanRankMonthGlobal))
        );
        AddTab(
            "ClansOfCountry",
            "icons/clan",
            "icons/map",
            () => Language.Get("Ranks.ClansOfCountry", Language.GetCountryFullName((int)ClansCountry)),
            CreateClanList(() => Server.RequestClanRankList(ListType.ClanRankMonthCountry, ClansCountry))
        );
        var friends = CreatePlayerList(AskForFriends, FriendsHeight, answer => search.SearchText == "" ? GetFriendsRanking(answer) : answer.Unranked);
        bool isShared = ResourceManager.GetGeneralSettings().IsServerShared;
        search.Changed += wanted =>
        {
            friends.EmptyMessage = (
                wanted != "" ? "Ranks.NobodyFound"
                : isShared ? "invite.friends"
                : "Ranks.NoFriends",
                "icons/friends"
            );
            headline.OnLanguageSwitch();
            friends.Request();
        };
        AddTab(
            "Friends",
            "icons/friends",
            "",
            () => Language.Get(search.SearchText == "" ? "Ranks.Friends" : "Ranks.Found"),
            new Column(FriendsGap)
            {
                Children =
                [
                    search,
                    friends,
                    new Row(24)
                    {
                        Children =
                        [
                            new KitSmallButton(ButtonColour.Orange, "SettingsWindow.Invite", 300)
                            {
                                WhenClicked = () => UIMainController.Open<UIInviteFriendsWithCodePopup>(),
                            },
                            // Keeps the place of these two, so that the other button does not move when one of them appears.
                            new SceneObject { Size = lives.Size, Children = [signIn, lives] },
                        ],
                    },
                ],
            }
        );
        first.IsOn = true;

        var head = new Column(-4) { Children = [headline, new Caption("Ranks.Points", Styles.Small) { Width = PopupPanel.ContentWidth, Height = 44 }] };
        var panel = new PopupPanel("HUD.Tab.Leaderboard")
        {
            Gap = 18,
            Padding = new(80, 62, 80, 70),
            Children = [head, tabs.Pages],
        };
        panel.PutBehind(stand, WinnersStand.BottomY);
        panel.Y += RoomForTab;
        panel.Frame.Add(tabs);
        Show(panel);
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var me = OwnProfile.Instance;
        // All lists are outdated when the player has another name, other friends, or another clan. The headline may name another country then.
        me.Changed += Update;
        WhenDestroyed(() => me.Changed -= Update);

        void Update()
        {
            headline.OnLanguageSwitch();
            markListsOutdated.Raise();
        }
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        bool isSignedIn = GameServer.SignedInUser != null;
        signIn.Active = !isSignedIn && hasFriends == false;
        lives.Active = isSignedIn || hasFriends == true;
    }

    // Requests the player's friends or, if the player has typed a search text, the players who match it.
    GameServerRequest<FriendList> AskForFriends() =>
        Server.RequestPersonalRankList(search.SearchText == "" ? ListType.Friends : ListType.PlayerSearching, search.SearchText);

    // Returns the ranking of the player and their friends. It is empty if the player has no friends.
    List<Ranked<FriendInfoS>> GetFriendsRanking(FriendList answer)
    {
        hasFriends = answer.arrfriendinfo.Count > 1;
        return hasFriends == true ? answer.Ranking : [];
    }

    /// <param name="mark">A small picture at the upper right of the icon.</param>
    KitTab AddTab(string name, string icon, string mark, Func<string> title, SceneObject list)
    {
        var tab = tabs.Add("", list);
        tab.Name = name;
        tab.Add(new KitIcon(icon, IconSide));
        if (mark != "")
            tab.Add(new KitIcon(mark, MarkSide) { X = IconSide / 2, Y = -IconSide / 4 });
        tab.Changed += isOn =>
        {
            if (!isOn)
                return;
            headline.SetText(title);
            stand.Clear();
        };
        return tab;
    }

    RequestedList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>> CreatePlayerList(
        Func<GameServerRequest<FriendList>> sendRequest,
        float height = ListHeight,
        Func<FriendList, List<Ranked<FriendInfoS>>>? getRanking = null
    ) =>
        CreateList<UIGlobalRankPlayerItem, FriendInfoS, FriendList>(
            sendRequest,
            getRanking ?? (static answer => answer.Ranking),
            player => player.IsMe,
            stand.Show,
            height
        );

    SceneObject CreateClanList(Func<GameServerRequest<ClanList>> sendRequest) =>
        CreateList<UIGlobalRankClanItem, ClanInfoS, ClanList>(
            sendRequest,
            answer => [.. answer.arrclaninfo.Select((clan, place) => new Ranked<ClanInfoS>(place, clan))],
            clan => clan.IsMine,
            stand.Show
        );

    /// <param name="showWinners">Shows the first three on the winners' stand.</param>
    RequestedList<TRow, Ranked<TParticipant>> CreateList<TRow, TParticipant, TAnswer>(
        Func<GameServerRequest<TAnswer>> sendRequest,
        Func<TAnswer, List<Ranked<TParticipant>>> getRanking,
        Func<TParticipant, bool> isOwn,
        Action<IEnumerable<TParticipant>> showWinners,
        float height = ListHeight
    )
        where TRow : SceneObject, IView<Ranked<TParticipant>>, new()
        where TAnswer : class
    {
        var list = new RequestedList<TRow, Ranked<TParticipant>>(PopupPanel.ContentWidth, height)
        {
            KeepsUpdating = true,
            EmptyMessage = ("Ranks.Empty", "icons/leaderboard"),
        };
        list.Rows.StartsAt = rows => rows.Index().FirstOrDefault(row => isOwn(row.Item.Participant)).Index;
        list.Request(sendRequest, answer =>
        {
            var ranking = getRanking(answer);
            showWinners(ranking.Where(static row => row.Place >= 0).Select(static row => row.Participant));
            return ranking;
        });
        markListsOutdated += list.MarkOutdated;
        return list;
    }
}
