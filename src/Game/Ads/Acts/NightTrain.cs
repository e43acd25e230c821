using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Ads.Acts;

/// <summary>The night train leaves without a rabbit. Trains here have a heart.</summary>
sealed class NightTrain : Act
{
    const float RailY = -480, WagonGap = 340, FirstWagon = -360, Away = 2900, Stop = 1450, ChimneyX = 84, ChimneyY = 310;

    readonly SceneObject train = new("Train") { X = -700, Y = RailY, Scale = 1.25f };
    readonly SceneObject seat = new("Seat");
    readonly List<Image> wheels = [];
    readonly RabbitInHat rabbit = new() { X = -900, Y = RailY - 190, Scale = .9f };

    public NightTrain() : base(new Fairground(ResourceManager.GetSettings<List<PlacedPicture>>("MapLayers").Where(IsFarAway)))
    {
        Couple(new Image("acts/locomotive") { Y = 168 }, 0, -150, -40, 70);
        Board(new Skeleton("bear", "idle") { Scale = .62f }, 0);
        Board(new Image("world/balloons") { Pivot = new(.5f, 0) }, 1);
        Board(seat, 2);
        Add(new Image("acts/track") { Y = RailY - 6 }, train, rabbit);
        rabbit.Idle();
        train.AddComponent(new NowAndThen(.2f, .3f, Puff));
    }

    protected override IEnumerator<Wait> Play()
    {
        Sound("train");
        train.MoveXTo(Away, 3).Ease(Ease.InQuad);
        yield return Wait.Seconds(1);
        // It hops as fast as it can.
        for (int i = 0; i < 4; i++)
        {
            rabbit.Act("hatjump1");
            rabbit.MoveXTo(rabbit.X + 260, .45f).Delay(.15f).Ease(Ease.Linear);
            yield return Wait.Seconds(.6f);
        }
        yield return Wait.Seconds(.5f);

        Sound("train");
        train.MoveXTo(Stop, 1).Ease(Ease.OutCubic);
        yield return Wait.Seconds(1.1f);
        rabbit.Act("hatjump3");
        Sound("rabbitJump");
        rabbit.WorldMoveTo(seat.WorldPosition + new Vector2(0, 3), .35f);
        yield return Wait.Seconds(.35f);
        rabbit.MoveTo(seat, keepWorldPlace: true);
        rabbit.MoveTo(0, 0, .25f).Ease(Ease.InQuad);
        yield return Wait.Seconds(.4f);
        Applaud();
        train.MoveXTo(Away, 2.2f).Ease(Ease.InQuad);
    }

    protected override void OnUpdate()
    {
        foreach (var wheel in wheels) wheel.Rotation = -train.X;
    }

    // The land outside the fair.
    static bool IsFarAway(PlacedPicture picture) => picture.drift <= .3f || picture.name is "world/ground" or "world/grass";

    void Board(SceneObject passenger, int wagon)
    {
        float x = FirstWagon - wagon * WagonGap;
        (passenger.X, passenger.Y) = (x, 110);
        train.Add(passenger);
        Couple(new Image("acts/wagon") { X = x, Y = 120 }, x, -90, 80);
    }

    void Couple(Image car, float x, params float[] axles)
    {
        train.Add(car);
        foreach (float axle in axles) wheels.Add(train.Add(new Image("acts/wheel") { X = x + axle, Y = 42, Width = 92, Height = 92 }));
    }

    void Puff()
    {
        var smoke = Sparkle.SmokePuff();
        Insert(train.SiblingIndex, smoke);
        smoke.WorldPosition = train.WorldPosition + new Vector2(ChimneyX, ChimneyY) * train.Scale / 100;
    }
}
