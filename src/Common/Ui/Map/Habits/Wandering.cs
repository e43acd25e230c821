namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Moves its object slowly across the sky. When the object has left the sky on one side, it comes back from the other.</summary>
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
