using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>Lets the player join, leave, found and change a clan. Only one of these runs at a time, however often the player taps.</summary>
public sealed class ClanActions : SceneSingleton<ClanActions>
{
    /// <summary>Seconds between two checks whether the server has founded the player's clan. The checks are needed if the server's answer was lost.</summary>
    const float SecondsBetweenChecks = 5;

    /// <summary>The server's error code for a clan that does not exist, or no longer.</summary>
    const int NoSuchClan = 104;

    /// <summary>Returns what else the player should know before they leave their clan, as a sentence. Empty for nothing.</summary>
    public static readonly Supplied<Func<string>> LeaveHint = new(fallback: static () => "");

    bool hasStoppedWaiting;

    /// <summary>Whether the player is joining, leaving, founding or changing a clan at the moment.</summary>
    public bool IsBusy { get; private set; }

    static OwnProfile Own => OwnProfile.Instance;

    static GameServer Server => GameServer.Instance;

    static ProfileData Data => StorageController.Part<ProfileData>();

    static GameController Game => GameController.Instance;

    static int Price => Game.GameSettings.ClanCreatePrice;

    /// <summary>
    /// Text that tells the player what happens if they leave their clan. If they are its founder, it gets a new leader, ends, or is kept for them by simulated
    /// players. Others may be unable to come back.
    /// </summary>
    static string LeaveWarning =>
        Own.Clan is not { } clan ? Language.Get("clan.LeftClanDesc")
        : clan.foundertag != Own.Profile.usertag
            ? Language.Get((ClanStatus)clan.status is ClanStatus.InviteOnly or ClanStatus.Closed ? "clan.LeftClanDesc.Closed" : "clan.LeftClanDesc")
        : clan.heirtag != "" ? Language.Get("clan.LeftClanDesc.Heir", KitName.GetDisplayName(clan.heirnick, clan.heirtag))
        : Language.Get(clan.member > 1 ? "clan.LeftClanDesc.Kept" : "clan.LeftClanDesc.Alone");

    /// <summary>Coins that founding a clan would cost now. 0 if the price is already held back for an earlier attempt.</summary>
    internal static int FoundingPriceDue => Data.deposit > 0 ? 0 : Price;

    internal static bool CanPayForFounding => Game.GetCoins() >= FoundingPriceDue;

    /// <summary>
    /// Joins a clan. Players without a name are first asked for one, so that the other members can recognise them. They are not asked again after they have
    /// postponed it.
    /// </summary>
    public void Join(ClanInfoS clan)
    {
        if (GetJoinRefusal(clan) is { } reason)
            ShowRefusal(reason);
        else
            UIUserInputWindow.AskForNameBefore("Clan", Post);

        void Post(GameServerRequest<UserProfileS>? naming) =>
            RunAction(
                () => Server.PostJoinOrLeftClan(clan.clantag, join: true),
                () => ShowOwnClan("clan.JoinClanAction"),
                () => Run(HandleFailedJoin(clan)),
                naming
            );
    }

    public void Leave()
    {
        // Leaving must wait while it is unknown whether a clan was founded: the player may be in a clan whose tag the game does not know yet.
        if (Data.foundings.Count > 0)
        {
            UILostConnectionPopup.OfferRetry(Leave);
            return;
        }
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("clan.LeftClanTitle"),
            DescriptionText = $"{LeaveWarning} {LeaveHint.Value()}".Trim(),
            TemplateType = 1,
        };
        AskPlayer(question, () =>
            RunAction(() => Server.PostJoinOrLeftClan(Own.Profile.clantag, join: false), () => UIInformationWindowPopup.Tell("clan.LeftClanAction"))
        );
    }

    /// <summary>
    /// Founds a clan. The price is taken from the player first, and returned if the clan was not founded. The player's profile is requested before that, to
    /// make sure that the server can be reached.
    /// </summary>
    public void StartFounding(ClanInfoS clan)
    {
        // After a failed attempt, the returned price may still be flying to its counter.
        Game.GiveFlyingRewards(Goods.Coins);
        if (CanPayForFounding)
            RunAction(() => Server.RequestUserProfile(AppUtils.GetUserTag()), () => PayForFounding(clan));
    }

    /// <param name="clan">The player's own clan, with the changes.</param>
    public void Change(ClanInfoS clan, Action whenDone) =>
        RunAction(
            () => Server.PostNewClanInfoToServer(clan),
            () =>
            {
                UIInformationWindowPopup.Tell("clan.actiondone");
                whenDone();
            }
        );

    /// <summary>
    /// Shows the player a question or a message about a clan or one of its members. If they accept it, the window that shows the clan is closed, because its
    /// content may be outdated.
    /// </summary>
    internal static void AskPlayer(AlertPopupParameters question, Action? whenAgreed = null)
    {
        UIAlertWindowPopup.Ask(question, answer =>
        {
            if (answer.CallbackType != PopupCallbackType.Accepted)
                return;
            Close("ClanInfoPopup");
            whenAgreed.Raise();
        });
    }

    /// <summary>Returns why the player may not join the clan, in their language; null if they may.</summary>
    internal static string? GetJoinRefusal(ClanInfoS clan)
    {
        if (clan.awayuntil - GameServerTimer.GetServerTime() is > 0 and var away)
            return Language.Get("clan.statusaway", Countdown.TimeText((int)away));
        int opening = Game.GameSettings.ClanOpenMatch3Level + 1;
        if (Game.HighestLevel < opening)
            return Language.Get("userprofile.CanNotJoinClanDesc", opening);
        // A founder can return to their clan even if it is closed or needs a higher level, but not if it is full.
        bool leads = clan.foundertag == Own.Profile.usertag;
        if (!leads && Game.HighestLevel < clan.requiredlevel)
            return Language.Get("clan.statuspasslevel", clan.requiredlevel);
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
        Own.Changed += EndFoundingIfInClan;
        Run(CheckFoundings());
    }

    static void ShowRefusal(string reason) =>
        AskPlayer(
            new()
            {
                TitleText = Language.Get("userprofile.CanNotJoinClanTitle"),
                DescriptionText = reason,
                ButtonAcceptText = Language.Get("Button.OK"),
                ShowButtonDenied = false,
            }
        );

    void PayForFounding(ClanInfoS clan)
    {
        // Shows no message if the player is already in a clan, perhaps the one that they have just tried to found, because the game shows that clan by now.
        if (Own.Profile.clantag != "" || !CanPayForFounding)
            return;
        // Saved to the disk at once, because the server may found the clan before this frame ends, and the game may crash right after that.
        StorageController.Instance.SaveDurably(() =>
        {
            Data.foundings.Add(clan.name);
            if (Data.deposit == 0)
                Game.TrySpendCoins(Data.deposit = Price);
        });
        RunAction(
            () => Server.PostNewClanInfoToServer(clan),
            () => ShowOwnClan("clan.CreatedSuccessful"),
            () => Run(HandleFailedFounding(clan)),
            waits: !hasStoppedWaiting
        );
    }

    // Called whenever the player's profile or clan changes, not only after the answer to the founding, because the game may have been closed before that
    // answer came.
    static void EndFoundingIfInClan()
    {
        if (Data.foundings.Count > 0 && Own.Clan is { } clan)
            EndFounding(hasSucceeded: clan.foundertag == Own.Profile.usertag && Data.foundings.Contains(clan.name));
    }

    static void EndFounding(bool hasSucceeded)
    {
        int back = hasSucceeded ? 0 : Data.deposit;
        if (hasSucceeded)
            AnalyticsController.Track(new CoinsSpent(Data.deposit, "social", "clanCreate"));
        Data.foundings.Clear();
        Data.deposit = 0;
        StorageController.Instance.SaveAll();
        if (back > 0)
            UIAnimationAssistant.main.Fly(StorageController.Instance.SaveAutomaticChange(() => Game.AddPendingReward(Goods.Coins, back)));
    }

    // Opens the player's clan and closes the windows above it. Players who have stopped waiting for the answer only get a message.
    void ShowOwnClan(string textKey)
    {
        if (hasStoppedWaiting)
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
        if (UIMainController.Instance.GetWindow(window) is { } visited && visited.IsWindowVisible())
            visited.CloseWindow();
    }

    /// <param name="first">A request that must be answered before this one is sent.</param>
    /// <param name="waits">
    /// Whether a window keeps the player waiting for the answer. False if they have closed that window before, because their game must not be interrupted
    /// again.
    /// </param>
    void RunAction<T>(
        Func<GameServerRequest<T>> sendRequest,
        Action whenDone,
        Action? otherwise = null,
        GameServerRequest<UserProfileS>? first = null,
        bool waits = true
    )
        where T : class
    {
        if (!IsBusy)
            Run(Send(sendRequest, whenDone, otherwise ?? (() => UILostConnectionPopup.OfferRetry(() => RunAction(sendRequest, whenDone))), first, waits));
        else if (!UIMainController.Window<UIWaitBackground>().IsWindowVisible())
            // The player has stopped waiting for the last action, which is still running.
            UIInformationWindowPopup.Tell("clan.busy");
    }

    IEnumerator<Wait> Send<T>(Func<GameServerRequest<T>> sendRequest, Action whenDone, Action otherwise, GameServerRequest<UserProfileS>? first, bool waits)
        where T : class
    {
        IsBusy = true;
        var wait = UIMainController.Window<UIWaitBackground>();
        if (waits)
            wait.OpenWindow();
        if (first != null)
            yield return Wait.For(first);
        var asking = sendRequest();
        yield return Wait.For(asking);
        IsBusy = false;
        hasStoppedWaiting = !waits || !wait.IsWindowVisible();
        if (!hasStoppedWaiting)
            wait.CloseWindow();
        if (asking.Answer!.Status == GameServerResponseStatus.Ok)
            whenDone();
        else
            otherwise();
    }

    // Finds out why joining has failed. Perhaps the player is in the clan and only the answer was lost, or the clan has become full or closed, or is gone.
    IEnumerator<Wait> HandleFailedJoin(ClanInfoS clan)
    {
        yield return Wait.For(Server.RequestUserProfile(AppUtils.GetUserTag()));
        if (Own.Profile.clantag == clan.clantag)
        {
            ShowOwnClan("clan.JoinClanAction");
            yield break;
        }
        var asking = Server.RequestClanInfo(clan.clantag);
        yield return Wait.For(asking);
        if (asking.Result is { } now && GetJoinRefusal(now) is { } reason)
            ShowRefusal(reason);
        else if (asking.Answer!.code == NoSuchClan)
            ShowRefusal(Language.Get("clan.gone"));
        else
            UILostConnectionPopup.OfferRetry(() => Join(clan));
    }

    // Offers another attempt, unless the clan was founded and only the answer was lost.
    IEnumerator<Wait> HandleFailedFounding(ClanInfoS clan)
    {
        var asking = Server.RequestUserProfile(AppUtils.GetUserTag());
        yield return Wait.For(asking);
        if (Own.Profile.clantag != "")
            yield break;
        UILostConnectionPopup.OfferRetry(() => StartFounding(clan));
    }

    // Settles attempts to found a clan, however many answers are lost. If the clan exists, the player's
    // profile says so, and EndFoundingIfInClan ends the attempt. If not, the player gets the price back.
    IEnumerator<Wait> CheckFoundings()
    {
        while (true)
        {
            yield return Wait.Until(() => Data.foundings.Count > 0 && !IsBusy && Server.IsOnline);
            yield return Wait.RealSeconds(SecondsBetweenChecks);
            if (IsBusy)
                continue;
            int tries = Data.foundings.Count;
            var asking = Server.RequestUserProfile(AppUtils.GetUserTag());
            yield return Wait.For(asking);
            // The price is not returned if the player has tried again meanwhile, because the new attempt may succeed.
            if (!IsBusy && Data.foundings.Count == tries && asking.Result is { clantag: "" })
                EndFounding(hasSucceeded: false);
        }
    }
}
