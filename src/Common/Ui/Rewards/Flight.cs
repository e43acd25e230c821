namespace Hopreel.Common.Ui.Rewards;

/// <summary>
/// How one kind of reward flies to its counter. Each piece leaves at once, or first rises so that the player can see it. Then it flies to the counter
/// in a curve and shrinks. Times are in seconds, distances in world units, and sizes relative to the template.
/// </summary>
public sealed record Flight(string Template)
{
    const float Speed = 10, ShortestWay = .35f, UsualGap = .1f;

    /// <summary>Volume of the burst at the landing, which is quieter than the sound of the reward itself.</summary>
    const float Thud = .35f;

    /// <summary>Seconds after the landing until a piece disappears and is counted.</summary>
    const float Touchdown = .03f;

    /// <summary>The least distance of a landing from the edges of the screen.</summary>
    const float EdgeMargin = .5f;

    /// <summary>Size of the burst at the landing. Small enough not to hide the counter's number.</summary>
    const float LandingBurst = .5f;

    /// <summary>The share of its way on which a piece grows to its full size, if it leaves at once.</summary>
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

    /// <summary>Replaces the template's own picture.</summary>
    public Picture? Picture { get; init; }

    /// <summary>The greatest number of pieces. They share the amount between them.</summary>
    public int Most { get; init; } = 1;

    /// <summary>Amounts below this fly as a single piece.</summary>
    public int Fewest { get; init; }

    /// <summary>Time between two pieces.</summary>
    public float Gap { get; init; } = UsualGap;

    /// <summary>How long a piece rises before it leaves; 0 to leave at once.</summary>
    public float Rising { get; init; }

    /// <summary>Time from leaving to landing; 0 to calculate it from the distance.</summary>
    public float Way { get; init; }

    /// <summary>How far the curve leads to the side.</summary>
    public float Swing { get; init; } = 1;

    /// <summary>Size of a piece where it is largest, before it shrinks on its way to the counter.</summary>
    public float Largest { get; init; } = 1.6f;

    /// <summary>The sound at the start, if any, and the one at each landing.</summary>
    public string? Start { get; init; }

    /// <inheritdoc cref="Start"/>
    public string Sound { get; init; } = "piecesadd";

    public static Flight Of(Goods goods)
    {
        var flight = flights.GetValueOrDefault(goods) ?? new($"Effect{goods.Name}") { Most = goods.Lasts ? 1 : 7 };
        return goods.Currency is { } type && ResourceManager.GetCurrencySettings().FindEffect(type) is { } effect ? flight with { Template = effect } : flight;
    }

    /// <summary>
    /// Launches one piece. The landing is scheduled before anything is shown, so the player gets the reward whatever happens to the picture.
    /// </summary>
    public void Launch(SceneObject layer, Vector2 from, Vector2 to, Action landed)
    {
        // The counter may have moved out of view. The piece then lands at the edge of the screen next to it.
        var edge = App.Screen.VisibleSize / 2 / SceneObject.UnitsPerWorldUnit - new Vector2(EdgeMargin);
        to = Vector2.Clamp(to, -edge, edge);
        float arrival = Rising + (Way > 0 ? Way : Math.Max(ShortestWay, Vector2.Distance(from, to) / Speed));
        // The more pieces land per second, the quieter each is, so that together they are equally loud.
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
        // The curve first leads away from the counter, in a random direction for each piece.
        var back = start - to;
        var aside = Direction(MathF.Atan2(back.Y, back.X) * 180 / MathF.PI, 100) * Swing;
        Tweens.Value(0, 1, arrival - Rising, time =>
        {
            float left = 1 - time, near = time * time;
            flyer.WorldPosition = Vector2.Lerp(start, to, near) + aside * (4 * left * left * (1 - left * left));
            flyer.Scale = float.Lerp(Largest, 1, near) * (Rising > 0 ? 1 : Ease.OutBack.At(Math.Min(1, time / Opening)));
        }, flyer).Ease(Ease.Linear).Delay(Rising);
    }

    /// <summary>Shows a flash of light with sparks.</summary>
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
