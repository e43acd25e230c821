using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

/// <summary>
/// The player's inbox, with lives, gifts and letters. The second tab shows the friends to whom the player can send lives, or whom they can ask for one.
/// </summary>
public sealed class UIInboxPopup : UIPopupWindow
{
    const float PanelTop = 270,
        MinListHeight = 126,
        ListHeight = 740,
        SignY = 372,
        TabWidth = 236,
        TabsX = -205,
        BoxX = 264,
        BoxScale = .86f,
        ButtonWidth = 350,
        ButtonHeight = 106;

    const float FitSeconds = .5f;

    /// <summary>All pieces of one kind of gift start flying to their counter within this many seconds.</summary>
    const float LaunchSeconds = .5f;

    readonly KitTabs tabs = new(TabWidth, MinListHeight) { X = TabsX };
    readonly RequestedList<UIRequestItem, RequestInfo> messageList = new(PopupPanel.ContentWidth, ListHeight)
    {
        Name = "Post",
        Anchor = Anchor.Fill,
        EmptyMessage = ("Inbox.Empty", "icons/inbox"),
    };
    readonly RequestedList<FriendItem, FriendInfoS> friends = new(PopupPanel.ContentWidth, ListHeight)
    {
        Name = "Friends",
        Anchor = Anchor.Fill,
        KeepsUpdating = true,
        EmptyMessage = (ResourceManager.GetGeneralSettings().IsServerShared ? "invite.friends" : "Inbox.NoFriends", "icons/friends"),
    };
    readonly KitSmallButton takeAll = new(ButtonColour.Green, "Inbox.TakeAll", ButtonWidth);
    readonly KitSmallButton askAll = new(ButtonColour.Blue, "Inbox.AskAll", ButtonWidth),
        sendAll = new(ButtonColour.Green, "Inbox.SendAll", ButtonWidth);
    readonly KitSmallButton signIn = new(ButtonColour.Blue, "SettingsWindow.FBLogIn", ButtonWidth),
        invite = new(ButtonColour.Orange, "SettingsWindow.Invite", ButtonWidth);
    readonly Postbox box = new()
    {
        Anchor = Anchor.Top,
        Pivot = new(.5f, 0),
        X = BoxX,
        Y = -6,
        Scale = BoxScale,
    };
    readonly SceneObject buttons = new("Buttons") { Width = PopupPanel.ContentWidth, Height = ButtonHeight };
    List<FriendInfoS> knownFriends = [];
    Spring height = new(MinListHeight);
    KitTab friendsTab = null!,
        postTab = null!;

    static MessagesManager Messages => MessagesManager.Instance;

    public override void OpenWindow()
    {
        postTab.IsOn = true;
        height = new(MinListHeight);
        base.OpenWindow();
    }

    /// <summary>Opens the inbox at the tab with the friends.</summary>
    public static void OpenFriends() => UIMainController.Open<UIInboxPopup>().friendsTab.IsOn = true;

    /// <summary>Takes a message, or opens it if it is a letter.</summary>
    public void Take(RequestInfo entry, SceneObject row)
    {
        if (entry.Letter is { } letter)
        {
            if (entry.IsInSave)
                MailManager.Instance.Open(letter.Key);
            else
                Messages.Take([entry], rewards => UIMailPopup.Open(letter, rewards));
            return;
        }
        if (entry.Type == RequestInfo.RequestType.FriendListAskMeForHelp)
            ShowLife(row, box);
        Take([entry], row.WorldPosition);
    }

    /// <summary>Shows a life that flies to another player.</summary>
    public void ShowLife(SceneObject from, SceneObject to) =>
        Flight.Of(Goods.Hearts, 1).Launch(UIGameWindow.Instance!.TopContainerForFlyingTrans, from.WorldPosition, to, box.HopAndChirp);

    protected internal override void Layout()
    {
        postTab = tabs.Add("Inbox.Post", messageList);
        friendsTab = tabs.Add("Inbox.Friends", friends);
        postTab.IsOn = true;
        messageList.Request(() => Messages.Fetch(), entries => entries);
        friends.Request(
            () =>
            {
                Messages.LoadSentToday();
                return GameServer.Instance.RequestTavFriendList();
            },
            answer => knownFriends = answer.arrfriendinfo
        );

        takeAll.Clicked += () => Take(Messages.Entries.Where(entry => entry.CanTakeWithOthers), box.WorldPosition);
        askAll.Clicked += () => Messages.AskLives(knownFriends.FindAll(static friend => friend.HasMeAsFriend));
        sendAll.Clicked += () => Messages.SendLives(knownFriends);
        signIn.Clicked += () => UIMainController.Open<UIGuestBookPopup>();
        invite.Clicked += () => UIMainController.Open<UIInviteFriendsWithCodePopup>();

        buttons.Add(new Row(24) { Children = [takeAll, askAll, sendAll, signIn, invite] });
        // The panel's upper edge is fixed, so that nothing else moves when messages are taken and the panel becomes shorter.
        var panel = new PopupPanel("Inbox.Title")
        {
            Pivot = new(.5f, 1),
            Y = PanelTop,
            Gap = 18,
            Padding = new(80, 66, 80, 90),
            Children = [tabs.Pages, buttons],
        };
        panel.Ribbon.Y = SignY;
        panel.Frame.Add(box, tabs);
        Show(panel, showsCounters: true);
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var (messages, own) = (Messages, OwnProfile.Instance);
        messages.Changed += RefreshMessages;
        // The list of friends is outdated when the player has added or removed one.
        own.Changed += friends.MarkOutdated;
        WhenDestroyed(() =>
        {
            messages.Changed -= RefreshMessages;
            own.Changed -= friends.MarkOutdated;
        });
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        bool showsMessages = messageList.Active,
            hasFriends = !showsMessages && knownFriends.Count > 0 && friends.Rows.Active;
        takeAll.Active = showsMessages && messageList.Rows.Active && Messages.Entries.Count(entry => entry.CanTakeWithOthers) > 1;
        bool canTake = Messages.Entries.Any(static entry =>
            entry is { HasNoLetter: true, IsRequest: false } && (!entry.IsInSave || RequestsManager.Instance.CountTakeable(entry) > 0)
        );
        takeAll.Word.Key = canTake ? "Inbox.TakeAll" : "Inbox.SendAll";
        askAll.Active = sendAll.Active = hasFriends;
        // Hidden until the server has answered, because the player may have friends.
        invite.Active = !showsMessages && !hasFriends && friends.Rows.Interactable;
        signIn.Active = invite.Active && GameServer.SignedInUser == null;
        askAll.Interactable = knownFriends.Exists(friend => friend.HasMeAsFriend && !Messages.HasSentToday(friend.usertag, isLife: false));
        sendAll.Interactable = knownFriends.Exists(friend => !Messages.HasSentToday(friend.usertag, isLife: true));
        buttons.Active = takeAll.Active || !showsMessages;
        box.HasPost = Messages.Count > 0;
        float whole = Math.Clamp(showsMessages ? messageList.FullHeight : friends.FullHeight, MinListHeight, ListHeight);
        // Grows at once, because texts would reach over the panel's edge or behind the buttons while it grows. Shrinks only when the list has loaded.
        if (height.Value < whole)
            height = new(whole);
        else if (showsMessages ? messageList.Rows.Interactable : friends.Rows.Interactable)
            height.Step(whole, FitSeconds, bounce: 0, App.Clock.RealDelta);
        tabs.Pages.Height = height.Value;
    }

    static void Take(IEnumerable<RequestInfo> entries, Vector2 from)
    {
        Messages.Take([.. entries], rewards =>
        {
            int hearts = rewards.Where(static reward => reward.Goods == Goods.Hearts).Sum(static reward => reward.AmountLeft);
            bool allHeartsFit = hearts <= GameController.Instance.GetMissingHearts();
            foreach (var reward in rewards)
            {
                // Hearts for which the player has no room come back into the inbox. If the hearts flew first, the inbox would look empty for a moment.
                if (reward.Goods == Goods.Hearts && !allHeartsFit)
                    reward.GiveAll();
                else
                    UIAnimationAssistant.main.Fly(reward, from, LaunchSeconds);
            }
        });
    }

    // Does nothing while an answer is pending, because the rows must not move under the player's finger. New messages are at the top, so the list scrolls
    // there if all its rows were visible before.
    void RefreshMessages()
    {
        if (!IsWindowVisible() || !messageList.IsActiveInTree || !messageList.Rows.Interactable)
            return;
        // Without messages before and now, the list keeps its text, which may say that the game server does not answer.
        if (Messages.Entries.Count == 0 && !messageList.Rows.Active)
            return;
        bool wasShort = messageList.Rows.VisibleShare == 1;
        messageList.Refresh(Messages.Entries);
        if (wasShort)
            messageList.Rows.ScrollTo(0);
    }
}
