using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>
/// The wheel itself. It turns lazily until it is pushed; then it runs, slows down and comes to rest where it was told,
/// while its pegs push the tongue aside one by one.
/// </summary>
sealed class BonusWheel : SceneObject
{
    const int Bulbs = 16;
    const float Side = 872, RimSide = 955, BulbRadius = 437, BulbSide = 40, GiftRadius = 262, GiftSide = 150, HubSide = 190;

    /// <summary>Degrees a second while it waits, whole turns once pushed, and the seconds that they take.</summary>
    const float LazySpeed = 14, Turns = 4, RunSeconds = 4.6f;

    /// <summary>How near to a field's edge it may rest, as a share of the field.</summary>
    const float Spread = .36f;

    const float PointerY = 478, Push = 420, Blinking = .4f;

    // It gathers speed quickly and loses it slowly.
    static readonly Ease run = new Curve((0, 0), (.08f, .045f), (.2f, .24f), (.4f, .58f), (.6f, .82f), (.8f, .953f), (.92f, .993f), (1, 1));

    readonly SceneObject disc = new("Disc") { Children = [new Image("wheel/disc") { Width = Side, Height = Side }] };
    readonly Image pointer = new("wheel/pointer") { Y = PointerY, Pivot = new(.5f, .71f) };
    readonly List<Image> bulbs = [];
    readonly List<GoodsIcon> icons = [];
    readonly float field;
    Spring flap = new(0);
    int passed;
    bool isRunning;

    public BonusWheel(IReadOnlyList<Gift> gifts)
    {
        field = 360f / gifts.Count;
        (Width, Height) = (RimSide, RimSide);
        Add(disc, new Image("wheel/rim") { Width = RimSide, Height = RimSide });
        for (int i = 0; i < gifts.Count; i++)
        {
            icons.Add(new(gifts[i].Goods, gifts[i].Count, GiftSide) { Y = GiftRadius });
            disc.Add(new SceneObject { Rotation = -i * field, Children = [icons[i]] });
        }
        for (int i = 0; i < Bulbs; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Bulbs);
            bulbs.Add(Add(new Image("machine/bulb-on") { X = sin * BulbRadius, Y = cos * BulbRadius, Width = BulbSide, Height = BulbSide }));
        }
        Add(new Image("wheel/hub") { Width = HubSide, Height = HubSide }, pointer);
    }

    /// <summary>Runs and comes to rest with that field under the tongue.</summary>
    public IEnumerator<Wait> Stop(int at)
    {
        isRunning = true;
        float start = disc.Rotation, rest = (at + App.Random.Range(-Spread, Spread)) * field;
        // Forward, which is clockwise, to where the field is.
        float way = Turns * 360 + ((start - rest) % 360 + 360) % 360;
        bool hasArrived = false;
        Tweens.Value(0, way, RunSeconds, gone => disc.Rotation = start - gone, this).Ease(run).OnComplete(() => hasArrived = true);
        yield return Wait.Until(() => hasArrived);
        icons[at].ScaleFrom(1.7f, .7f).Ease(Ease.OutElastic);
        icons[at].Add(Sparkle.StarBurst(20));
        AudioManager.PlayUISound("Reward");
    }

    public void TurnLazily() => isRunning = false;

    protected override void OnUpdate()
    {
        if (!isRunning) disc.Rotation -= LazySpeed * App.Clock.Delta;
        int now = (int)MathF.Floor((-disc.Rotation + field / 2) / field);
        if (now != passed)
        {
            passed = now;
            flap.Velocity = Push;
            if (isRunning) AudioManager.PlayUISound("wheel_tick");
        }
        flap.Step(0, .25f, .5f, App.Clock.Delta);
        pointer.Rotation = flap.Value;
        int beat = (int)(App.Clock.Now / (isRunning ? Blinking / 3 : Blinking));
        for (int i = 0; i < bulbs.Count; i++) bulbs[i].Picture = App.Art.Get((i + beat) % 2 == 0 ? "machine/bulb-on" : "machine/bulb-off");
    }
}
