namespace Hopreel.Common.Ui.Effects;

/// <summary>Turns evenly, like a big wheel.</summary>
public sealed class Turning(float degreesPerSecond) : Component
{
    protected override void OnUpdate() => Object.Rotation += degreesPerSecond * App.Clock.Delta;
}
