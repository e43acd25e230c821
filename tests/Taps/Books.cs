using System.Text.RegularExpressions;
using Hopreel.Common.Gifts;
using Hopreel.Game.Analytics;
using Hopreel.Game.Social.Players;

namespace Hopreel.Tests.Taps;

/// <summary>
/// Keeps its own accounts of all that the player has, and compares them with the game's. Whatever the player gets must have been promised, and
/// must come only once. Whatever they lose must have been spent. Timed effects must last exactly as long as the rewards that they came from.
/// </summary>
sealed class Books
{
    static readonly SoftCurrencyType[] currencies = Enum.GetValues<SoftCurrencyType>();
    static readonly BoosterType[] boosters = [.. Enum.GetValues<BoosterType>().Where(type => Goods.Find(type.FileName()) is { IsTimed: false })];

    /// <summary>Each timed effect, with its end in the save and whether the game treats it as running.</summary>
    static readonly (Goods Goods, Func<ProgressData, long> End, Func<GameController, bool> Runs)[] effects =
    [
        (Goods.InfiniteLives, save => save.InfinityLivesFinishTime, game => game.IsInfiniteLives),
        (Goods.Find("timed_fishfly")!, save => save.InfinityTimedBoosterFinishTime[0], game => game.TimedFishFly.IsRunning),
        (Goods.Find("timed_rainbow")!, save => save.InfinityTimedBoosterFinishTime[1], game => game.TimedRainbow.IsRunning),
        (Goods.Find("timed_strippedbomb")!, save => save.InfinityTimedBoosterFinishTime[2], game => game.TimedStrippedBomb.IsRunning),
        (Goods.Find("timed_squarebomb")!, save => save.InfinityTimedBoosterFinishTime[3], game => game.TimedSquareBomb.IsRunning),
        (Goods.Find("timed_splash")!, save => save.InfinityTimedBoosterFinishTime[4], game => game.TimedSplash.IsRunning),
        (Goods.DoubleCollect, save => save.InfinityDoubleCollectFinishTime[0], game => game.DoubleChip.IsRunning),
        (Goods.DoubleCollect, save => save.InfinityDoubleCollectFinishTime[1], game => game.DoubleBonus.IsRunning),
    ];

    /// <summary>The analytics event that the game logs whenever coins are spent.</summary>
    static readonly Regex receipt = new("\"longmap\":\"coins_spent:(\\d+)");

    readonly Action<string> report;
    readonly Dictionary<PendingReward, int> promised = [];
    readonly Dictionary<Goods, int> landed = [];
    readonly Dictionary<SoftCurrencyType, int> balances = [];
    readonly HashSet<long> grants;
    long[] ends = [];
    int[] counts = [];
    int coinsTaken,
        coinsReported,
        deposit,
        hearts,
        heartsLeftOver,
        lastCheck,
        lastAwake;
    long lastGrant;
    bool isOpen;

    /// <summary>Starts from what the player has when the game has started.</summary>
    /// <param name="grants">The numbers of all the server's gifts that the player's save has received.</param>
    /// <param name="report">Called with a description of each mismatch.</param>
    public Books(HashSet<long> grants, Action<string> report)
    {
        (this.grants, this.report) = (grants, report);
        StartOver();
        var game = GameHost.Game;
        game.OnCurrencyChanged += CheckChange;
        // The player's save is about to be replaced by another one.
        game.SoftResetBegins += () => isOpen = false;
        game.OnSoftReset += StartOver;
        // An ended season pass may leave the player with more hearts than the limit. The surplus is lost together with the first heart.
        game.OnLoseLife += () => hearts = Math.Min(hearts, StorageController.Progress.Hearts + game.GetMissingHearts()) - 1;
        game.HeartLeftOver += _ => heartsLeftOver++;
        StorageController.Instance.Saved += TrackRewards;
        GiftPack.Given += (_, _) => NoteGrant();
        App.Idling += () => lastAwake = App.Clock.UtcSeconds;
        AnalyticsController.LogEnable = true;
        App.Log.Written += (_, text, _) =>
        {
            if (receipt.Match(text) is { Success: true } paid)
                coinsReported += int.Parse(paid.Groups[1].Value);
        };
    }

    /// <summary>Compares everything. Call it after each frame.</summary>
    public void Check()
    {
        if (!isOpen)
            return;
        TrackRewards();
        var (game, save, now) = (GameHost.Game, StorageController.Progress, App.Clock.UtcSeconds);
        foreach (var type in currencies)
        {
            if (game.GetCurrency(type) == balances[type])
                continue;
            report($"{game.GetCurrency(type)} {type} instead of {balances[type]}: changed without an event");
            balances[type] = game.GetCurrency(type);
        }
        // The deposit for a new clan counts as spent once the clan exists. If it could not be founded, the coins are promised to the player again.
        int released = deposit - Deposit;
        if (released > 0 && promised.Any(promise => promise.Key.Goods == Goods.Coins && promise.Value == released))
            released = 0;
        if (coinsTaken + released != coinsReported)
            report($"{coinsTaken + released} coins were taken, but {coinsReported} were reported as spent");
        // Apart from hearts received as rewards, one recovers in each interval.
        int recovered = save.Hearts - hearts - landed.GetValueOrDefault(Goods.Hearts) + heartsLeftOver;
        if (recovered < 0 || recovered > 1 + Math.Max(0, now - lastCheck) / game.GameSettings.heartRecoveryTime)
            report($"{save.Hearts} hearts after {hearts}: {recovered} would have recovered");
        for (int i = 0; i < boosters.Length; i++)
        {
            int count = counts[i] + landed.GetValueOrDefault(Goods.Of(boosters[i]));
            if (game.GetBoosterCount(boosters[i]) != count)
                report($"{game.GetBoosterCount(boosters[i])} {boosters[i]} instead of {count}");
        }
        // If the clock jumps, because it was changed or the computer slept, timed effects keep the time that they had left.
        int jump = now - lastAwake is >= 0 and <= 60 ? 0 : now - lastAwake;
        for (int i = 0; i < effects.Length; i++)
        {
            var (goods, end, runs) = effects[i];
            long expected = Math.Max(0, ends[i] + jump);
            if (landed.GetValueOrDefault(goods) is > 0 and var seconds)
                expected = Math.Max(expected, now) + seconds;
            if (end(save) != expected)
                report($"{goods.Name} ends {end(save) - expected} seconds later than it should");
            if (runs(game) != expected >= now)
                report($"{goods.Name} {(runs(game) ? "runs" : "does not run")} {expected - now} seconds before its end");
        }
        lastCheck = lastAwake = now;
        TakeBaseline();
    }

    static int Deposit => StorageController.Part<ProfileData>().deposit;

    static IEnumerable<PendingReward> Promises => StorageController.Progress.PendingRewards.Where(reward => reward.Goods != null);

    void StartOver()
    {
        isOpen = true;
        lastAwake = App.Clock.UtcSeconds;
        promised.Clear();
        foreach (var type in currencies)
            balances[type] = GameHost.Game.GetCurrency(type);
        foreach (var reward in Promises)
            promised[reward] = reward.AmountLeft;
        lastGrant = StorageController.Progress.LastGrant;
        grants.RemoveWhere(number => number > lastGrant);
        TakeBaseline();
    }

    void TakeBaseline()
    {
        landed.Clear();
        (coinsTaken, coinsReported, deposit, hearts, heartsLeftOver) = (0, 0, Deposit, StorageController.Progress.Hearts, 0);
        ends = [.. effects.Select(effect => effect.End(StorageController.Progress))];
        counts = [.. boosters.Select(GameHost.Game.GetBoosterCount)];
    }

    void CheckChange(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (!isOpen)
            return;
        var goods = Goods.Of(type);
        landed.Remove(goods);
        TrackRewards();
        int handedOver = landed.GetValueOrDefault(goods),
            gain = change.New - change.Old;
        if (balances[type] != change.Old)
            report($"{change.Old} {type} instead of {balances[type]}: changed without an event");
        balances[type] = change.New;
        if (gain > 0 && handedOver != gain)
            report($"{gain} {type} were added, but {handedOver} came from promised rewards");
        if (gain < 0 && type == SoftCurrencyType.Coins)
            coinsTaken -= gain;
    }

    // Finds out which promised rewards were handed over. Also runs after each save: every new promise is saved at once, so none is missed.
    void TrackRewards()
    {
        if (!isOpen || !StorageController.HasSave)
            return;
        foreach (var (reward, left) in promised.ToArray())
        {
            if (reward.AmountLeft == left)
                continue;
            landed[reward.Goods!] = landed.GetValueOrDefault(reward.Goods!) + left - reward.AmountLeft;
            if (reward.AmountLeft > 0)
                promised[reward] = reward.AmountLeft;
            else
                promised.Remove(reward);
        }
        foreach (var reward in Promises)
            promised.TryAdd(reward, reward.AmountLeft);
    }

    void NoteGrant()
    {
        long number = StorageController.Progress.LastGrant;
        // The numbers of another account may be lower.
        if (number > lastGrant && !grants.Add(number))
            report($"grant {number} was received twice");
        lastGrant = number;
    }
}
