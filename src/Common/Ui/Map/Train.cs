namespace Hopreel.Common.Ui.Map;

/// <summary>A locomotive with wagons. Its wheels turn as it moves, and it leaves smoke behind.</summary>
sealed class Train : SceneObject
{
    const float WagonGap = 340,
        ChimneyX = 84,
        ChimneyY = 310,
        SmokeScale = .75f,
        WheelSide = 92,
        WheelY = 42;

    /// <summary>Degrees that the wheels turn when a train of normal size moves by one unit.</summary>
    const float WheelTurn = 1.2f;

    readonly List<Image> wheels = [];
    int wagons;

    public Train()
        : base("Train")
    {
        AddCar(new Image("acts/locomotive") { Y = 168 }, 0, -150, -40, 70);
        AddComponent(new RandomTimer(.25f, .4f, Puff));
    }

    /// <summary>Adds a wagon at the end of the train. The picture of the wagon covers the lower part of its load.</summary>
    public void AddWagon(params ReadOnlySpan<SceneObject> load)
    {
        float x = -20 - ++wagons * WagonGap;
        foreach (var thing in load)
        {
            thing.X += x;
            Add(thing);
        }
        AddCar(new Image("acts/wagon") { X = x, Y = 120 }, x, -90, 80);
    }

    public void Puff()
    {
        var smoke = Sparkle.SmokePuff();
        Parent!.Insert(SiblingIndex, smoke);
        (smoke.X, smoke.Y, smoke.Scale) = (X + ChimneyX * Scale, Y + ChimneyY * Scale, SmokeScale * Scale);
    }

    protected override void OnUpdate()
    {
        foreach (var wheel in wheels)
            wheel.Rotation = -X / Scale * WheelTurn;
    }

    void AddCar(Image car, float x, params ReadOnlySpan<float> axles)
    {
        Add(car);
        foreach (float axle in axles)
            wheels.Add(
                Add(
                    new Image("acts/wheel")
                    {
                        X = x + axle,
                        Y = WheelY,
                        Width = WheelSide,
                        Height = WheelSide,
                    }
                )
            );
    }
}
