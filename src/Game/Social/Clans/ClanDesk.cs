using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Where the player joins a clan, leaves it, and founds his own. He does one thing at a time there, however often he taps.</summary>
public sealed class ClanDesk : SceneSingleton<ClanDesk>
{
    /// <summary>Seconds from one question to the next, as long as nobody knows whether a clan was founded.</summary>
    const float Patience = 5;

    bool hasGoneOn;

    /// <summary>The player is about to join, to leave or to found one.</summary>
    public bool IsBusy { get; private set; }

    static OwnProfile Own => OwnProfile.Instance!;

    static GameServer Server => GameServer.Instance!;

    static ProfileData Data => StorageController.Part<ProfileData>();

    static GameController Game => GameController.Instance!;

    static int Price => Game.GameSettings.ClanCreatePrice;

    /// <summary>A founder gives his clan away, ends it, or leaves it to those who keep it for him.</summary>
    static string WhatLeavingMeans => Own.Clan is not { } clan || clan.foundertag != Own.Profile.usertag ? Language.Get("clan.LeftClanDesc")
        : clan.heirtag != "" ? Language.Get("clan.LeftClanDesc.Heir", KitName.Called(clan.heirnick, clan.heirtag))
        : Language.Get(clan.member > 1 ? "clan.LeftClanDesc.Kept" : "clan.LeftClanDesc.Alone");

    /// <summary>Coins that a clan would cost the player now: none, if they are held back for one already.</summary>
    internal static int Due => Data.deposit > 0 ? 0 : Price;

    internal static bool CanPay => Game.GetCoins() >= Due;

    /// <summary>Whoever has no name yet is asked for one first, by which the others will know him.</summary>
    public void Join(ClanInfoS clan)
    {
        if (ReasonAgainst(clan) is { } reason) Refuse(reason);
        else UIUserInputWindow.AskBefore("Clan", Post);

        void Post(GameServerRequest<UserProfileS>? naming) => Ask(
            () => Server.PostJoinOrLeftClan(clan.clantag, join: true), () => Enter("clan.JoinClanAction"), () => Run(Explain(clan)), naming);
    }

    public void Leave()
    {
        // It may be one that he has founded, and nobody has told yet what it is called.
        if (Data.foundings.Count > 0)
        {
            UILostConnectionPopup.OfferAgain(Leave);
            return;
        }
        var question = new AlertPopupParameters { TitleText = Language.Get("clan.LeftClanTitle"), DescriptionText = WhatLeavingMeans, TemplateType = 1 };
        AskPlayer(question, () => Ask(() => Server.PostJoinOrLeftClan(Own.Profile.clantag, join: false), () => UIInformationWindowPopup.Tell("clan.LeftClanAction")));
    }

    /// <summary>Costs nothing unless the clan stands. Its price is held back until that is known, but not for a server that is away.</summary>
    public void Found(ClanInfoS clan)
    {
        if (CanPay) Ask(() => Server.RequestUserProfile(AppUtils.GetUserTag()), () => PayAndFound(clan));
    }

    /// <param name="clan">The player's own, with what he wants to change.</param>
    public void Change(ClanInfoS clan, Action whenDone) => Ask(() => Server.PostNewClanInfoToServer(clan), () =>
    {
        UIInformationWindowPopup.Tell("clan.actiondone");
        whenDone();
    });

    /// <summary>Asks about a clan or whoever is in it. What the player agrees to changes the clan, so its card goes first.</summary>
    internal static void AskPlayer(AlertPopupParameters question, Action? whenAgreed = null) => UIAlertWindowPopup.Ask(question, answer =>
    {
        if (answer.CallbackType != PopupCallbackType.Accepted) return;
        Close("ClanInfoPopup");
        whenAgreed.Raise();
    });

    /// <summary>Why the player may not join it, in his language; null if he may.</summary>
    internal static string? ReasonAgainst(ClanInfoS clan)
    {
        if (clan.awayuntil - GameServerTimer.GetServerTime() is > 0 and var away) return Language.Get("clan.statusaway", Countdown.TimeText((int)away));
        int opening = Game.GameSettings.ClanOpenMatch3Level + 1;
        if (Game.HighestLevel < opening) return Language.Get("userprofile.CanNotJoinClanDesc", opening);
        // Its founder comes back to it, whomever else it takes.
        bool leads = clan.foundertag == Own.Profile.usertag;
        if (!leads && Game.HighestLevel < clan.requiredlevel) return Language.Get("clan.statuspasslevel", clan.requiredlevel);
        return (ClanStatus)clan.status switch
        {
            ClanStatus.Full => Language.Get("clan.statusfull"),
            var status when leads || status == ClanStatus.Open => Own.Profile.clantag == "" ? null : Language.Get("clan.alreadyhasclan"),
            ClanStatus.InviteOnly => Language.Get("clan.statusinviteonly"),
            _ => Language.Get("clan.statusclose"),
        };
    }

    protected override void OnStart()
    {
        Own.Changed += Settle;
        Run(LookAfterFoundings());
    }

    static void Refuse(string reason) => AskPlayer(new()
    {
        TitleText = Language.Get("userprofile.CanNotJoinClanTitle"), DescriptionText = reason, ButtonAcceptText = Language.Get("Button.OK"), ShowButtonDenied = false,
    });

    void PayAndFound(ClanInfoS clan)
    {
        // He sees by himself that he is in one already, perhaps in that which he has just tried to found.
        if (Own.Profile.clantag != "" || !CanPay) return;
        // The server may be done with it before this frame ends, and the player killed.
        StorageController.Instance!.SaveForGood(() =>
        {
            Data.foundings.Add(clan.name);
            if (Data.deposit == 0) Game.TrySpendCoins(Data.deposit = Price);
        });
        Ask(() => Server.PostNewClanInfoToServer(clan), () => Enter("clan.CreatedSuccessful"), () => Run(GiveUp(clan)), waits: !hasGoneOn);
    }

    // Whichever answer says that he is in a clan: he may have been gone when the first one came.
    static void Settle()
    {
        if (Data.foundings.Count > 0 && Own.Clan is { } clan) EndFounding(stands: clan.foundertag == Own.Profile.usertag && Data.foundings.Contains(clan.name));
    }

    static void EndFounding(bool stands)
    {
        int back = stands ? 0 : Data.deposit;
        if (stands) AnalyticsController.Track(new CoinsSpent(Data.deposit, "social", "clanCreate"));
        Data.foundings.Clear();
        Data.deposit = 0;
        StorageController.Instance!.SaveAll();
        if (back > 0) UIAnimationAssistant.main.Fly(StorageController.Instance.SaveUnplayed(() => Game.Owe(Goods.Coins, back)));
    }

    // Into his own tent, from whatever he has looked at. Whoever did not want to wait for it is left where he is.
    void Enter(string textKey)
    {
        if (hasGoneOn)
        {
            UIInformationWindowPopup.Tell(textKey);
            return;
        }
        Close("ClanInfoPopup");
        Close("UserProfilePopup");
        UIGameWindow.Instance?.OpenTab(BottomMenu.Clan);
        UIInformationWindowPopup.Tell(textKey);
    }

    static void Close(string window)
    {
        if (UIMainController.Instance.GetWindow(window) is { } visited && visited.IsWindowVisible()) visited.CloseWindow();
    }

    /// <param name="first">What the server has to know before.</param>
    /// <param name="waits">The player looks on. Whoever has gone on playing is not held up once more.</param>
    void Ask<T>(Func<GameServerRequest<T>> question, Action whenDone, Action? otherwise = null, GameServerRequest<UserProfileS>? first = null, bool waits = true)
        where T : class
    {
        if (!IsBusy) Run(Carry(question, whenDone, otherwise ?? (() => UILostConnectionPopup.OfferAgain(() => Ask(question, whenDone))), first, waits));
    }

    IEnumerator<Wait> Carry<T>(Func<GameServerRequest<T>> question, Action whenDone, Action otherwise, GameServerRequest<UserProfileS>? first, bool waits)
        where T : class
    {
        IsBusy = true;
        var wait = UIMainController.Window<UIWaitBackground>();
        if (waits) wait.OpenWindow();
        if (first != null) yield return Wait.For(first);
        var asking = question();
        yield return Wait.For(asking);
        IsBusy = false;
        hasGoneOn = !waits || !wait.IsWindowVisible();
        if (!hasGoneOn) wait.CloseWindow();
        if (asking.Answer!.Status == GameServerResponseStatus.Ok) whenDone();
        else otherwise();
    }

    // Perhaps only the answer was lost. Or the clan has filled up or closed since the player saw it.
    IEnumerator<Wait> Explain(ClanInfoS clan)
    {
        yield return Wait.For(Server.RequestUserProfile(AppUtils.GetUserTag()));
        if (Own.Profile.clantag == clan.clantag)
        {
            Enter("clan.JoinClanAction");
            yield break;
        }
        var asking = Server.RequestClanInfo(clan.clantag);
        yield return Wait.For(asking);
        if (asking.Result is { } now && ReasonAgainst(now) is { } reason) Refuse(reason);
        else UILostConnectionPopup.OfferAgain(() => Join(clan));
    }

    // Perhaps only the answer was lost.
    IEnumerator<Wait> GiveUp(ClanInfoS clan)
    {
        var asking = Server.RequestUserProfile(AppUtils.GetUserTag());
        yield return Wait.For(asking);
        if (Own.Profile.clantag != "") yield break;
        UILostConnectionPopup.OfferAgain(() => Found(clan));
    }

    // However many answers are lost: what stands is settled with the news of it, and what does not is forgotten.
    IEnumerator<Wait> LookAfterFoundings()
    {
        while (true)
        {
            yield return Wait.Until(() => Data.foundings.Count > 0 && !IsBusy && Server.IsOnline);
            yield return Wait.RealSeconds(Patience);
            if (IsBusy) continue;
            int tries = Data.foundings.Count;
            var asking = Server.RequestUserProfile(AppUtils.GetUserTag());
            yield return Wait.For(asking);
            // He may have tried again meanwhile.
            if (!IsBusy && Data.foundings.Count == tries && asking.Result is { clantag: "" }) EndFounding(stands: false);
        }
    }
}
