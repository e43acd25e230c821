namespace Hopreel.Game.Net.Content;

/// <summary>A little train with gifts on its way to the fair. It rolls after what it is told, and puffs as long as it rolls.</summary>
sealed class DownloadTrain : SceneObject
{
    const float RailY = -118, Scaled = .5f, Start = -330, End = 130, WagonGap = -350, ChimneyX = 84, ChimneyY = 310, WheelTurn = 2.4f;

    /// <summary>Of the way in a second, at most, and at least while it is not there.</summary>
    const float Fastest = .8f, Slowest = .05f;

    readonly SceneObject train = new("Train") { Y = RailY, Scale = Scaled };
    readonly Image tent = new("world/tent-coral") { Anchor = Anchor.Right, X = -70, Y = 10, Scale = .42f };
    readonly List<Image> wheels = [];

    public DownloadTrain()
    {
        (Width, Height, ClipRadius) = (PopupPanel.ContentWidth, 310, 30);
        Couple(new Image("acts/locomotive") { Y = 168 }, 0, -150, -40, 70);
        train.Add(new Image("icons/gift") { X = WagonGap - 50, Y = 210, Scale = .9f }, new Image("icons/gift-blue") { X = WagonGap + 52, Y = 196, Scale = .75f });
        Couple(new Image("acts/wagon") { X = WagonGap, Y = 120 }, WagonGap, -90, 80);
        Add(new Image("acts/track") { Y = RailY - 6, Scale = .6f }, tent, train);
        AddComponent(new NowAndThen(.35f, .5f, Puff));
    }

    /// <summary>How far it may go, 0 to 1.</summary>
    public float Progress { get; set; }

    /// <summary>How far it has come.</summary>
    public float Way { get; private set; }

    public void Leave() => Progress = Way = 0;

    protected override void OnUpdate()
    {
        if (Way < Progress) Way = Math.Min(Progress, Way + Math.Clamp(Progress - Way, Slowest, Fastest) * App.Clock.Delta);
        train.X = Start + (End - Start) * Way;
        foreach (var wheel in wheels) wheel.Rotation = -train.X * WheelTurn;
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
        (smoke.X, smoke.Y, smoke.Scale) = (train.X + ChimneyX * Scaled, train.Y + ChimneyY * Scaled, .35f);
    }
}
