namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Makes its object react to every tap: the object is pressed down and springs up again, with a sound. An effect and a text can be added.</summary>
/// <param name="spills">Name of the effect that comes out of the object at a tap; "" for none.</param>
sealed class TapReaction(string sound, string spills = "") : Component
{
    const float Push = -5,
        Seconds = .42f,
        Bounce = .72f,
        Volume = .7f,
        TouchedPart = .8f;

    /// <summary>Minimum distance between the text and the left and right edges of the screen. The text needs some of it, because it grows.</summary>
    const float EdgeMargin = 40;

    /// <summary>Minimum distance between the upper edge of the screen and the text's start. The text rises, but must stay below the counters and goals.</summary>
    const float TopMargin = 620;

    Spring height = new(1);

    public event Action? Tapped;

    /// <summary>How far above the middle of the object the effect appears.</summary>
    public float SpillY { get; init; }

    /// <summary>Key of the text that rises from the object at a tap; "" for none.</summary>
    public string Word { get; init; } = "";

    protected override void OnCreate()
    {
        bool hovers = Object.Get<Bobbing>() != null || Object.Get<Swinging>() != null || Object.Get<Turning>() != null;
        // Moves the pivot of a picture that stands on the ground to its lower edge, so that the picture is pressed down to the ground. A character already has
        // its pivot at its feet.
        if (Object is Image && !hovers)
        {
            Object.Pivot = new(.5f, 0);
            Object.Y = -Object.Height / 2;
        }
        // The top of a standing object does not react, so that the player can tap things behind it, for example beside a character's ears.
        Object.Add(
            new Button
            {
                Name = $"Tap {Object.Name}",
                Anchor = Anchor.BottomWide,
                Pivot = new(.5f, 0),
                Height = Object.Height * (hovers ? 1 : TouchedPart),
                Silent = true,
                WhenClicked = Answer,
            }
        );
    }

    protected override void OnUpdate()
    {
        if (!height.Step(1, Seconds, Bounce, App.Clock.Delta))
            return;
        Object.ScaleY = height.Value;
        Object.ScaleX = 2 - height.Value;
    }

    void Answer()
    {
        height.Velocity = Push;
        AudioManager.PlaySceneSound(sound, Volume);
        // Adds the effect to the parent, because the object itself is being squeezed.
        if (spills != "" && App.Templates.Build(spills) is { } spill)
            Object.Parent!.Add(spill).Y = SpillY;
        if (Word != "")
        {
            var text = Object.Parent!.Add(new Caption(Word, Styles.Gold));
            float room = Math.Max(0, (App.Screen.VisibleSize.X - text.PreferredSize.X) / 2 - EdgeMargin) / SceneObject.UnitsPerWorldUnit,
                top = (App.Screen.VisibleSize.Y / 2 - TopMargin) / SceneObject.UnitsPerWorldUnit;
            text.WorldPosition = new(Math.Clamp(text.WorldPosition.X, -room, room), Math.Min(text.WorldPosition.Y, top));
            Sparkle.RiseAndFade(text);
        }
        Tapped.Raise();
    }
}
