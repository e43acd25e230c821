using System.Text.Json;
using System.Text.Json.Nodes;
using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

/// <summary>
/// All that waits in the inbox: what others have sent, which lies on the game server, and what the save keeps. It asks when the server says
/// that something else waits there, so the map can tell of it.
/// </summary>
public sealed class MessagesManager : SceneSingleton<MessagesManager>
{
    /// <summary>Seconds until it asks again when no answer came.</summary>
    const float RetryDelay = 10;

    const string FromFair = "admin", FromClan = "tavclan", LifePack = "FacebookGifts";

    /// <summary>What lies on the game server, as far as it was told, less what was taken since.</summary>
    List<RequestInfo> letters = [];

    /// <summary>What is being taken: a second tap brings nothing.</summary>
    readonly HashSet<int> onTheirWay = [];

    /// <summary>Letters of which the server says that they were taken, though the player has read nothing yet: the answer was lost.</summary>
    readonly List<RequestInfo> unread = [];

    HashSet<(string Player, bool IsLife)> today = [];

    /// <summary>How often something was taken from the server.</summary>
    int takings;

    /// <summary>How often something has set out for friends, or has come there.</summary>
    int sendings;

    /// <summary>What was on the server when it was asked; null when it must be asked again.</summary>
    (int, int)? told = (0, 0);

    /// <summary>Something has come or gone, or was done for a friend.</summary>
    public event Action? Changed;

    /// <summary>How much there is to take or to read now.</summary>
    public int Count { get; private set; }

    /// <summary>How much of it brings gifts.</summary>
    public int Presents { get; private set; }

    /// <summary>How many hearts are among it.</summary>
    public int Lives { get; private set; }

    /// <summary>How much others have sent that he has not taken yet.</summary>
    public int Sent => letters.Count;

    /// <summary>Letters to read come first, and what still needs room comes last.</summary>
    public IReadOnlyList<RequestInfo> Entries { get; private set; } = [];

    static GameServer Server => GameServer.Instance!;

    /// <summary>Asks what waits on the server. What is known already needs no answer.</summary>
    public IPending<IReadOnlyList<RequestInfo>> Fetch() => new Fetching(Ask(), this);

    public bool IsOnItsWay(RequestInfo entry) => !entry.IsHere && onTheirWay.Contains(entry.Index);

    /// <summary>Takes these. What they bring is the player's; it is for whoever takes them to show it, and may come in two parts.</summary>
    public void Take(IEnumerable<RequestInfo> entries, Action<List<PendingReward>> show)
    {
        var here = entries.ToLookup(entry => entry.IsHere);
        if (here[true].SelectMany(RequestsManager.Instance!.Take).ToList() is { Count: > 0 } kept) show(kept);
        RequestInfo[] asked = [.. here[false].Where(entry => onTheirWay.Add(entry.Index))];
        if (asked.Length > 0) Run(Bring(asked, show));
        Changed.Raise();
    }

    /// <summary>Whether the player has sent this friend a life today, or has asked him for one.</summary>
    public bool IsDone(string player, bool isLife) => today.Contains((player, isLife));

    /// <summary>Asks what the player has done for his friends today.</summary>
    public void AskToday()
    {
        int before = sendings;
        Server.RequestLifeSentToday().Tell(sent =>
        {
            // One that comes late does not know what was sent meanwhile.
            if (sendings != before) return;
            // Help for the clan stands apart.
            today = [.. sent.Where(life => life.msgtype <= 1).Select(life => (life.to, life.msgtype == 1))];
            Changed.Raise();
        });
    }

    /// <summary>Asks each of them for a life who has not been asked today.</summary>
    public void AskLives(IReadOnlyCollection<FriendInfoS> friends) => Send(friends, isLife: false);

    /// <summary>Sends each of them a life who has not got one today.</summary>
    public void SendLives(IReadOnlyCollection<FriendInfoS> friends) => Send(friends, isLife: true);

    protected override void Init()
    {
        MailManager.Instance!.OnAddMail += Sort;
        MailManager.Instance.OnRemoveMail += Sort;
        RequestsManager.Instance!.OnAddRequest += Sort;
        var game = GameController.Instance!;
        game.HeartsChanged += _ => Sort();
        game.OnSoftReset += () =>
        {
            unread.Clear();
            Sort();
        };
    }

    protected override void OnStart()
    {
        Sort();
        Run(StayInformed());
    }

    void Sort()
    {
        var (written, kept) = (MailManager.Instance!, RequestsManager.Instance!);
        Entries =
        [
            .. written.mails.Select(Mails.GetMail).OfType<MailInfo>().Select(letter => new RequestInfo(RequestInfo.RequestType.Letter, 0) { Letter = letter, IsHere = true }),
            .. letters.OrderBy(letter => letter.IsQuick),
            .. kept.requests,
        ];
        Count = Entries.Sum(CountReady);
        Presents = Entries.Where(entry => entry.BringsGifts).Sum(CountReady);
        Lives = Entries.Where(entry => entry.BringsLife).Sum(CountReady);
        Changed.Raise();

        int CountReady(RequestInfo entry) => entry is { IsHere: true, IsQuick: true } ? kept.CountFitting(entry) : 1;
    }

    IEnumerator<Wait> StayInformed()
    {
        while (true)
        {
            yield return Wait.Until(() => Server.Messages != told && Server.IsOnline);
            var asking = Ask();
            yield return Wait.For(asking);
            if (asking.Result == null) yield return Wait.RealSeconds(RetryDelay);
        }
    }

    GameServerRequest<List<MailObjectS>> Ask()
    {
        var (waiting, before) = (Server.Messages, takings);
        return Server.RequestMailList().Tell(answer =>
        {
            // One that comes late still lists what was taken meanwhile.
            if (takings != before)
            {
                told = null;
                return;
            }
            // What is being taken meanwhile may still be among them.
            letters = [.. answer.Select(Read).OfType<RequestInfo>()];
            // An answer from before still lists them.
            letters.AddRange(unread.FindAll(lost => !letters.Exists(letter => letter.Index == lost.Index)));
            told = waiting;
            Sort();
        });
    }

    IEnumerator<Wait> Bring(RequestInfo[] asked, Action<List<PendingReward>> show)
    {
        int[] mails = [.. asked.Select(entry => entry.Index)];
        var asking = Server.PostAcceptMailAttachments(mails);
        yield return Wait.For(asking);
        onTheirWay.ExceptWith(mails);
        if (asking.Result is { } taken)
        {
            takings++;
            letters.RemoveAll(letter => mails.Contains(letter.Index));
            if (Array.Find(asked, static entry => entry.Type == RequestInfo.RequestType.Friendship) is { Sender: { } friend })
            {
                UIInformationWindowPopup.Tell("Inbox.Befriended", friend.Called);
                Server.RequestUserProfile(AppUtils.GetUserTag());
            }
            // What was taken before, elsewhere or by a call whose answer was lost, is brought by the post. Its words are still to be read.
            if (unread.RemoveAll(letter => mails.Contains(letter.Index)) > 0 || taken.Count > 0) show(Grants.Instance!.Fetch("mail"));
        }
        else
        {
            // The server may have told meanwhile that they are gone.
            unread.AddRange(asked.Where(letter => !letter.IsQuick).Except(unread));
            told = null;
            UILostConnectionPopup.OfferAgain(() => Take(asked, show));
        }
        Sort();
    }

    void Send(IReadOnlyCollection<FriendInfoS> friends, bool isLife)
    {
        string[] chosen = [.. friends.Select(friend => friend.usertag).Where(friend => !IsDone(friend, isLife))];
        if (chosen.Length == 0) return;
        AnalyticsController.Track(isLife ? new SendLives(chosen.Length, friends.Count) : new AskLives(chosen.Length, friends.Count, GameController.Instance!.GetHearts()));
        Run(Send(chosen, isLife));
    }

    IEnumerator<Wait> Send(string[] friends, bool isLife)
    {
        today.UnionWith(friends.Select(friend => (friend, isLife)));
        sendings++;
        Changed.Raise();
        var asking = Server.PostSendOrRequestLife(friends, isLife);
        yield return Wait.For(asking);
        sendings++;
        if (asking.Answer!.Status == GameServerResponseStatus.Ok) yield break;
        today.ExceptWith(friends.Select(friend => (friend, isLife)));
        UILostConnectionPopup.OfferAgain(() => Run(Send(friends, isLife)));
        Changed.Raise();
    }

    /// <summary>Null for one with gifts or words that this build does not know: it waits for newer content.</summary>
    static RequestInfo? Read(MailObjectS letter)
    {
        var type = letter.socialref switch
        {
            FromFair => RequestInfo.RequestType.SysReward,
            FromClan => RequestInfo.RequestType.ClanSendToMe,
            _ => (RequestInfo.RequestType)letter.msgtype,
        };
        if (type != RequestInfo.RequestType.SysReward)
            return new(type, letter.id) { Pack = LifePack, Sender = new() { usertag = letter.from, nick = letter.nick, fbavatarurl = letter.fbavatarurl, avatar = letter.avatar } };
        var written = new MailInfo { Key = letter.subject, writer = letter.from };
        if (!Language.Has(written.TextKey)) return null;
        try
        {
            written.gifts = letter.attachments.ConvertAll(gift => FieldJson.Read<Gift>(new JsonObject { ["id"] = gift.type, ["amount"] = gift.amount }.ToJsonString()));
            return new(type, letter.id) { Letter = written };
        }
        catch (JsonException) { return null; }
    }

    sealed class Fetching(GameServerRequest<List<MailObjectS>> asking, MessagesManager owner) : IPending<IReadOnlyList<RequestInfo>>
    {
        public bool IsDone => asking.IsDone || owner.Entries.Count > 0;

        public IReadOnlyList<RequestInfo>? Result => asking.Result != null || owner.Entries.Count > 0 ? owner.Entries : null;
    }
}
