namespace Hopreel.Common.Core.State;

/// <summary>A kind of thing that the player can be given, such as coins or lives.</summary>
/// <param name="Name">The goods' name in the save. Also the name of their icon, unless the currency settings name another picture.</param>
/// <param name="Give">Gives the player an amount, in seconds for goods that last for a time. The caller must save the game.</param>
/// <param name="Effect">The effect that the goods start or extend. Their amount is then in seconds. Null for goods that do not last for a time.</param>
/// <param name="Currency">The currency, if the goods are a currency. Otherwise null.</param>
public sealed record Goods(string Name, Action<GameController, int> Give, Func<GameController, TimedEffect>? Effect = null, SoftCurrencyType? Currency = null)
{
    public static readonly Goods[] All =
    [
        new("heart", (game, count) => game.RefillHearts(count, ignoreSave: true)),
        CreateTimed("heart-infinite", game => game.InfiniteLives),
        CreateTimed("double-collect", game => game.DoubleChip, game => game.DoubleBonus),
        CreateTimed("timed_fishfly", game => game.TimedFishFly),
        CreateTimed("timed_rainbow", game => game.TimedRainbow),
        CreateTimed("timed_strippedbomb", game => game.TimedStrippedBomb),
        CreateTimed("timed_squarebomb", game => game.TimedSquareBomb),
        CreateTimed("timed_splash", game => game.TimedSplash),
        new("pass-ticket", (_, count) => GameController.GiveSeasonPass.Value(count)) { MinAnnouncedAmount = 1 },
        .. Enum.GetValues<SoftCurrencyType>()
            .Select(type => new Goods(type.FileName(), (game, count) => game.AddCurrency(count, type), Currency: type)
            {
                MinAnnouncedAmount = type == SoftCurrencyType.Coins ? 1000 : 10,
            }),
        .. Enum.GetValues<BoosterType>()
            .Where(type => !type.ToString().StartsWith("Timed_"))
            .Select(type => new Goods(type.FileName(), (game, count) => game.AddBooster(type, count))),
    ];

    public static readonly Goods Coins = Of(SoftCurrencyType.Coins),
        Carrots = Of(SoftCurrencyType.Carrot),
        Stars = Of(SoftCurrencyType.Stars),
        Keys = Of(SoftCurrencyType.Keys),
        Hearts = Find("heart")!,
        InfiniteLives = Find("heart-infinite")!,
        DoubleCollect = Find("double-collect")!,
        Rainbow = Find("timed_rainbow")!,
        SeasonPass = Find("pass-ticket")!;

    /// <summary>From this amount on, a reward that the player does not expect is announced in a window. See <see cref="IsSmallReward"/>.</summary>
    public int MinAnnouncedAmount { get; private init; } = 10;

    /// <summary>Whether the goods last for a time.</summary>
    public bool IsTimed => Effect != null;

    public string Icon => Currency is { } type ? ResourceManager.GetCurrencySettings().FindSprite(type) : $"icons/{Name}";

    /// <summary>
    /// Formats an amount for the player: as a number, or in hours and minutes for goods that last for a time. Empty for the season pass, because nobody gets
    /// more than one.
    /// </summary>
    public string FormatAmount(int count) =>
        this == SeasonPass ? ""
        : !IsTimed ? $"×{Language.FormatNumber(count)}"
        : count % 3600 == 0 ? Language.Get("TimerFormat.OnlyHours", count / 3600)
        : count < 3600 ? Language.Get("TimerFormat.OnlyMinutes", count / 60)
        : Language.Get("TimerFormat.HoursMinutes", count / 3600, count / 60 % 60);

    /// <summary>
    /// Whether rewards that the player does not expect can simply fly to their counter, because they are a small amount of one kind. Other rewards are
    /// announced in a window.
    /// </summary>
    public static bool IsSmallReward(IEnumerable<(Goods Goods, int Count)> things)
    {
        var kinds = things.ToLookup(static thing => thing.Goods, static thing => thing.Count);
        return kinds.Count < 2 && kinds.All(static kind => kind.Sum() < kind.Key.MinAnnouncedAmount);
    }

    public static Goods Of(SoftCurrencyType type) => Find(type.FileName())!;

    public static Goods Of(BoosterType type) => Find(type.FileName())!;

    /// <summary>Returns the goods with that name, or null if this build does not know them.</summary>
    public static Goods? Find(string name) => Array.Find(All, goods => goods.Name == name);

    static Goods CreateTimed(string name, params Func<GameController, TimedEffect>[] effects) =>
        new(
            name,
            (game, seconds) =>
            {
                foreach (var effect in effects)
                    effect(game).AddTime(seconds);
            },
            effects[0]
        )
        {
            MinAnnouncedAmount = 3600,
        };
}
