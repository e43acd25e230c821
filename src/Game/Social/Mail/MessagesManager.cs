using System.Text.Json;
using System.Text.Json.Nodes;
using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

// The inbox shows messages from three places, each as a RequestInfo:
//
//     Message                                                       Where it waits               Class
//     a letter that an event brings, such as a new level            save (MailData)              MailManager
//     a gift pack, such as a life that the player had no room for   save (RequestData)           RequestsManager
//     a life from another player, a request for one, an offer of    game server (its Mails.cs)   MessagesManager
//     friendship, or a letter from the operator to all players
//
// The gifts in a message belong to the player only once they take it. Those on the game server then come with its answer, see Grants.

/// <summary>
/// All messages in the inbox. Loads those on the game server again whenever the server reports a change, so that the map can show how many there are.
/// </summary>
public sealed class MessagesManager : SceneSingleton<MessagesManager>
{
    /// <summary>Seconds until the next attempt if no answer came.</summary>
    const float RetryDelay = 10;

    const string FromFair = "admin";

    /// <summary>The server's gift pack for a life from another player. Unlike <see cref="RequestsManager.LifePack"/>, it also has a carrot.</summary>
    const string PackFromPlayer = "FacebookGifts";

    /// <summary>The messages on the game server, as of the last answer, without those taken since. Also contains the <see cref="unread"/> letters.</summary>
    List<RequestInfo> serverMessages = [];

    /// <summary>Ids of the messages that are being taken, so that a second tap does nothing.</summary>
    readonly HashSet<int> beingTaken = [];

    /// <summary>
    /// Letters that the player has tried to open, but no answer came. The server may regard them as taken,
    /// so they are kept here until the player has read them.
    /// </summary>
    readonly List<RequestInfo> unread = [];

    HashSet<(string Player, bool IsLife)> sentToday = [];

    /// <summary>
    /// How many requests to take messages have ended. If this has changed since a list of messages was requested, that list may be outdated.
    /// </summary>
    int takeCount;

    /// <summary>
    /// Goes up by 1 whenever lives or requests for lives are sent to friends, and again when the server has answered. If this has changed since the list of
    /// today's lives was requested, that list is outdated.
    /// </summary>
    int sendCount;

    /// <summary>Value of <see cref="GameServer.Messages"/> when the messages were last loaded. Null if they must be loaded again.</summary>
    (int, int)? fetchedFor = (0, 0);

    /// <summary>Raised when the inbox has changed, or when the player has done something for a friend.</summary>
    public event Action? Changed;

    /// <summary>Number of messages that the player can take or read now.</summary>
    public int Count { get; private set; }

    /// <summary>Number of messages with gifts that the player can take now.</summary>
    public int GiftCount { get; private set; }

    /// <summary>Number of messages with lives that the player can take now.</summary>
    public int LifeCount { get; private set; }

    /// <summary>Number of messages on the game server that the player has not taken yet.</summary>
    public int ReceivedCount => serverMessages.Count;

    /// <summary>All messages in the inbox. Letters come first. Gifts that may have to wait for room, such as lives, come last.</summary>
    public IReadOnlyList<RequestInfo> Entries { get; private set; } = [];

    static GameServer Server => GameServer.Instance;

    /// <summary>Loads the messages on the server. The result is available at once if any messages are known already.</summary>
    public IPending<IReadOnlyList<RequestInfo>> Fetch() => new Fetching(RequestMessages(), this);

    public bool IsBeingTaken(RequestInfo entry) => !entry.IsInSave && beingTaken.Contains(entry.Index);

    /// <summary>
    /// Takes these messages. Their gifts then belong to the player, and <paramref name="show"/> must show them. It may be called twice: once for the messages
    /// in the save, and once for those on the server.
    /// </summary>
    public void Take(IEnumerable<RequestInfo> entries, Action<List<PendingReward>> show)
    {
        var byPlace = entries.ToLookup(entry => entry.IsInSave);
        if (byPlace[true].SelectMany(RequestsManager.Instance.Take).ToList() is { Count: > 0 } rewards)
            show(rewards);
        RequestInfo[] asked = [.. byPlace[false].Where(entry => beingTaken.Add(entry.Index))];
        if (asked.Length > 0)
            Run(TakeFromServer(asked, show));
        Changed.Raise();
    }

    /// <summary>Whether the player has already sent this friend a life today or, if <paramref name="isLife"/> is false, has asked them for one.</summary>
    public bool HasSentToday(string player, bool isLife) => sentToday.Contains((player, isLife));

    /// <summary>Loads what the player has done for their friends today.</summary>
    public void LoadSentToday()
    {
        int before = sendCount;
        Server
            .RequestLifeSentToday()
            .OnSuccess(sent =>
            {
                // Ignores a late answer, because it does not contain what was sent meanwhile.
                if (sendCount != before)
                    return;
                // Lives given in the clan chat are left out, because the player can still send the same friend a life from the inbox.
                sentToday = [.. sent.Where(life => life.msgtype <= 1).Select(life => (life.to, life.msgtype == 1))];
                Changed.Raise();
            });
    }

    /// <summary>Asks each of these friends for a life, except those who were asked today.</summary>
    public void AskLives(IReadOnlyCollection<FriendInfoS> friends) => Send(friends, isLife: false);

    /// <summary>Sends each of these friends a life, except those who have received one today.</summary>
    public void SendLives(IReadOnlyCollection<FriendInfoS> friends) => Send(friends, isLife: true);

    protected override void Init()
    {
        MailManager.Instance.OnAddMail += UpdateEntries;
        MailManager.Instance.OnRemoveMail += UpdateEntries;
        RequestsManager.Instance.OnAddRequest += UpdateEntries;
        // Loads the messages again, because some may have been left out until this bundle brought their texts.
        AssetBundlesLoader.Instance.OnAssetBundleLoad += _ => fetchedFor = null;
        var game = GameController.Instance;
        game.HeartsChanged += _ => UpdateEntries();
        game.OnSoftReset += () =>
        {
            // The save may belong to another player. Ignores all answers that are still to come, because they are for the player before.
            serverMessages = [];
            unread.Clear();
            sentToday = [];
            takeCount++;
            sendCount++;
            fetchedFor = null;
            UpdateEntries();
        };
    }

    protected override void OnStart()
    {
        UpdateEntries();
        Run(KeepMessagesUpdated());
    }

    void UpdateEntries()
    {
        var (letters, packs) = (MailManager.Instance, RequestsManager.Instance);
        Entries =
        [
            .. letters
                .mails.Select(Mails.GetMail)
                .OfType<MailInfo>()
                .Select(letter => new RequestInfo(RequestInfo.RequestType.Letter, 0) { Letter = letter, IsInSave = true }),
            .. serverMessages.OrderBy(letter => letter.HasNoLetter),
            .. packs.requests,
        ];
        Count = Entries.Sum(CountReady);
        GiftCount = Entries.Where(entry => entry.BringsGifts).Sum(CountReady);
        LifeCount = Entries.Where(entry => entry.BringsLife).Sum(CountReady);
        Changed.Raise();

        int CountReady(RequestInfo entry) => entry is { IsInSave: true, HasNoLetter: true } ? packs.CountTakeable(entry) : 1;
    }

    IEnumerator<Wait> KeepMessagesUpdated()
    {
        while (true)
        {
            yield return Wait.Until(() => Server.Messages != fetchedFor && Server.IsOnline);
            var asking = RequestMessages();
            yield return Wait.For(asking);
            if (asking.Result == null)
                yield return Wait.RealSeconds(RetryDelay);
        }
    }

    GameServerRequest<List<MailObjectS>> RequestMessages()
    {
        var (waiting, before) = (Server.Messages, takeCount);
        return Server
            .RequestMailList()
            .OnSuccess(answer =>
            {
                // Ignores a late answer, because it may still contain messages that were taken meanwhile.
                if (takeCount != before)
                {
                    fetchedFor = null;
                    return;
                }
                // These may include messages that are being taken right now. Their buttons stay disabled.
                serverMessages = [.. answer.Select(Read).OfType<RequestInfo>()];
                // Adds the letters that the player has not read, unless the answer still contains them.
                serverMessages.AddRange(unread.FindAll(lost => !serverMessages.Exists(letter => letter.Index == lost.Index)));
                fetchedFor = waiting;
                UpdateEntries();
            });
    }

    IEnumerator<Wait> TakeFromServer(RequestInfo[] asked, Action<List<PendingReward>> show)
    {
        int[] mails = [.. asked.Select(entry => entry.Index)];
        var asking = Server.PostAcceptMailAttachments(mails);
        yield return Wait.For(asking);
        beingTaken.ExceptWith(mails);
        takeCount++;
        // Loads the list again, for two reasons: the server sends at most a hundred messages at a time, and if its response was lost, it may still have given
        // the player these messages.
        fetchedFor = null;
        if (asking.Answer!.Status == GameServerResponseStatus.Ok)
        {
            serverMessages.RemoveAll(letter => mails.Contains(letter.Index));
            if (Array.Find(asked, static entry => entry.Type == RequestInfo.RequestType.Friendship) is { Sender: { } friend })
            {
                // Asks the server, because the other player may have withdrawn their offer of friendship in the meantime.
                Server
                    .RequestUserProfile(friend.usertag)
                    .OnSuccess(player =>
                    {
                        if (player.IsFriend)
                            UIInformationWindowPopup.Tell("Inbox.Befriended", friend.DisplayName);
                    });
                Server.RequestUserProfile(AppUtils.GetUserTag());
            }
            // If all messages were already taken, on another computer or by a request whose answer was lost, nothing is shown here, because their gifts are
            // shown separately. Letters that the player could not open before are always shown.
            if (unread.RemoveAll(letter => mails.Contains(letter.Index)) > 0 || asking.Result is not { Count: 0 })
                show(Grants.Instance.Fetch("mail"));
        }
        else
        {
            // Keeps the letters, because the server may have marked them as taken although its answer was lost.
            unread.AddRange(asked.Where(letter => !letter.HasNoLetter).ExceptBy(unread.Select(known => known.Index), letter => letter.Index));
            UILostConnectionPopup.OfferRetry(() => Take(asked, show));
        }
        UpdateEntries();
    }

    void Send(IReadOnlyCollection<FriendInfoS> friends, bool isLife)
    {
        string[] chosen = [.. friends.Select(friend => friend.usertag).Where(friend => !HasSentToday(friend, isLife))];
        if (chosen.Length == 0)
            return;
        AnalyticsController.Track(isLife ? new SendLives(chosen.Length, friends.Count) : new AskLives(chosen.Length, friends.Count));
        Run(Send(chosen, isLife));
    }

    IEnumerator<Wait> Send(string[] friends, bool isLife)
    {
        sentToday.UnionWith(friends.Select(friend => (friend, isLife)));
        sendCount++;
        Changed.Raise();
        var asking = Server.PostSendOrRequestLife(friends, isLife);
        yield return Wait.For(asking);
        sendCount++;
        if (asking.Answer!.Status == GameServerResponseStatus.Ok)
            yield break;
        sentToday.ExceptWith(friends.Select(friend => (friend, isLife)));
        UILostConnectionPopup.OfferRetry(() => Run(Send(friends, isLife)));
        Changed.Raise();
    }

    /// <summary>Returns null if this build does not know the gifts or the text. The message then waits for newer content.</summary>
    static RequestInfo? Read(MailObjectS letter)
    {
        if (letter.socialref != FromFair)
            return new((RequestInfo.RequestType)letter.msgtype, letter.id)
            {
                Pack = PackFromPlayer,
                Sender = new()
                {
                    usertag = letter.from,
                    nick = letter.nick,
                    fbavatarurl = letter.fbavatarurl,
                    avatar = letter.avatar,
                },
            };
        var written = new MailInfo { Key = letter.subject, writer = letter.from };
        if (!Language.Has(written.TextKey))
            return null;
        try
        {
            written.gifts = letter.attachments.ConvertAll(gift =>
                FieldJson.Read<Gift>(new JsonObject { ["id"] = gift.type, ["amount"] = gift.amount }.ToJsonString())
            );
            return new(RequestInfo.RequestType.SysReward, letter.id) { Letter = written };
        }
        catch (JsonException)
        {
            return null;
        }
    }

    sealed class Fetching(GameServerRequest<List<MailObjectS>> asking, MessagesManager owner) : IPending<IReadOnlyList<RequestInfo>>
    {
        public bool IsDone => asking.IsDone || owner.Entries.Count > 0;

        public IReadOnlyList<RequestInfo>? Result => asking.Result != null || owner.Entries.Count > 0 ? owner.Entries : null;
    }
}
