namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Swings its object to and fro, as if it hung from its upper edge.</summary>
sealed class Swinging(float degrees) : Component
{
    const float Pace = 1.5f;

    protected override void OnCreate() => (Object.Pivot, Object.Y) = (new(.5f, 1), Object.Height / 2);

    protected override void OnUpdate() => Object.Rotation = MathF.Sin((float)App.Clock.Now * Pace) * degrees;
}
