namespace Hopreel.Common.Ui.Map;

/// <summary>
/// A picture of a small train that brings gifts to the fair. The train moves with <see cref="Progress"/>, such as that of a download.
/// </summary>
sealed class GiftTrain : SceneObject
{
    const float RailY = -124,
        TrainScale = .56f,
        Start = -300,
        End = 150;

    /// <summary>Minimum speed of the train, in shares of its way per second.</summary>
    const float MinSpeed = .05f;

    /// <summary>Maximum speed of the train, in shares of its way per second.</summary>
    const float MaxSpeed = .8f;

    static readonly PlacedPicture[] land =
    [
        new()
        {
            name = "world/sky",
            y = -20,
            scale = .55f,
        },
        new()
        {
            name = "world/moon",
            x = -190,
            y = 82,
            scale = .5f,
            drift = .1f,
        },
        new()
        {
            name = "world/hills-near",
            y = -60,
            scale = .6f,
            drift = .3f,
        },
        new()
        {
            name = "world/ground",
            y = -370,
            scale = .5f,
            drift = .5f,
        },
        new()
        {
            name = "world/flag-gold",
            x = 262,
            y = 118,
            scale = .6f,
            drift = .5f,
        },
        new()
        {
            name = "world/tent-coral",
            x = 230,
            y = -30,
            scale = .65f,
            drift = .5f,
        },
    ];

    readonly Train train = new() { Y = RailY, Scale = TrainScale };

    public GiftTrain()
    {
        (Width, Height) = (PopupPanel.ContentWidth, 420);
        train.AddWagon(
            new Image("icons/gift-blue") { X = 60, Y = 220 },
            new Image("icons/gift")
            {
                X = -45,
                Y = 240,
                Scale = 1.25f,
            }
        );
        Add(
            new SceneObject("View")
            {
                Anchor = Anchor.Fill,
                Width = -24,
                Height = -24,
                ClipRadius = 34,
                Children = [new Fairground(land), new Image("acts/track") { Y = RailY - 4, Scale = .7f }, train],
            },
            new Image("offers/stage") { Anchor = Anchor.Fill },
            new Button
            {
                Name = "Whistle",
                Anchor = Anchor.Fill,
                Silent = true,
                WhenClicked = Whistle,
            }
        );
    }

    /// <summary>Where the train should be on its way, 0 to 1. The train moves there smoothly.</summary>
    public float Progress { get; set; }

    /// <summary>Where the train is on its way, 0 to 1.</summary>
    public float ShownProgress { get; private set; }

    /// <summary>Puts the train back to the start.</summary>
    public void ReturnToStart() => Progress = ShownProgress = 0;

    public void Whistle()
    {
        AudioManager.PlayUISound("train");
        train.Puff();
    }

    protected override void OnUpdate()
    {
        if (ShownProgress < Progress)
            ShownProgress = Math.Min(Progress, ShownProgress + Math.Clamp(Progress - ShownProgress, MinSpeed, MaxSpeed) * App.Clock.Delta);
        train.X = Start + (End - Start) * ShownProgress;
    }
}
