namespace Hopreel.Common.Core.State;

/// <summary>A kind of thing that the player can be given, by the name that it has in the save and its icon has in the art.</summary>
/// <param name="Give">Hands over so many, or so many seconds. Whoever calls it saves.</param>
/// <param name="Lasts">It runs for a time and is counted in seconds.</param>
/// <param name="Currency">Set for what has a balance.</param>
public sealed record Goods(string Name, Action<GameController, int> Give, bool Lasts = false, SoftCurrencyType? Currency = null)
{
    public static readonly Goods[] All =
    [
        new("heart", (game, count) => game.RefillHearts(count, ignoreSave: true)),
        Lasting("heart-infinite", game => game.InfiniteLives),
        Lasting("double-collect", game => game.DoubleChip, game => game.DoubleBonus),
        Lasting("timed_fishfly", game => game.TimedFishFly),
        Lasting("timed_rainbow", game => game.TimedRainbow),
        Lasting("timed_strippedbomb", game => game.TimedStrippedBomb),
        Lasting("timed_squarebomb", game => game.TimedSquareBomb),
        Lasting("timed_splash", game => game.TimedSplash),
        new("pass-ticket", (_, _) => GameController.TakeSeasonPass.Value()) { Much = 1 },
        .. Enum.GetValues<SoftCurrencyType>()
            .Select(type => new Goods(type.FileName(), (game, count) => game.AddCurrency(count, type), Currency: type) { Much = type == SoftCurrencyType.Coins ? 1000 : 10 }),
        .. Enum.GetValues<BoosterType>().Where(type => !type.ToString().StartsWith("Timed_"))
            .Select(type => new Goods(type.FileName(), (game, count) => game.AddBooster(type, count))),
    ];

    public static readonly Goods
        Coins = Of(SoftCurrencyType.Coins), Carrots = Of(SoftCurrencyType.Carrot),
        Hearts = Find("heart")!, InfiniteLives = Find("heart-infinite")!, DoubleCollect = Find("double-collect")!, Rainbow = Find("timed_rainbow")!, SeasonPass = Find("pass-ticket")!;

    /// <summary>So many are news of their own.</summary>
    public int Much { get; private init; } = 10;

    public string Icon => Currency is { } type ? ResourceManager.GetCurrencySettings().FindSprite(type) : $"icons/{Name}";

    /// <summary>So much of it, for people to read: a number, or how long it lasts, in hours and minutes.</summary>
    public string Words(int count) =>
        !Lasts ? $"×{Language.Number(count)}"
        : count % 3600 == 0 ? Language.Get("TimerFormat.OnlyHours", count / 3600)
        : count < 3600 ? Language.Get("TimerFormat.OnlyMinutes", count / 60)
        : Language.Get("TimerFormat.HoursMinutes", count / 3600, count / 60 % 60);

    /// <summary>Whether what comes by itself simply flies home: one kind of thing, and little of it. Anything else deserves a window.</summary>
    public static bool AreLittle(IEnumerable<(Goods Goods, int Count)> things)
    {
        var kinds = things.ToLookup(static thing => thing.Goods, static thing => thing.Count);
        return kinds.Count < 2 && kinds.All(static kind => kind.Sum() < kind.Key.Much);
    }

    public static Goods Of(SoftCurrencyType type) => Find(type.FileName())!;

    public static Goods Of(BoosterType type) => Find(type.FileName())!;

    /// <summary>Null for what this build does not know.</summary>
    public static Goods? Find(string name) => Array.Find(All, goods => goods.Name == name);

    static Goods Lasting(string name, params Func<GameController, TimedEffect>[] effects) => new(name, (game, seconds) =>
    {
        foreach (var effect in effects) effect(game).Use(seconds);
    }, Lasts: true) { Much = 3600 };
}
