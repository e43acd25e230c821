namespace Hopreel.Common.Ui.Rewards;

/// <summary>
/// How one kind of reward reaches its counter: it bursts away, or rises to be seen first, swings round to the counter and
/// shrinks onto it. Times are seconds, ways are world units, and 1 is its template's own size.
/// </summary>
public sealed record Flight(string Template)
{
    const float Speed = 10, ShortestWay = .35f, UsualGap = .1f;

    /// <summary>How loud the burst is, below the sound of what has landed.</summary>
    const float Thud = .35f;

    /// <summary>What has arrived goes, and counts, this much later.</summary>
    const float Touchdown = .03f;

    /// <summary>How far from the screen's edges things land at least.</summary>
    const float EdgeMargin = .5f;

    /// <summary>Small enough to leave the counter's number in sight.</summary>
    const float LandingBurst = .5f;

    /// <summary>How much of its way it takes to grow when it bursts out.</summary>
    const float Opening = .35f;

    public static readonly Flight
        Coin = new("FlyCoin") { Fewest = 6, Most = 7, Start = "coinappear", Sound = "coinhit", Swing = 2.2f },
        WonCoin = Coin with { Gap = .05f, Way = .6f, Swing = 1.1f, Largest = 1.3f },
        GatheredCoin = WonCoin with { Rising = .4f },
        Carrot = new("Effectcarrot") { Most = 20, Gap = .2f, Rising = .6f, Way = .55f, Largest = 1.9f },
        Chip = new("FlyChip") { Fewest = 6, Most = 7, Start = "taskappear", Rising = .11f, Way = .8f };

    static readonly Dictionary<Goods, Flight> flights = new()
    {
        [Goods.Coins] = Coin,
        [Goods.Carrots] = Carrot,
        [Goods.Hearts] = new("Effectheart"),
        [Goods.InfiniteLives] = new("Effectheart-infinite") { Rising = .22f, Way = .6f, Largest = 2 },
        [Goods.DoubleCollect] = new("Effectdouble-collect") { Rising = .11f, Way = .6f },
    };

    /// <summary>Shown in place of the template's own.</summary>
    public Picture? Picture { get; init; }

    /// <summary>So many fly at most, and share what they bring.</summary>
    public int Most { get; init; } = 1;

    /// <summary>For fewer than these, one flies with all.</summary>
    public int Fewest { get; init; }

    /// <summary>Between one and the next of several.</summary>
    public float Gap { get; init; } = UsualGap;

    /// <summary>How long it rises before it leaves; 0 lets it burst away at once.</summary>
    public float Rising { get; init; }

    /// <summary>From leaving to arriving; 0 for as long as the distance takes.</summary>
    public float Way { get; init; }

    /// <summary>How far it is flung aside.</summary>
    public float Swing { get; init; } = 1;

    /// <summary>Its size when it is nearest to the player.</summary>
    public float Largest { get; init; } = 1.6f;

    /// <summary>What is heard as it starts, if anything, and when it lands.</summary>
    public string? Start { get; init; }

    /// <inheritdoc cref="Start"/>
    public string Sound { get; init; } = "piecesadd";

    public static Flight Of(Goods goods)
    {
        var flight = flights.GetValueOrDefault(goods) ?? new($"Effect{goods.Name}") { Most = goods.Lasts ? 1 : 7 };
        return goods.Currency is { } type && ResourceManager.GetCurrencySettings().FindEffect(type) is { } effect ? flight with { Template = effect } : flight;
    }

    /// <summary>Lets one fly. Its landing is settled before anything is shown, so it comes whatever becomes of the picture.</summary>
    public void Launch(SceneObject layer, Vector2 from, Vector2 to, Action landed)
    {
        // A counter may have slid away: the reward goes to the edge behind which it waits.
        var edge = App.Screen.VisibleSize / 2 / SceneObject.UnitsPerWorldUnit - new Vector2(EdgeMargin);
        to = Vector2.Clamp(to, -edge, edge);
        float arrival = Rising + (Way > 0 ? Way : Math.Max(ShortestWay, Vector2.Distance(from, to) / Speed));
        // However many land in a second, together they are as loud.
        float loudness = MathF.Sqrt(Math.Min(1, Gap / UsualGap));
        App.After(arrival, () =>
        {
            Burst(layer, to, LandingBurst);
            AudioManager.PlayUISound("taskhit", loudness * Thud);
        });
        App.After(arrival + Touchdown, () =>
        {
            landed();
            AudioManager.PlayUISound(Sound, loudness);
        });
        if (App.Templates.Build(Template) is not { } flyer) return;
        if (Picture != null) flyer.GetBelow<Image>(inactiveToo: true)!.Picture = Picture;

        layer.Add(flyer);
        flyer.WorldPosition = from;
        flyer.Scale = 0;
        flyer.DestroyAfter(arrival + Touchdown);
        if (App.Templates.Build("Fx_Trail") is { } trail) flyer.Insert(0, trail);

        var start = from;
        if (Rising > 0)
        {
            start += Direction(90, 60) * Swing;
            flyer.WorldMoveTo(start, Rising).Ease(Ease.OutCirc);
            flyer.ScaleTo(Largest, Rising).Ease(Ease.OutBack);
        }
        // Away from the counter at first, each to a side of its own.
        var back = start - to;
        var aside = Direction(MathF.Atan2(back.Y, back.X) * 180 / MathF.PI, 100) * Swing;
        Tweens.Value(0, 1, arrival - Rising, time =>
        {
            float left = 1 - time, near = time * time;
            flyer.WorldPosition = Vector2.Lerp(start, to, near) + aside * (4 * left * left * (1 - left * left));
            flyer.Scale = float.Lerp(Largest, 1, near) * (Rising > 0 ? 1 : Ease.OutBack.At(Math.Min(1, time / Opening)));
        }, flyer).Ease(Ease.Linear).Delay(Rising);
    }

    /// <summary>A flash of light with sparks.</summary>
    public static void Burst(SceneObject layer, Vector2 at, float size)
    {
        if (App.Templates.Build("Fx_Appear") is not { } burst) return;
        layer.Add(burst);
        (burst.WorldPosition, burst.Scale) = (at, size);
    }

    static Vector2 Direction(float degrees, float spread)
    {
        var (sin, cos) = MathF.SinCos((degrees + App.Random.Range(-spread, spread)) * MathF.PI / 180);
        return new(cos, sin);
    }
}
