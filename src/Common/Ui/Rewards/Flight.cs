using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Rewards;

/// <summary>
/// How one kind of reward flies to its counter. Each piece leaves at once, or first rises so that the player can see it. Then it flies to the counter
/// in a curve and shrinks. Times are in seconds, distances in world units, and sizes relative to the template.
/// </summary>
public sealed record Flight(string Template)
{
    const float Speed = 10,
        MinFlightSeconds = .35f,
        DefaultGap = .1f;

    /// <summary>Volume of the burst at the landing, which is quieter than the sound of the reward itself.</summary>
    const float LandingVolume = .35f;

    /// <summary>Seconds after the landing until a piece disappears and is counted.</summary>
    const float CountDelaySeconds = .03f;

    /// <summary>Minimum distance between a landing and the edges of the screen.</summary>
    const float EdgeMargin = .5f;

    /// <summary>Size of the burst at the landing. Small enough not to hide the counter's number.</summary>
    const float LandingBurst = .5f;

    /// <summary>Share of the flight's time in which a piece grows to its full size. Only for pieces that leave at once.</summary>
    const float Opening = .35f;

    public static readonly Flight Coin =
            new("FlyCoin")
            {
                MinAmountToSplit = 6,
                MaxPieces = 7,
                StartSound = "coinappear",
                LandingSound = "coinhit",
                Swing = 2.2f,
            },
        WonCoin = Coin with { Gap = .05f, FlightSeconds = .6f, Swing = 1.1f, MaxScale = 1.3f },
        GatheredCoin = WonCoin with { RiseSeconds = .4f },
        Carrot =
            new("Effectcarrot")
            {
                MaxPieces = 20,
                Gap = .2f,
                RiseSeconds = .6f,
                FlightSeconds = .55f,
                MaxScale = 1.9f,
            },
        Chip =
            new("FlyChip")
            {
                MinAmountToSplit = 6,
                MaxPieces = 7,
                StartSound = "taskappear",
                RiseSeconds = .11f,
                FlightSeconds = .8f,
                IsOnlyOnMap = true,
            };

    static readonly Dictionary<Goods, Flight> flights = new()
    {
        [Goods.Coins] = Coin,
        [Goods.Carrots] = Carrot,
        [Goods.Hearts] = new("Effectheart"),
        [Goods.InfiniteLives] = new("Effectheart-infinite")
        {
            RiseSeconds = .22f,
            FlightSeconds = .6f,
            MaxScale = 2,
        },
        [Goods.DoubleCollect] = new("Effectdouble-collect") { RiseSeconds = .11f, FlightSeconds = .6f },
    };

    /// <summary>A picture to show in place of the template's own. Null for the template's own.</summary>
    public Picture? Picture { get; init; }

    /// <summary>A text on each piece that says how long the reward lasts. Empty for rewards that are not timed.</summary>
    public string Time { get; init; } = "";

    /// <summary>Maximum number of pieces. The amount of the reward is divided between them.</summary>
    public int MaxPieces { get; init; } = 1;

    /// <summary>Amounts below this fly as a single piece.</summary>
    public int MinAmountToSplit { get; init; }

    /// <summary>Time between two pieces.</summary>
    public float Gap { get; init; } = DefaultGap;

    /// <summary>How long a piece rises before it leaves; 0 to leave at once.</summary>
    public float RiseSeconds { get; init; }

    /// <summary>Time from leaving to landing; 0 to calculate it from the distance.</summary>
    public float FlightSeconds { get; init; }

    /// <summary>How far a piece rises before it leaves, and how far its curve leads to the side.</summary>
    public float Swing { get; init; } = 1;

    /// <summary>Size of a piece where it is largest, before it shrinks on its way to the counter.</summary>
    public float MaxScale { get; init; } = 1.6f;

    /// <summary>The sound that plays once when the pieces start. Null for none.</summary>
    public string? StartSound { get; init; }

    /// <summary>The sound that plays at each landing.</summary>
    public string LandingSound { get; init; } = "piecesadd";

    /// <summary>Whether the player sees and hears the pieces only while no window is in front of the map.</summary>
    public bool IsOnlyOnMap { get; init; }

    internal bool IsHidden => IsOnlyOnMap && !UIGameWindow.IsMapVisible;

    public static Flight Of(Goods goods, int amount)
    {
        var flight = flights.GetValueOrDefault(goods) ?? new($"Effect{goods.Name}") { MaxPieces = goods.IsTimed ? 1 : 7 };
        if (goods.IsTimed)
            return flight with { Time = goods.FormatAmount(amount) };
        return goods.Currency is { } type && ResourceManager.GetCurrencySettings().FindEffect(type) is { } effect ? flight with { Template = effect } : flight;
    }

    /// <summary>
    /// Launches one piece. Schedules the landing before showing anything, so that the player gets the reward even if the picture cannot be shown.
    /// </summary>
    /// <param name="target">Where the piece lands, even if the target moves meanwhile, as a counter does when another one appears beside it.</param>
    public void Launch(SceneObject layer, Vector2 from, SceneObject target, Action landed)
    {
        var to = target.WorldPosition;
        float arrival = RiseSeconds + (FlightSeconds > 0 ? FlightSeconds : Math.Max(MinFlightSeconds, Vector2.Distance(from, FindEnd()) / Speed));
        // The more pieces land per second, the quieter each is, so that together they are equally loud.
        float loudness = MathF.Sqrt(Math.Min(1, Gap / DefaultGap));
        App.After(arrival, () =>
        {
            if (IsHidden)
                return;
            Burst(layer, FindEnd(), LandingBurst);
            AudioManager.PlayUISound("taskhit", loudness * LandingVolume);
        });
        App.After(arrival + CountDelaySeconds, () =>
        {
            landed();
            if (!IsHidden)
                AudioManager.PlayUISound(LandingSound, loudness);
        });
        if (App.Templates.Build(Template) is not { } flyer)
            return;
        if (Picture != null)
            flyer.GetInChildren<Image>(includeInactive: true)!.Picture = Picture;
        if (Time != "")
            flyer.Add(new Label(Time, Styles.Gold with { Size = 34 }) { Anchor = Anchor.Bottom });

        if (IsOnlyOnMap)
            flyer.AddComponent(new ShownOnMap());

        layer.Add(flyer);
        flyer.WorldPosition = from;
        flyer.Scale = 0;
        flyer.DestroyAfter(arrival + CountDelaySeconds);
        if (App.Templates.Build("Fx_Trail") is { } trail)
            flyer.Insert(0, trail);

        var start = from;
        if (RiseSeconds > 0)
        {
            start += Direction(90, 60) * Swing;
            flyer.WorldMoveTo(start, RiseSeconds).Ease(Ease.OutCirc);
            flyer.ScaleTo(MaxScale, RiseSeconds).Ease(Ease.OutBack);
        }
        // The curve first leads away from the counter, in a random direction for each piece.
        var back = start - FindEnd();
        var aside = Direction(MathF.Atan2(back.Y, back.X) * 180 / MathF.PI, 100) * Swing;
        Tweens
            .Value(
                0,
                1,
                arrival - RiseSeconds,
                time =>
                {
                    float left = 1 - time,
                        near = time * time;
                    flyer.WorldPosition = Vector2.Lerp(start, FindEnd(), near) + aside * (4 * left * left * (1 - left * left));
                    flyer.Scale = float.Lerp(MaxScale, 1, near) * (RiseSeconds > 0 ? 1 : Ease.OutBack.At(Math.Min(1, time / Opening)));
                },
                flyer
            )
            .Ease(Ease.Linear)
            .Delay(RiseSeconds);

        // If the counter is out of view, the piece lands at the edge of the screen next to it.
        Vector2 FindEnd()
        {
            if (target.Exists())
                to = target.WorldPosition;
            var edge = App.Screen.VisibleSize / 2 / SceneObject.UnitsPerWorldUnit - new Vector2(EdgeMargin);
            return Vector2.Clamp(to, -edge, edge);
        }
    }

    /// <summary>Shows a flash of light with sparks.</summary>
    public static void Burst(SceneObject layer, Vector2 at, float size)
    {
        if (App.Templates.Build("Fx_Appear") is not { } burst)
            return;
        layer.Add(burst);
        (burst.WorldPosition, burst.Scale) = (at, size);
    }

    static Vector2 Direction(float degrees, float spread)
    {
        var (sin, cos) = MathF.SinCos((degrees + App.Random.Range(-spread, spread)) * MathF.PI / 180);
        return new(cos, sin);
    }
}
