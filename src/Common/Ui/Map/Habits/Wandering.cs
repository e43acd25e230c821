namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Moves its object slowly across the sky. Beyond the edge, it starts again from the other side.</summary>
sealed class Wandering : Component
{
    const float UnitsPerSecond = 5,
        Edge = 1100;

    protected override void OnUpdate()
    {
        Object.X += UnitsPerSecond * App.Clock.Delta;
        if (Object.Parent!.X + Object.X > Edge)
            Object.X -= 2 * Edge;
    }
}
