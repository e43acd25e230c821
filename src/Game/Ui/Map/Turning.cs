namespace Hopreel.Game.Ui.Map;

/// <summary>Turns like a big wheel.</summary>
sealed class Turning : Component
{
    const float DegreesPerSecond = -7;

    protected override void OnUpdate() => Object.Rotation += DegreesPerSecond * App.Clock.Delta;
}
