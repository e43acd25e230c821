using Hopreel.Game.Net;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>
/// The talk of the player's clan, where members ask for lives, help each other and leave gifts. Whatever is done here is answered with all
/// that was said, and while one looks, news comes by itself.
/// </summary>
public sealed class ClanChatView : SceneObject
{
    /// <summary>When the player may ask for lives again, in seconds since 1970.</summary>
    const string NextRequestKey = "NextLifeRequestTime";

    /// <summary>The server's code for a request that comes too early.</summary>
    const int MustWait = 101;

    /// <summary>That for help which nobody needs any more, or which the player has given before.</summary>
    const int IsDone = 102;

    const int Lives = 5, LivesWithPass = 8, MostInbox = 10, ClockTolerance = 3;
    const float SecondsBetweenLooks = 6, FootHeight = 172, ButtonWidth = 520, InvitationY = -20;

    /// <summary>So many coins fly for help; for a gift it is more.</summary>
    const int CoinsForHelp = 5;

    readonly AskedList<ClanChatRow, ClanChatMsgCommon> talk;
    readonly KitButton ask = new(ButtonColour.Green, "clan.chat.ask", ButtonWidth), wait = new(ButtonColour.Grey, "", ButtonWidth);
    readonly ClanInvitation invitation = new() { Anchor = Anchor.Top, Pivot = new(.5f, 1), Y = InvitationY, Active = false };
    readonly HashSet<string> answering = [];
    List<ClanChatMsgCommon> messages = [];
    string clan = "", told = "";

    /// <summary>A request that the player has just filled: he sees it done before it goes.</summary>
    string filled = "";

    int asked, heard;

    public ClanChatView(float width, float height) : base("Chat")
    {
        (Width, Height) = (width, height);
        Add(talk = new(width, height - FootHeight) { Anchor = Anchor.Top, Pivot = new(.5f, 1), Empty = ("clan.chat.empty", "icons/chat") });
        Add(invitation);
        talk.Rows.StartsAt = static messages => messages.Count - 1;
        foreach (var button in (KitButton[])[ask, wait]) Add(button).Anchor = Anchor.Bottom;
        ask.Pivot = wait.Pivot = new(.5f, 0);
        wait.Word.AddComponent(new Countdown(() => SecondsLeft, "clan.chat.next"));
        ask.Clicked += Ask;
        wait.Clicked += () => UIInformationWindowPopup.Tell(GameController.Instance!.IsInfiniteLives ? "clan.chat.endless" : "clan.chat.early");
    }

    static GameServer Server => GameServer.Instance!;

    static int Wanted => GameController.HasMoreHearts.Value() ? LivesWithPass : Lives;

    static int Others => OwnProfile.Instance!.Clan is { } clan ? clan.member - 1 : 0;

    // Nobody needs lives while his own are endless.
    static int SecondsLeft => Math.Max(Preferences.GetInt(NextRequestKey) - DateTimeUtils.GetCurrentTime(), GameController.Instance!.GetInfinityLivesTimeLeft());

    /// <summary>Whose talk it is: another clan than before, or the same with news of it.</summary>
    public void Show(ClanInfoS clan)
    {
        if (clan.clantag == this.clan) return;
        this.clan = clan.clantag;
        Listen();
    }

    /// <summary>Helps whoever asks for lives, or takes a gift: each once.</summary>
    /// <param name="from">Where the coins for it come from.</param>
    internal void Answer(ClanChatMsgCommon message, Vector2 from)
    {
        if (message.isAnswered) UIInformationWindowPopup.Tell("clan.chat.helped");
        else if (answering.Add(message.timestamp)) InvokeHelper.Invoke(Send(message, from));
    }

    protected override void OnEnable()
    {
        ask.Word.Say(() => Language.Get("clan.chat.ask", Wanted));
        Run(Look());
    }

    protected override void OnUpdate()
    {
        ask.Active = SecondsLeft <= 0;
        wait.Active = !ask.Active;
        // Where somebody has said something, one wants to read it.
        invitation.Active = told != "" && messages.Count == 0 && ClanInvitation.IsOfUse;
        talk.Active = !invitation.Active;
    }

    void Listen() => talk.Ask(() => Hear(Server.RequestClanChatMsgList(clan)), _ => messages);

    IEnumerator<Wait> Look()
    {
        while (true)
        {
            var (rings, latest) = (Server.Rings, App.Clock.RealNow + SecondsBetweenLooks);
            yield return Wait.Until(() => Server.Rings != rings || App.Clock.RealNow >= latest);
            filled = "";
            var looking = Hear(Server.RequestClanChatMsgList(clan));
            yield return Wait.For(looking);
            if (looking.Result != null && !talk.Rows.Active && messages.Count > 0) Listen();
        }
    }

    /// <summary>Takes the talk from whatever brings it, but nothing that is older than what one sees.</summary>
    GameServerRequest<ClanChat> Hear(GameServerRequest<ClanChat> question)
    {
        int number = ++asked;
        return question.Tell(chat =>
        {
            if (number < heard) return;
            heard = number;
            Take(chat);
        });
    }

    void Take(ClanChat chat)
    {
        // Another save may have come meanwhile, and with it another map.
        if (IsDestroyed) return;
        Server.ClanNews = 0;
        int next = chat.pause > 0 ? DateTimeUtils.GetCurrentTime() + chat.pause : 0;
        if (Math.Abs(next - Preferences.GetInt(NextRequestKey)) > ClockTolerance) Preferences.SetInt(NextRequestKey, next);
        // Nothing has changed, but for the minutes since.
        string all = string.Join('\n', chat.arrclanchatmsg.Select(static message => message.timestamp + message.msgcontent));
        all = $"{DateTimeUtils.GetCurrentTime() / 60} {filled} {all}";
        if (all == told) return;
        told = all;
        messages = [.. chat.arrclanchatmsg.Select(static message => message.Read()).OfType<ClanChatMsgCommon>()
            .Where(message => message switch
            {
                ClanChatMsgRequestLife request => request.received < request.request || request.timestamp == filled,
                // A newer server may know topics that this build has no words for.
                ClanChatMsgWords { Text: "" } or ClanChatMsgNews { Text: "" } => false,
                _ => true,
            })];
        // The player's own words may be the first.
        if (talk.Rows.Active || messages.Count > 0) talk.Refresh(messages);
    }

    // Whoever closes the window meanwhile has helped all the same.
    IEnumerator<Wait> Send(ClanChatMsgCommon message, Vector2 from)
    {
        filled = message.timestamp;
        var sending = Hear(Server.PostClanSendLife(message.usertag, message.timestamp, clan));
        yield return Wait.For(sending);
        answering.Remove(message.timestamp);
        if (sending.Result == null)
        {
            if (sending.Answer!.code == IsDone)
            {
                filled = "";
                UIInformationWindowPopup.Tell("clan.chat.over");
                Hear(Server.RequestClanChatMsgList(clan));
            }
            else UILostConnectionPopup.OfferAgain(() => Answer(message, from));
            yield break;
        }
        bool isHelp = message is ClanChatMsgRequestLife;
        foreach (var reward in Grants.Instance!.Fetch("clan")) UIAnimationAssistant.main.Fly(reward, from, most: isHelp ? CoinsForHelp : int.MaxValue);
        AudioManager.PlayUISound("finishsth");
        if (!isHelp) yield break;
        StorageController.User.SendClanLives++;
        StorageController.Instance!.SaveAll();
        AnalyticsController.Track(new SendLives(1, Others));
    }

    void Ask()
    {
        if (MessagesManager.Instance!.Lives > MostInbox) UIInformationWindowPopup.Tell("clan.chat.full");
        else InvokeHelper.Invoke(CallForHelp());
    }

    IEnumerator<Wait> CallForHelp()
    {
        ask.Interactable = false;
        var asking = Hear(Server.PostClanChatMsg(clan));
        yield return Wait.For(asking);
        ask.Interactable = true;
        if (asking.Result == null)
        {
            // He has asked on another computer.
            if (asking.Answer!.code == MustWait) UIInformationWindowPopup.Tell("clan.chat.early");
            else UILostConnectionPopup.OfferAgain(() => InvokeHelper.Invoke(CallForHelp()));
            yield break;
        }
        StorageController.User.RequestLives++;
        StorageController.Instance!.SaveAll();
        AnalyticsController.Track(new AskLives(Others, Others, GameController.Instance!.GetHearts()));
        if (!IsDestroyed) talk.Rows.ScrollTo(messages.Count - 1, glide: true);
    }
}
