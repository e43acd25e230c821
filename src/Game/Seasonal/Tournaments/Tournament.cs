using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// The stars' tournament, or that of the clans, as it stands for the player. The game server decides everything; this remembers what it said
/// last, and counts what the machine brings.
/// </summary>
public sealed class Tournament
{
    /// <summary>The state in the save.</summary>
    public delegate ref SocialEventState SavedState();

    /// <summary>Seconds until an answer that did not help is asked for again, the first time and at most.</summary>
    const int FirstPause = 10, LongestPause = 600;

    readonly RemoteTriggerType enrol;
    readonly Func<TournamentData.Part> data;
    readonly SavedState state;
    GameServerRequest<RemoteTriggerS>? claiming;
    double retryAt;
    int pause = FirstPause;

    /// <summary>Something has happened since the server last answered.</summary>
    bool isOutdated = true;

    /// <param name="enrol">The first of its three questions.</param>
    /// <param name="symbol">Counts on the middle row.</param>
    internal Tournament(RemoteTriggerType enrol, Symbols symbol, Func<TournamentData.Part> data, SavedState state, Func<GameSettings, int> opensAbove)
    {
        (this.enrol, this.data, this.state, OpensAbove) = (enrol, data, state, opensAbove);
        Icon = $"symbols/{symbol.FileName()}";
        Count = new(() => symbol, () => ref data().counted) { IsOn = () => IsRunning && IsEnrolled, Icon = () => Icon };
    }

    /// <summary>There is news from the server, or something more was collected.</summary>
    public event Action? Changed;

    public Func<GameSettings, int> OpensAbove { get; }

    /// <summary>What is collected.</summary>
    public string Icon { get; }

    public SymbolCount Count { get; }

    public SocialEventState State => state();

    public bool IsEnrolled => data().isEnrolled;

    public bool IsRunning => State == SocialEventState.Opening && SecondsLeft > 0;

    /// <summary>The player has not seen yet how it ended for him.</summary>
    public bool HasResult => State == SocialEventState.Finished;

    /// <summary>What the finished round has brought him, if anything.</summary>
    public GiftPack? Prize => HasResult && Rank >= 0 ? PrizeOf(Rank) : null;

    /// <summary>He has won, and has not looked yet.</summary>
    public bool IsTriumph => HasResult && Rank == 0 && data().seen != data().ends;

    /// <summary>The player does not know of the round yet.</summary>
    public bool IsNew => IsRunning && !IsEnrolled && data().explained != data().ends;

    public int SecondsLeft => (int)(data().ends - GameServerTimer.GetServerTime());

    /// <summary>From 0 on; −1 for none.</summary>
    public int Rank => data().rank;

    /// <summary>The rank at which the player last saw himself.</summary>
    public int SeenRank
    {
        get => data().seenRank;
        set => data().seenRank = value;
    }

    /// <summary>The player takes part, and has not collected anything yet.</summary>
    public bool IsWaitingForFirst => IsRunning && IsEnrolled && !data().hasBegun;

    public required Func<UITournamentPopup> Standings { private get; init; }

    public required Func<UIEventPreWarmPopup> Introduction { private get; init; }

    /// <summary>What the first thing that he collects in a round brings; null for nothing.</summary>
    public Func<GiftPack>? Welcome { get; init; }

    /// <summary>What whoever ends there gets; null from the place on where there are no more prizes.</summary>
    public required Func<int, GiftPack?> PrizeOf { get; init; }

    bool IsOpen => GameController.Instance!.IsAbove(OpensAbove);

    /// <summary>Something has begun or ended that the server has not told of.</summary>
    bool IsStale => !HasResult && SecondsLeft <= 0;

    /// <summary>Takes part from now on.</summary>
    public GameServerRequest<RemoteTriggerS> Enrol() => Ask(enrol);

    /// <summary>Takes what the finished round has brought. The server gives it with its answer.</summary>
    public GameServerRequest<RemoteTriggerS> Claim()
    {
        // Perhaps only the answer is lost, and the post brings the prize.
        AskAgain();
        return claiming = Ask(enrol + 4);
    }

    /// <summary>What the machine has counted is in the save from now on, and reaches the server with it.</summary>
    /// <returns>A gift that is owed to the player, if these were his first since he takes part.</returns>
    public List<PendingReward> Collect()
    {
        var part = data();
        // What was counted before he has come flies in by itself.
        var rewards = part.hasBegun || Welcome == null ? [] : StorageController.Instance!.SaveUnplayed(Welcome().Owe);
        part.collected += Count.Take();
        part.hasBegun = true;
        StorageController.Instance!.SaveAll();
        AskAgain();
        Changed.Raise();
        return rewards;
    }

    /// <summary>To the standings, once there is something to see there; until then, to what it is about. A clan may have begun without him.</summary>
    public void Enter()
    {
        if (HasResult) data().seen = data().ends;
        if (HasResult || (IsEnrolled && (data().hasBegun || enrol == RemoteTriggerType.EnrollClanTour))) Standings().OpenWindow();
        else Explain();
    }

    public void Explain()
    {
        data().explained = data().ends;
        Introduction().OpenWindow();
    }

    /// <summary>Something has changed on which it depends, such as the player's clan.</summary>
    public void AskAgain() => (isOutdated, retryAt, pause) = (true, 0, FirstPause);

    /// <summary>Asks how things stand whenever they may have changed, once the server has heard what the player did.</summary>
    internal IEnumerator<Wait> Follow()
    {
        while (true)
        {
            yield return Wait.Until(() => IsOpen && claiming is not { IsDone: false } && App.Clock.RealNow >= retryAt && (IsStale || (isOutdated && GameServer.Instance!.KnowsAll)));
            isOutdated = false;
            var asking = Ask(enrol + 2);
            yield return Wait.For(asking);
            isOutdated |= asking.Result == null;
            bool hasHelped = asking.Result != null && !IsStale;
            retryAt = hasHelped ? 0 : App.Clock.RealNow + pause;
            pause = hasHelped ? FirstPause : Math.Min(pause * 2, LongestPause);
        }
    }

    GameServerRequest<RemoteTriggerS> Ask(RemoteTriggerType question) => GameServer.Instance!.CommonRemoteTrigger(question).Tell(Hear);

    void Hear(RemoteTriggerS answer)
    {
        var part = data();
        bool isClaim = answer.triggertype >= RemoteTriggerType.ClaimStarTour;
        // A claim tells of the round that is over. What has begun since is another question, also if he has claimed on another computer.
        if (isClaim)
        {
            (part.isEnrolled, part.hasBegun, part.rank, part.seenRank) = (false, false, -1, -1);
            AskAgain();
        }
        else
        {
            if (answer.tagbool && !part.isEnrolled) (part.hasBegun, part.seenRank) = (false, -1);
            part.isEnrolled = answer.tagbool;
            part.rank = answer.Rank;
        }
        (state(), part.ends) = (answer.tagint, answer.taglong);
        StorageController.Instance!.SaveAll();
        Changed.Raise();
    }
}
