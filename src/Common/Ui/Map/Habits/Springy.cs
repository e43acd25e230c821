namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Answers every tap at once: it is pressed down and springs up again, and something may fly out of it.</summary>
/// <param name="spills">The effect that flies out.</param>
sealed class Springy(string sound, string spills = "") : Component
{
    const float Push = -5, Seconds = .42f, Bounce = .72f, Volume = .7f, TouchedPart = .8f;

    Spring height = new(1);

    public event Action? Tapped;

    /// <summary>Where things fly out, from its middle.</summary>
    public float SpillY { get; init; }

    /// <summary>The key of what it says, if it says anything.</summary>
    public string Word { get; init; } = "";

    protected override void OnCreate()
    {
        bool hovers = Object.Get<Bobbing>() != null || Object.Get<Swinging>() != null;
        // Pictures stand on the ground; characters know their feet.
        if (Object is Image && !hovers)
        {
            Object.Pivot = new(.5f, 0);
            Object.Y = -Object.Height / 2;
        }
        // Lower than the whole, where ears leave others in sight.
        Object.Add(new Button
        {
            Name = $"Tap {Object.Name}", Anchor = Anchor.BottomWide, Pivot = new(.5f, 0), Height = Object.Height * (hovers ? 1 : TouchedPart),
            Silent = true, WhenClicked = Answer,
        });
    }

    protected override void OnUpdate()
    {
        if (!height.Step(1, Seconds, Bounce, App.Clock.Delta)) return;
        Object.ScaleY = height.Value;
        Object.ScaleX = 2 - height.Value;
    }

    void Answer()
    {
        height.Velocity = Push;
        AudioManager.PlaySceneSound(sound, Volume);
        // Beside it, or it would be squeezed too.
        if (spills != "" && App.Templates.Build(spills) is { } spill) Object.Parent!.Add(spill).Y = SpillY;
        if (Word != "") Object.Parent!.Add(Sparkle.Word(Word));
        Tapped.Raise();
    }
}
