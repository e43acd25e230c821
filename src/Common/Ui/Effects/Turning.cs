namespace Hopreel.Common.Ui.Effects;

/// <summary>Turns its object at a constant speed.</summary>
public sealed class Turning(float degreesPerSecond) : Component
{
    protected override void OnUpdate() => Object.Rotation += degreesPerSecond * App.Clock.Delta;
}
