using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Seasonal.Tournaments;

// A round, from taking part to the prize:
//
//     State              The player                               The icon on the map opens                     Next step
//     PreOpenCountDown   waits for the next round                 nothing: the other tournament is shown        the round begins
//     Opening            does not take part yet (!IsEnrolled)     the introduction (UIEventPreWarmPopup)        Enrol
//                        has collected nothing yet (!hasBegun)    the introduction; for clans, the standings    Collect
//                        has collected something                  the standings (UITournamentPopup)             the round ends
//     Finished           has not taken the result yet             the standings, with the prize                 Claim

/// <summary>
/// The player's part in one of the two tournaments: that of players, who collect stars, or that of clans. The game server decides the ranks and prizes.
/// This class stores the server's last answer, and counts the symbols that the player collects at the slot machine.
/// </summary>
public sealed class Tournament
{
    /// <summary>Refers to the tournament's state in the save.</summary>
    public delegate ref SocialEventState SavedState();

    /// <summary>Seconds until the server is asked again after the first failed request or outdated answer. The delay doubles with each further one.</summary>
    const int MinRetryDelay = 10;

    /// <summary>The longest delay until the server is asked again after a failed request or an outdated answer, in seconds.</summary>
    const int MaxRetryDelay = 600;

    /// <summary>Seconds until a player who takes part gets the current rank, which others may have changed. So all members of a clan soon see the same.</summary>
    const int SecondsBetweenUpdates = 180;

    readonly RemoteTriggerType enrolRequest;
    readonly Func<TournamentData.Part> data;
    readonly SavedState state;
    GameServerRequest<RemoteTriggerS>? claiming;
    double retryAt;
    int retryDelay = MinRetryDelay;

    /// <summary>Whether the server must be asked again, because something has changed since its last answer.</summary>
    bool isOutdated = true;

    /// <summary>Whether the server has told the state since the game started or something changed. If not, the state in the save may be outdated.</summary>
    bool isConfirmed;

    /// <param name="enrolRequest">
    /// The request to take part. Its number plus 2 is the request for the tournament's state, plus 4 the request for the prize.
    /// </param>
    /// <param name="symbol">The symbol that players collect. It counts when it lands on a counted row of the slot machine, usually the middle one.</param>
    internal Tournament(RemoteTriggerType enrolRequest, Symbols symbol, Func<TournamentData.Part> data, SavedState state, Func<GameSettings, int> opensAbove)
    {
        (this.enrolRequest, this.data, this.state, OpensAbove) = (enrolRequest, data, state, opensAbove);
        Icon = $"symbols/{symbol.FileName()}";
        Counter = new(() => symbol, () => ref data().counted)
        {
            // In a round of the clans, also counts while the player does not take part, because another member may enter their clan while the game is offline. For
            // the clan, only that counts which the server receives after the clan has entered.
            IsOn = () => IsCollecting || (IsForClans && GameServerTimer.GetServerTime() is var now && now >= data().roundBegin && now < data().roundEnd),
            IsShown = () => IsCollecting,
            Icon = () => Icon,
            TakenCount = () => (int)Math.Max(data().collected - data().start, 0),
        };
    }

    /// <summary>Raised when the server has answered, or when the player has collected more.</summary>
    public event Action? Changed;

    public Func<GameSettings, int> OpensAbove { get; }

    /// <summary>Picture of the symbol that is collected.</summary>
    public string Icon { get; }

    public SymbolCounter Counter { get; }

    public SocialEventState State => state();

    public bool IsEnrolled => data().isEnrolled;

    public bool IsRunning => State == SocialEventState.Opening && SecondsLeft > 0;

    /// <summary>Whether what the player collects now counts for them or their clan, as far as the game knows.</summary>
    public bool IsCollecting => (IsRunning && IsEnrolled) || GameServerTimer.GetServerTime() < data().countsUntil;

    /// <summary>Whether a round has ended and its result waits for the player. Players who have collected nothing get no result.</summary>
    public bool HasResult => State == SocialEventState.Finished;

    /// <summary>The player's prize in the round that has ended. Null if there is none.</summary>
    public GiftPack? Prize => HasResult && Rank >= 0 ? PrizeOf(Rank) : null;

    /// <summary>Whether the player or their clan has won the round, and the player has neither looked at the result nor taken the prize yet.</summary>
    public bool HasUnseenVictory => isConfirmed && HasResult && Rank == 0 && data().seen != data().ends;

    /// <summary>Whether a round is running that the player neither takes part in nor has been told about.</summary>
    public bool IsNew => IsRunning && !IsEnrolled && data().explained != data().ends;

    public int SecondsLeft => (int)(data().ends - GameServerTimer.GetServerTime());

    /// <summary>The rank of the player or their clan. The first rank is 0. −1 if there is no rank.</summary>
    public int Rank => data().rank;

    /// <summary>The rank that the player saw last.</summary>
    public int SeenRank
    {
        get => data().seenRank;
        set => data().seenRank = value;
    }

    /// <summary>Whether the player takes part, but has not collected anything yet.</summary>
    public bool IsWaitingForFirst => IsRunning && IsEnrolled && !data().hasBegun;

    /// <summary>Whether the player has collected anything in the running round.</summary>
    public bool HasCollected => IsCollecting && Counter.TakenCount() + Counter.PendingCount > 0;

    public required Func<UITournamentPopup> StandingsWindow { private get; init; }

    public required Func<UIEventPreWarmPopup> IntroductionWindow { private get; init; }

    /// <summary>The gift for the first symbols that the player collects in a round. Null for none.</summary>
    public Func<GiftPack>? WelcomeGift { get; init; }

    /// <summary>Returns the prize for a place. The first place is 0. Null for places without a prize.</summary>
    public required Func<int, GiftPack?> PrizeOf { get; init; }

    bool IsForClans => enrolRequest == RemoteTriggerType.EnrollClanTour;

    bool IsOpen => GameController.Instance.IsFeatureOpen(OpensAbove);

    /// <summary>Whether a round has begun or ended since the server's last answer. Always false while a result waits for the player.</summary>
    bool IsStale => !HasResult && SecondsLeft <= 0;

    /// <summary>Asks the server to let the player take part.</summary>
    public GameServerRequest<RemoteTriggerS> Enrol() => SendRequest(enrolRequest);

    /// <summary>Asks the server for the prize of the round that has ended. The server gives the prize together with its answer.</summary>
    public GameServerRequest<RemoteTriggerS> Claim()
    {
        // Asks for the tournament's state again, because the answer to this request may get lost after the server has given the prize. The prize then
        // arrives like other gifts of the server.
        RefreshState();
        return claiming = SendRequest(enrolRequest + 4);
    }

    /// <summary>
    /// Adds the symbols that have flown from the slot machine into the tournament's icon to the number that the player has collected. The server has counted
    /// them before, with the first save that contained them.
    /// </summary>
    /// <returns>
    /// The <see cref="WelcomeGift"/> for the player's first symbols in this round, as pending rewards. Empty if these were not the first, or if there is
    /// no such gift.
    /// </returns>
    public List<PendingReward> Collect()
    {
        var part = data();
        // Symbols from an earlier visit arrive without any action of the player, so the gift must not count as progress when two saves are compared.
        var rewards = part.hasBegun || WelcomeGift == null ? [] : StorageController.Instance.SaveAutomaticChange(WelcomeGift().RecordAsPending);
        part.collected += Counter.Take();
        part.hasBegun = true;
        StorageController.Instance.SaveAll();
        RefreshState();
        Changed.Raise();
        return rewards;
    }

    /// <summary>
    /// Opens the standings if they show something, otherwise the introduction. The standings of the clans' tournament may show something before the
    /// player has collected anything, because other members may have.
    /// </summary>
    public void OpenWindow()
    {
        if (HasResult)
            data().seen = data().ends;
        if (HasResult || (IsEnrolled && (data().hasBegun || IsForClans)))
            StandingsWindow().OpenWindow();
        else
            OpenIntroduction();
    }

    /// <param name="asksForRules">Whether the player wants to read the rules. Otherwise, players who already take part are told where to begin.</param>
    public void OpenIntroduction(bool asksForRules = false)
    {
        data().explained = data().ends;
        var window = IntroductionWindow();
        window.AsksForRules = asksForRules;
        window.OpenWindow();
    }

    /// <summary>
    /// Asks the server for the state again. Call this when something has changed that the tournament depends on, such as the player's clan.
    /// </summary>
    public void RefreshState() => (isOutdated, isConfirmed, retryAt, retryDelay) = (true, false, 0, MinRetryDelay);

    /// <summary>
    /// Asks the server for the state when a round has begun or ended, after any other change, and every few minutes while the player takes part. First waits
    /// until the server has received the player's latest save, because that contains the score and the round in which the player has collected it.
    /// </summary>
    internal IEnumerator<Wait> KeepStateFresh()
    {
        double updateAt = 0;
        while (true)
        {
            yield return Wait.Until(() =>
                IsOpen
                && claiming is not { IsDone: false }
                && App.Clock.RealNow >= retryAt
                && GameServer.Instance.IsServerUpToDate
                && (IsStale || isOutdated || (IsRunning && IsEnrolled && App.Clock.RealNow >= updateAt))
            );
            isOutdated = false;
            updateAt = App.Clock.RealNow + SecondsBetweenUpdates;
            var asking = SendRequest(enrolRequest + 2);
            yield return Wait.For(asking);
            isOutdated |= asking.Result == null;
            bool isUpToDate = asking.Result != null && !IsStale;
            retryAt = isUpToDate ? 0 : App.Clock.RealNow + retryDelay;
            retryDelay = isUpToDate ? MinRetryDelay : Math.Min(retryDelay * 2, MaxRetryDelay);
        }
    }

    GameServerRequest<RemoteTriggerS> SendRequest(RemoteTriggerType requestType) =>
        GameServer.Instance.CommonRemoteTrigger(requestType).OnSuccess(ApplyResponse);

    void ApplyResponse(RemoteTriggerS response)
    {
        isConfirmed = true;
        var part = data();
        bool isClaim = response.triggertype >= RemoteTriggerType.ClaimStarTour;
        // After a claim, the player no longer takes part in the round that has ended, even if they had already taken its prize on another computer.
        // Whether they take part in a new round is not in the answer, so the server is asked again.
        if (isClaim)
        {
            (part.isEnrolled, part.hasBegun, part.rank, part.seenRank) = (false, false, -1, -1);
            RefreshState();
        }
        else
        {
            // An older server does not tell the start. It is then what the player had when they joined, or less if an earlier build has stored too much.
            long start = response.start ?? (part.isEnrolled ? Math.Min(part.start, part.collected) : part.collected);
            // Symbols that do not count in this round neither fly into its icon nor bring the gift for the first ones.
            part.collected += Counter.Take((int)Math.Clamp(start - part.collected, 0, Counter.PendingCount));
            if (response.tagbool && !part.isEnrolled)
                (part.hasBegun, part.seenRank) = (false, -1);
            (part.isEnrolled, part.rank, part.start) = (response.tagbool, response.Rank, start);
            (part.countsUntil, part.roundBegin, part.roundEnd) = (response.countsuntil, response.roundbegin, response.roundend);
        }
        // Stored with the next save. Saving now would also send the whole save to the server, every few minutes even if the player does nothing.
        (state(), part.ends) = (response.tagint, response.taglong);
        Changed.Raise();
    }
}
