using System.Text.RegularExpressions;
using Hopreel.Common.Gifts;
using Hopreel.Game.Analytics;
using Hopreel.Game.Social.Players;

namespace Hopreel.Tests.Taps;

/// <summary>
/// Keeps account of all that the player has, beside the game's own: whatever comes was promised to him, and comes once; whatever goes was
/// spent; what lasts for a time lasts as long as all that was given of it.
/// </summary>
sealed class Books
{
    static readonly SoftCurrencyType[] currencies = Enum.GetValues<SoftCurrencyType>();
    static readonly BoosterType[] boosters = [.. Enum.GetValues<BoosterType>().Where(type => Goods.Find(type.FileName()) is { Lasts: false })];

    /// <summary>What lasts, and until when the save says so.</summary>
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

    /// <summary>What the game reports wherever coins are spent.</summary>
    static readonly Regex receipt = new(@"^CoinsSpent \{.* Amount = (\d+)");

    readonly Action<string> tell;
    readonly Dictionary<PendingReward, int> promised = [];
    readonly Dictionary<Goods, int> landed = [];
    readonly Dictionary<SoftCurrencyType, int> balances = [];
    readonly HashSet<long> grants;
    long[] ends = [];
    int[] counts = [];
    int coinsSpent, coinsPaid, deposit, hearts, heartsLeftOver, latest, seen;
    long lastGrant;
    bool isOpen;

    /// <summary>Begins with what the player has as he comes.</summary>
    /// <param name="grants">The numbers of all gifts of the server that his save has.</param>
    /// <param name="tell">Hears what does not fit.</param>
    public Books(HashSet<long> grants, Action<string> tell)
    {
        (this.grants, this.tell) = (grants, tell);
        Open();
        var game = GameHost.Game;
        game.OnCurrencyChanged += Count;
        // Another save takes the place of this one.
        game.SoftResetBegins += () => isOpen = false;
        game.OnSoftReset += Open;
        // What a season's pass has left above the cap goes with the first.
        game.OnLoseLife += () => hearts = Math.Min(hearts, StorageController.Progress.Hearts + game.GetMissingHearts()) - 1;
        game.HeartLeftOver += _ => heartsLeftOver++;
        StorageController.Instance!.Saved += Look;
        GiftPack.Given += (_, _) => NoteGrant();
        App.Idling += () => seen = App.Clock.UtcSeconds;
        AnalyticsController.LogEnable = true;
        App.Log.Written += (_, text, _) =>
        {
            if (receipt.Match(text) is { Success: true } paid) coinsPaid += int.Parse(paid.Groups[1].Value);
        };
    }

    /// <summary>After each frame.</summary>
    public void Check()
    {
        if (!isOpen) return;
        Look();
        var (game, save, now) = (GameHost.Game, StorageController.Progress, App.Clock.UtcSeconds);
        foreach (var type in currencies)
        {
            if (game.GetCurrency(type) == balances[type]) continue;
            tell($"{game.GetCurrency(type)} {type} for {balances[type]}: they changed behind everybody's back");
            balances[type] = game.GetCurrency(type);
        }
        // What he has put down for a clan is paid for it once it stands, or is promised to him again.
        int back = deposit - Deposit;
        if (back > 0 && promised.Any(promise => promise.Key.Goods == Goods.Coins && promise.Value == back)) back = 0;
        if (coinsSpent + back != coinsPaid) tell($"{coinsSpent + back} coins went, and {coinsPaid} were paid for something");
        // Beside those that he is given one comes back after each interval.
        int recovered = save.Hearts - hearts - landed.GetValueOrDefault(Goods.Hearts) + heartsLeftOver;
        if (recovered < 0 || recovered > 1 + Math.Max(0, now - latest) / game.GameSettings.heartRecoveryTime) tell($"{save.Hearts} hearts for {hearts}, and {recovered} recovered");
        for (int i = 0; i < boosters.Length; i++)
        {
            int count = counts[i] + landed.GetValueOrDefault(Goods.Of(boosters[i]));
            if (game.GetBoosterCount(boosters[i]) != count) tell($"{game.GetBoosterCount(boosters[i])} {boosters[i]} for {count}");
        }
        // Whoever turns his clock, or lets the computer sleep, keeps what was left.
        int turned = now - seen is >= 0 and <= 60 ? 0 : now - seen;
        for (int i = 0; i < effects.Length; i++)
        {
            var (goods, end, runs) = effects[i];
            long due = Math.Max(0, ends[i] + turned);
            if (landed.GetValueOrDefault(goods) is > 0 and var seconds) due = Math.Max(due, now) + seconds;
            if (end(save) != due) tell($"{goods.Name} ends {end(save) - due} seconds later than it should");
            if (runs(game) != due >= now) tell($"{goods.Name} {(runs(game) ? "runs" : "does not run")} {due - now} seconds before its end");
        }
        latest = seen = now;
        Turn();
    }

    static int Deposit => StorageController.Part<ProfileData>().deposit;

    static IEnumerable<PendingReward> Promises => StorageController.Progress.PendingRewards.Where(reward => reward.Goods != null);

    void Open()
    {
        isOpen = true;
        seen = App.Clock.UtcSeconds;
        promised.Clear();
        foreach (var type in currencies) balances[type] = GameHost.Game.GetCurrency(type);
        foreach (var reward in Promises) promised[reward] = reward.Left;
        lastGrant = StorageController.Progress.LastGrant;
        grants.RemoveWhere(number => number > lastGrant);
        Turn();
    }

    void Turn()
    {
        landed.Clear();
        (coinsSpent, coinsPaid, deposit, hearts, heartsLeftOver) = (0, 0, Deposit, StorageController.Progress.Hearts, 0);
        ends = [.. effects.Select(effect => effect.End(StorageController.Progress))];
        counts = [.. boosters.Select(GameHost.Game.GetBoosterCount)];
    }

    void Count(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (!isOpen) return;
        var goods = Goods.Of(type);
        landed.Remove(goods);
        Look();
        int came = landed.GetValueOrDefault(goods), more = change.New - change.Old;
        if (balances[type] != change.Old) tell($"{change.Old} {type} for {balances[type]}: they changed behind everybody's back");
        balances[type] = change.New;
        if (more > 0 && came != more) tell($"{more} {type} come, and {came} were promised");
        if (more < 0 && type == SoftCurrencyType.Coins) coinsSpent -= more;
    }

    // Each promise is saved as it is made, so none is missed here.
    void Look()
    {
        if (!isOpen || !StorageController.HasSave) return;
        foreach (var (reward, left) in promised.ToArray())
        {
            if (reward.Left == left) continue;
            landed[reward.Goods!] = landed.GetValueOrDefault(reward.Goods!) + left - reward.Left;
            if (reward.Left > 0) promised[reward] = reward.Left;
            else promised.Remove(reward);
        }
        foreach (var reward in Promises) promised.TryAdd(reward, reward.Left);
    }

    void NoteGrant()
    {
        long number = StorageController.Progress.LastGrant;
        // With another account he begins at a lower one.
        if (number > lastGrant && !grants.Add(number)) tell($"grant {number} comes again");
        lastGrant = number;
    }
}
