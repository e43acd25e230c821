using Hopreel.Game.Net;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>
/// The chat of the player's clan, where members ask for lives, help each other and leave gifts. The server answers each action with the newest messages. While
/// the chat is visible, new messages are loaded regularly.
/// </summary>
public sealed class ClanChatView : SceneObject
{
    /// <summary>Key under which the game stores the Unix time from which the player can ask for lives again.</summary>
    const string NextRequestKey = "NextLifeRequestTime";

    /// <summary>The server's error code for asking for lives too early.</summary>
    const int TooEarlyCode = 101;

    /// <summary>The server's error code for help that is no longer needed, or that the player has already given.</summary>
    const int NotAnswerableCode = 102;

    /// <summary>How many lives a player can ask for, as the button says. The server decides: its ClanChat has the same numbers.</summary>
    const int LivesPerRequest = 5;

    /// <summary>How many lives players with the season pass can ask for.</summary>
    internal const int LivesPerRequestWithPass = 8;

    const int MaxLivesInInbox = 10,
        ClockToleranceSeconds = 3;
    const float SecondsBetweenUpdates = 6,
        HeadHeight = 48,
        FootHeight = 172,
        ButtonWidth = 640;

    /// <summary>The coins that the player gets for giving a life fly to them in at most this many pieces. The coins of a gift have no such limit.</summary>
    const int MaxPiecesForHelp = 5;

    readonly Caption online = new("", Styles.Small) { Anchor = Anchor.Top, Pivot = new(.5f, 1) };
    readonly RequestedList<ClanChatRow, ClanChatMsgCommon> messageList;
    readonly KitButton ask = new(ButtonColour.Green, "clan.chat.ask", ButtonWidth),
        wait = new(ButtonColour.Grey, "clan.chat.next.endless", ButtonWidth);
    readonly ClanInvitation invitation = new()
    {
        Anchor = Anchor.Top,
        Pivot = new(.5f, 1),
        Active = false,
    };
    readonly HashSet<string> answering = [];
    List<ClanChatMsgCommon> messages = [];
    string clan = "",
        shownVersion = "";

    /// <summary>
    /// Timestamp of the message that the player has just answered. A request for lives disappears once it has all its lives, but this one stays visible until
    /// the next update.
    /// </summary>
    string justAnswered = "";

    int lastRequest,
        newestAnswer;

    public ClanChatView(float width, float height)
        : base("Chat")
    {
        (Width, Height) = (width, height);
        Add(
            online,
            messageList = new(width, height - HeadHeight - FootHeight)
            {
                Anchor = Anchor.Top,
                Pivot = new(.5f, 1),
                Y = -HeadHeight,
                EmptyMessage = ("clan.chat.empty", "icons/chat"),
            }
        );
        Add(invitation);
        // Starts at the oldest unopened gift, because the player may not find it far above the newest message.
        messageList.Rows.StartsAt = _ =>
            messages.FindIndex(static message => message is ClanChatMsgGift { IsUnopened: true }) is >= 0 and var gift ? gift : messages.Count - 1;
        messageList.Rows.FollowsEnd = true;
        foreach (var button in (KitButton[])[ask, wait])
            Add(button).Anchor = Anchor.Bottom;
        ask.Pivot = wait.Pivot = new(.5f, 0);
        wait.Word.AddComponent(new Countdown(() => GameController.Instance.IsInfiniteLives ? null : SecondsUntilNextRequest, "clan.chat.next"));
        ask.Clicked += Ask;
        wait.Clicked += Ask;
    }

    static GameServer Server => GameServer.Instance;

    static int LivesToAskFor => GameController.HasHigherHeartLimit.Value() ? LivesPerRequestWithPass : LivesPerRequest;

    static int OtherMemberCount => OwnProfile.Instance.Clan is { } clan ? clan.member - 1 : 0;

    // Seconds until the player can ask for lives again. Players with infinite lives cannot ask until the infinite lives end.
    static int SecondsUntilNextRequest =>
        Math.Max(Preferences.GetInt(NextRequestKey) - DateTimeUtils.GetCurrentTime(), GameController.Instance.GetInfinityLivesTimeLeft());

    /// <summary>Shows the chat of this clan, if it is not the one already shown.</summary>
    public void Show(ClanInfoS clan)
    {
        messageList.EmptyMessage = (clan is { member: 1, status: (int)ClanStatus.Open } ? "clan.chat.alone" : "clan.chat.empty", "icons/chat");
        // Shows the clan's present number of members.
        online.OnLanguageSwitch();
        if (clan.clantag == this.clan)
            return;
        this.clan = clan.clantag;
        // The window would show the online members of the player's earlier clan until the answer comes.
        online.Key = "";
        messageList.Request(() => ShowWhenAnswered(Server.RequestClanChatMsgList(this.clan), refreshesList: false), _ => messages);
    }

    /// <summary>Gives a life to a member who has asked for it, or takes a gift. Each message can be answered once.</summary>
    /// <param name="from">Where the coins that the player gets for the answer start to fly.</param>
    internal void Answer(ClanChatMsgCommon message, Vector2 from)
    {
        if (message.isAnswered)
            UIInformationWindowPopup.Tell("clan.chat.helped");
        else if (answering.Add(message.timestamp))
            InvokeHelper.Invoke(Send(message, from));
    }

    /// <summary>Whether the player has answered this message, and the server has not confirmed it yet.</summary>
    internal bool IsAnswering(ClanChatMsgCommon message) => answering.Contains(message.timestamp);

    protected override void OnEnable()
    {
        ask.Word.SetText(() => Language.Get("clan.chat.ask", LivesToAskFor));
        Run(KeepUpdated());
    }

    protected override void OnUpdate()
    {
        ask.Active = SecondsUntilNextRequest <= 0;
        wait.Active = !ask.Active;
        // The invitation is shown only while the chat is empty, because it would hide the messages.
        invitation.Active = shownVersion != "" && messages.Count == 0 && ClanInvitation.IsNeeded;
        messageList.Active = online.Active = !invitation.Active;
    }

    IEnumerator<Wait> KeepUpdated()
    {
        while (true)
        {
            var (notificationCount, latest) = (Server.NotificationCount, App.Clock.RealNow + SecondsBetweenUpdates);
            yield return Wait.Until(() => Server.NotificationCount != notificationCount || App.Clock.RealNow >= latest);
            justAnswered = "";
            var looking = ShowWhenAnswered(Server.RequestClanChatMsgList(clan));
            yield return Wait.For(looking);
            // The list may still say that no answer came.
            if (looking.Result != null && !messageList.Rows.Active && messages.Count > 0)
                messageList.Refresh(messages);
        }
    }

    /// <summary>Shows the messages in the answer, unless those of a later request are already shown.</summary>
    /// <param name="refreshesList">False for the list's own request: the list then shows the messages itself, and scrolls to where it starts.</param>
    GameServerRequest<ClanChat> ShowWhenAnswered(GameServerRequest<ClanChat> request, bool refreshesList = true)
    {
        int number = ++lastRequest;
        return request.OnSuccess(chat =>
        {
            if (number < newestAnswer)
                return;
            newestAnswer = number;
            ShowMessages(chat, refreshesList);
        });
    }

    void ShowMessages(ClanChat chat, bool refreshesList)
    {
        Server.NewClanMessageCount = 0;
        online.SetText(() => chat.online > 0 ? Language.Get("clan.chatonline", chat.online, OtherMemberCount + 1) : "");
        int next = chat.pause > 0 ? DateTimeUtils.GetCurrentTime() + chat.pause : 0;
        if (Math.Abs(next - Preferences.GetInt(NextRequestKey)) > ClockToleranceSeconds)
            Preferences.SetInt(NextRequestKey, next);
        // Does nothing if the messages are the same. The current minute is compared, too, because each message shows its age.
        string all = string.Join('\n', chat.arrclanchatmsg.Select(static message => message.timestamp + message.msgcontent));
        all = $"{DateTimeUtils.GetCurrentTime() / 60} {justAnswered} {all}";
        if (all == shownVersion)
            return;
        shownVersion = all;
        messages =
        [
            .. chat
                .arrclanchatmsg.Select(static message => message.Read())
                .OfType<ClanChatMsgCommon>()
                .Where(message =>
                    message switch
                    {
                        ClanChatMsgRequestLife request => request.received < request.request || request.timestamp == justAnswered,
                        // Messages without a text are left out: a newer server may use topics that this build does not know.
                        ClanChatMsgWords { Text: "" } or ClanChatMsgNews { Text: "" } => false,
                        _ => true,
                    }
                ),
        ];
        // An empty list is hidden and needs no refresh. The first message makes it visible, perhaps one that the player has just sent.
        if (refreshesList && (messageList.Rows.Active || messages.Count > 0))
            messageList.Refresh(messages);
    }

    // Continues even if the player closes the window.
    IEnumerator<Wait> Send(ClanChatMsgCommon message, Vector2 from)
    {
        justAnswered = message.timestamp;
        var sending = ShowWhenAnswered(Server.PostClanSendLife(message.usertag, message.timestamp, clan));
        yield return Wait.For(sending);
        answering.Remove(message.timestamp);
        if (sending.Result == null)
        {
            if (sending.Answer!.code == NotAnswerableCode)
            {
                justAnswered = "";
                UIInformationWindowPopup.Tell("clan.chat.over");
                ShowWhenAnswered(Server.RequestClanChatMsgList(clan));
            }
            else
                UILostConnectionPopup.OfferRetry(() => Answer(message, from));
            yield break;
        }
        bool isHelp = message is ClanChatMsgRequestLife;
        foreach (var reward in Grants.Instance.Fetch("clan"))
            UIAnimationAssistant.main.Fly(reward, from, maxPieces: isHelp ? MaxPiecesForHelp : int.MaxValue);
        AudioManager.PlayUISound("finishsth");
        if (!isHelp)
            yield break;
        StorageController.User.SendClanLives++;
        StorageController.Instance.SaveAll();
        AnalyticsController.Track(new SendLives(1, OtherMemberCount));
    }

    void Ask()
    {
        if (MessagesManager.Instance.LifeCount > MaxLivesInInbox)
            Refuse("clan.chat.full", "reqlife_inbox_full");
        else if (SecondsUntilNextRequest > 0)
            Refuse(GameController.Instance.IsInfiniteLives ? "clan.chat.endless" : "clan.chat.early", "reqlife_cd");
        else
            InvokeHelper.Invoke(AskForLives());

        static void Refuse(string reasonKey, string click)
        {
            AnalyticsController.Click(click);
            UIInformationWindowPopup.Tell(reasonKey);
        }
    }

    IEnumerator<Wait> AskForLives()
    {
        ask.Interactable = false;
        var asking = ShowWhenAnswered(Server.PostClanChatMsg(clan, LivesToAskFor));
        yield return Wait.For(asking);
        ask.Interactable = true;
        if (asking.Result == null)
        {
            // The player has already asked, either on another computer or with a request whose answer was lost.
            if (asking.Answer!.code == TooEarlyCode)
                UIInformationWindowPopup.Tell("clan.chat.early");
            else
                UILostConnectionPopup.OfferRetry(() => InvokeHelper.Invoke(AskForLives()));
            yield break;
        }
        StorageController.User.RequestLives++;
        StorageController.Instance.SaveAll();
        AnalyticsController.Track(new AskLives(OtherMemberCount, OtherMemberCount));
        messageList.Rows.ScrollToEnd();
    }
}
