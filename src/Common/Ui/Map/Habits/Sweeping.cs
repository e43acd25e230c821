namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Turns its object like the light of a lighthouse: widest when it shines to a side, and brightest when it shines at the player.</summary>
sealed class Sweeping(float seconds) : Component
{
    protected override void OnUpdate()
    {
        float turn = (float)(App.Clock.Now * Math.Tau / seconds);
        Object.ScaleX = MathF.Cos(turn);
        Object.Opacity = .7f + .3f * MathF.Sin(turn);
    }
}
