using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// The players' tournament, in which stars are collected, or the clans' tournament, as the player sees it. The game server decides everything. This
/// class remembers its last answer, and counts the symbols that the player collects at the machine.
/// </summary>
public sealed class Tournament
{
    /// <summary>Refers to the tournament's state in the save.</summary>
    public delegate ref SocialEventState SavedState();

    /// <summary>Seconds until the server is asked again after an answer that did not help: at first, and at most. The pause doubles each time.</summary>
    const int MinRetryDelay = 10,
        MaxRetryDelay = 600;

    readonly RemoteTriggerType enrolRequest;
    readonly Func<TournamentData.Part> data;
    readonly SavedState state;
    GameServerRequest<RemoteTriggerS>? claiming;
    double retryAt;
    int retryDelay = MinRetryDelay;

    /// <summary>Whether something has happened since the server's last answer.</summary>
    bool isOutdated = true;

    /// <param name="enrolRequest">The request to take part. The requests for the state and for the prize have the numbers 2 and 4 above it.</param>
    /// <param name="symbol">The symbol that counts when it lands on the middle row.</param>
    internal Tournament(RemoteTriggerType enrolRequest, Symbols symbol, Func<TournamentData.Part> data, SavedState state, Func<GameSettings, int> opensAbove)
    {
        (this.enrolRequest, this.data, this.state, OpensAbove) = (enrolRequest, data, state, opensAbove);
        Icon = $"symbols/{symbol.FileName()}";
        Counter = new(() => symbol, () => ref data().counted) { IsOn = () => IsRunning && IsEnrolled, Icon = () => Icon };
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

    /// <summary>Whether the round has ended and the player has not taken its result yet.</summary>
    public bool HasResult => State == SocialEventState.Finished;

    /// <summary>The player's prize in the round that has ended. Null if there is none.</summary>
    public GiftPack? Prize => HasResult && Rank >= 0 ? PrizeOf(Rank) : null;

    /// <summary>Whether the player has won the round and has not looked at the result yet.</summary>
    public bool HasUnseenVictory => HasResult && Rank == 0 && data().seen != data().ends;

    /// <summary>Whether the player has not been told about the current round yet.</summary>
    public bool IsNew => IsRunning && !IsEnrolled && data().explained != data().ends;

    public int SecondsLeft => (int)(data().ends - GameServerTimer.GetServerTime());

    /// <summary>The first rank is 0; −1 for no rank.</summary>
    public int Rank => data().rank;

    /// <summary>The rank that the player saw last.</summary>
    public int SeenRank
    {
        get => data().seenRank;
        set => data().seenRank = value;
    }

    /// <summary>Whether the player takes part, but has not collected anything yet.</summary>
    public bool IsWaitingForFirst => IsRunning && IsEnrolled && !data().hasBegun;

    public required Func<UITournamentPopup> StandingsWindow { private get; init; }

    public required Func<UIEventPreWarmPopup> IntroductionWindow { private get; init; }

    /// <summary>The gift for the first symbols that the player collects in a round. Null for none.</summary>
    public Func<GiftPack>? WelcomeGift { get; init; }

    /// <summary>Returns the prize for a place. The first place is 0. Null for places without a prize.</summary>
    public required Func<int, GiftPack?> PrizeOf { get; init; }

    bool IsOpen => GameController.Instance!.IsFeatureOpen(OpensAbove);

    /// <summary>Whether a round has begun or ended since the server's last answer.</summary>
    bool IsStale => !HasResult && SecondsLeft <= 0;

    /// <summary>Asks the server to let the player take part.</summary>
    public GameServerRequest<RemoteTriggerS> Enrol() => SendRequest(enrolRequest);

    /// <summary>Takes the prize of the round that has ended. The server gives it together with its answer.</summary>
    public GameServerRequest<RemoteTriggerS> Claim()
    {
        // If only the answer gets lost, the server has already given the prize. It then arrives like other gifts of the server, and the state must
        // be asked for again.
        RefreshState();
        return claiming = SendRequest(enrolRequest + 4);
    }

    /// <summary>Moves the symbols that the machine has counted into the player's score, which is in the save. The server gets it with the save.</summary>
    /// <returns>The gift for the player's first symbols in this round, as pending rewards. Empty if these were not the first.</returns>
    public List<PendingReward> Collect()
    {
        var part = data();
        // Symbols from an earlier visit arrive by themselves, so the gift must not count as something that the player has played.
        var rewards = part.hasBegun || WelcomeGift == null ? [] : StorageController.Instance!.SaveAutomaticChange(WelcomeGift().RecordAsPending);
        part.collected += Counter.Take();
        part.hasBegun = true;
        StorageController.Instance!.SaveAll();
        RefreshState();
        Changed.Raise();
        return rewards;
    }

    /// <summary>
    /// Opens the standings if there is something to see there, otherwise the introduction. In the clans' tournament, other members may have collected
    /// something before the player has.
    /// </summary>
    public void OpenWindow()
    {
        if (HasResult)
            data().seen = data().ends;
        if (HasResult || (IsEnrolled && (data().hasBegun || enrolRequest == RemoteTriggerType.EnrollClanTour)))
            StandingsWindow().OpenWindow();
        else
            OpenIntroduction();
    }

    public void OpenIntroduction()
    {
        data().explained = data().ends;
        IntroductionWindow().OpenWindow();
    }

    /// <summary>
    /// Asks the server for the state again. Call this when something has changed that the tournament depends on, such as the player's clan.
    /// </summary>
    public void RefreshState() => (isOutdated, retryAt, retryDelay) = (true, 0, MinRetryDelay);

    /// <summary>Asks the server for the state whenever it may have changed, but only after the server has received the player's latest save.</summary>
    internal IEnumerator<Wait> KeepStateFresh()
    {
        while (true)
        {
            yield return Wait.Until(() =>
                IsOpen
                && claiming is not { IsDone: false }
                && App.Clock.RealNow >= retryAt
                && (IsStale || (isOutdated && GameServer.Instance!.IsServerUpToDate))
            );
            isOutdated = false;
            var asking = SendRequest(enrolRequest + 2);
            yield return Wait.For(asking);
            isOutdated |= asking.Result == null;
            bool hasHelped = asking.Result != null && !IsStale;
            retryAt = hasHelped ? 0 : App.Clock.RealNow + retryDelay;
            retryDelay = hasHelped ? MinRetryDelay : Math.Min(retryDelay * 2, MaxRetryDelay);
        }
    }

    GameServerRequest<RemoteTriggerS> SendRequest(RemoteTriggerType requestType) =>
        GameServer.Instance!.CommonRemoteTrigger(requestType).OnSuccess(ApplyResponse);

    void ApplyResponse(RemoteTriggerS response)
    {
        var part = data();
        bool isClaim = response.triggertype >= RemoteTriggerType.ClaimStarTour;
        // The answer to a claim is about the round that has ended. Whether the player takes part in a new one must be asked separately. This also
        // holds if they have already taken the prize on another computer.
        if (isClaim)
        {
            (part.isEnrolled, part.hasBegun, part.rank, part.seenRank) = (false, false, -1, -1);
            RefreshState();
        }
        else
        {
            if (response.tagbool && !part.isEnrolled)
                (part.hasBegun, part.seenRank) = (false, -1);
            part.isEnrolled = response.tagbool;
            part.rank = response.Rank;
        }
        (state(), part.ends) = (response.tagint, response.taglong);
        StorageController.Instance!.SaveAll();
        Changed.Raise();
    }
}
