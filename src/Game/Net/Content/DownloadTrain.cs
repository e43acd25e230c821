/*
 * Draws a small train whose position shows a progress value from 0 to 1. The constructor builds
 * the scene once; after that the owner only sets Progress, and each update moves Way towards it
 * and derives the train's position and the wheels' rotation from Way. A tap anywhere on the
 * picture whistles and puffs smoke.
 */
using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Net.Content;

/// <summary>A little train with gifts on its way to the fair. It rolls after what it is told.</summary>
sealed class DownloadTrain : SceneObject
{
    const float RailY = -124, TrainScale = .56f, Start = -300, End = 150, WagonGap = -350, ChimneyX = 84, ChimneyY = 310, WheelTurn = 2;

    /// <summary>Parts of the way in a second.</summary>
    const float Slowest = .05f, Fastest = .8f;

    static readonly PlacedPicture[] land =
    [
        new() { name = "world/sky", y = -20, scale = .55f }, new() { name = "world/moon", x = -190, y = 110, scale = .5f, drift = .1f },
        new() { name = "world/hills-near", y = -60, scale = .6f, drift = .3f }, new() { name = "world/ground", y = -370, scale = .5f, drift = .5f },
        new() { name = "world/flag-gold", x = 262, y = 118, scale = .6f, drift = .5f }, new() { name = "world/tent-coral", x = 230, y = -30, scale = .65f, drift = .5f },
    ];

    readonly SceneObject train = new("Train") { Y = RailY, Scale = TrainScale };
    readonly SceneObject view = new("View") { Anchor = Anchor.Fill, Width = -24, Height = -24, ClipRadius = 34 };
    readonly List<Image> wheels = [];

    public DownloadTrain()
    {
        (Width, Height) = (PopupPanel.ContentWidth, 420);
        Couple(new Image("acts/locomotive") { Y = 168 }, 0, -150, -40, 70);
        // Added before the wagon, so that the wagon is drawn over the lower part of the gifts.
        train.Add(new Image("icons/gift-blue") { X = WagonGap + 60, Y = 220 }, new Image("icons/gift") { X = WagonGap - 45, Y = 240, Scale = 1.25f });
        Couple(new Image("acts/wagon") { X = WagonGap, Y = 120 }, WagonGap, -90, 80);
        view.Add(new Fairground(land), new Image("acts/track") { Y = RailY - 4, Scale = .7f }, train);
        Add(view, new Image("offers/stage") { Anchor = Anchor.Fill }, new Button { Name = "Whistle", Anchor = Anchor.Fill, Silent = true, WhenClicked = Whistle });
        AddComponent(new NowAndThen(.3f, .45f, Puff));
    }

    /// <summary>How far it may go, 0 to 1.</summary>
    public float Progress { get; set; }

    /// <summary>How far it has come.</summary>
    public float Way { get; private set; }

    /// <summary>
    /// Both must be reset: Way only grows in OnUpdate, so a lower Progress alone would leave the
    /// train where it stands.
    /// </summary>
    public void Leave() => Progress = Way = 0;

    public void Whistle()
    {
        AudioManager.PlayUISound("train");
        Puff();
    }

    protected override void OnUpdate()
    {
        // The speed is the remaining gap, within limits: a gap of 1 gives .8 a second, .5 gives
        // .5, and .01 still gives .05, so the train does arrive. Min keeps it from passing
        // Progress.
        if (Way < Progress) Way = Math.Min(Progress, Way + Math.Clamp(Progress - Way, Slowest, Fastest) * App.Clock.Delta);
        train.X = Start + (End - Start) * Way;
        foreach (var wheel in wheels) wheel.Rotation = -train.X * WheelTurn;
    }

    void Couple(Image car, float x, params float[] axles)
    {
        train.Add(car);
        // Axles are offsets from the car's own X: the wagon's -90 puts a wheel at -440 within the
        // train.
        foreach (float axle in axles) wheels.Add(train.Add(new Image("acts/wheel") { X = x + axle, Y = 42, Width = 92, Height = 92 }));
    }

    void Puff()
    {
        var smoke = Sparkle.SmokePuff();
        // Smoke belongs to the view, not the train, so it stays behind as the train rolls on. The
        // chimney's offset therefore needs the train's scale: 310 * .56 = 173.6 above the rail.
        view.Insert(train.SiblingIndex, smoke);
        (smoke.X, smoke.Y, smoke.Scale) = (train.X + ChimneyX * TrainScale, train.Y + ChimneyY * TrainScale, .4f);
    }
}
