using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>
/// The bonus wheel. It turns slowly until a spin begins. Then it speeds up, slows
/// down and stops at the given field, while its pegs push the pointer aside.
/// </summary>
sealed class BonusWheel : SceneObject
{
    const int Bulbs = 16;
    const float Side = 872,
        RimSide = 955,
        BulbRadius = 437,
        BulbSide = 40,
        GiftRadius = 262,
        GiftSide = 150,
        HubSide = 190;

    /// <summary>The speed of the wheel while it waits, in degrees per second.</summary>
    const float IdleSpeed = 14;

    /// <summary>The number of full turns that the wheel makes in a spin, before the last part of a turn, which leads to the field.</summary>
    const float Turns = 4;

    /// <summary>The length of a spin in seconds.</summary>
    const float RunSeconds = 4.6f;

    /// <summary>The wheel stops at most this far from the middle of a field, as a share of the field's width.</summary>
    const float MaxStopOffset = .36f;

    const float PointerY = 478,
        PegPush = 420,
        BlinkInterval = .4f;

    // The easing of a spin: the wheel speeds up quickly and slows down gradually.
    static readonly Ease run = new Curve((0, 0), (.08f, .045f), (.2f, .24f), (.4f, .58f), (.6f, .82f), (.8f, .953f), (.92f, .993f), (1, 1));

    readonly SceneObject disc = new("Disc") { Children = [new Image("wheel/disc") { Width = Side, Height = Side }] };
    readonly Image pointer = new("wheel/pointer") { Y = PointerY, Pivot = new(.5f, .71f) };
    readonly List<Image> bulbs = [];
    readonly IReadOnlyList<Gift> gifts;
    readonly SceneObject[] fields;
    readonly float fieldAngle;
    Spring pointerSpring = new(0);
    int lastField;
    bool isRunning;

    public BonusWheel(IReadOnlyList<Gift> gifts)
    {
        this.gifts = gifts;
        fieldAngle = 360f / gifts.Count;
        (Width, Height) = (RimSide, RimSide);
        Add(disc, new Image("wheel/rim") { Width = RimSide, Height = RimSide });
        fields = [.. gifts.Select((_, i) => disc.Add(new SceneObject { Rotation = -i * fieldAngle }))];
        for (int i = 0; i < Bulbs; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Bulbs);
            bulbs.Add(
                Add(
                    new Image("machine/bulb-on")
                    {
                        X = sin * BulbRadius,
                        Y = cos * BulbRadius,
                        Width = BulbSide,
                        Height = BulbSide,
                    }
                )
            );
        }
        Add(new Image("wheel/hub") { Width = HubSide, Height = HubSide }, pointer);
    }

    /// <summary>Spins the wheel until this field stops under the pointer, then makes the field's icon sparkle.</summary>
    public IEnumerator<Wait> SpinTo(int field)
    {
        isRunning = true;
        float start = disc.Rotation,
            rest = (field + App.Random.Range(-MaxStopOffset, MaxStopOffset)) * fieldAngle;
        // How far the wheel turns clockwise until it reaches the field, in degrees.
        float way = Turns * 360 + ((start - rest) % 360 + 360) % 360;
        bool hasArrived = false;
        Tweens.Value(0, way, RunSeconds, gone => disc.Rotation = start - gone, this).Ease(run).OnComplete(() => hasArrived = true);
        yield return Wait.Until(() => hasArrived);
        var icon = fields[field].Children[0];
        icon.ScaleFrom(1.7f, .7f).Ease(Ease.OutElastic);
        icon.Add(Sparkle.StarBurst(20));
        AudioManager.PlayUISound("Reward");
    }

    /// <summary>Lets the wheel turn slowly until the next spin. Ends a spin that is still running.</summary>
    public void TurnSlowly()
    {
        this.KillTweens();
        isRunning = false;
        // Shows the gifts anew each time, because their amounts may grow with the player's level.
        foreach (var (field, gift) in fields.Zip(gifts))
        {
            field.DestroyChildren();
            field.Add(new GoodsIcon(gift.Goods, gift.Count, GiftSide) { Y = GiftRadius });
        }
    }

    protected override void OnUpdate()
    {
        if (!isRunning)
            disc.Rotation -= IdleSpeed * App.Clock.Delta;
        int now = (int)MathF.Floor((-disc.Rotation + fieldAngle / 2) / fieldAngle);
        if (now != lastField)
        {
            lastField = now;
            pointerSpring.Velocity = PegPush;
            if (isRunning)
                AudioManager.PlayUISound("wheel_tick");
        }
        pointerSpring.Step(0, .25f, .5f, App.Clock.Delta);
        pointer.Rotation = pointerSpring.Value;
        int beat = (int)(App.Clock.Now / (isRunning ? BlinkInterval / 3 : BlinkInterval));
        for (int i = 0; i < bulbs.Count; i++)
            bulbs[i].Picture = App.Art.Get((i + beat) % 2 == 0 ? "machine/bulb-on" : "machine/bulb-off");
    }
}
