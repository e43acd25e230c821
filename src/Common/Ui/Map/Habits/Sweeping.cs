namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Turns around like the light of a lighthouse: wide to both sides, and bright when it shines at whoever looks.</summary>
sealed class Sweeping(float seconds) : Component
{
    protected override void OnUpdate()
    {
        float turn = (float)(App.Clock.Now * Math.Tau / seconds);
        Object.ScaleX = MathF.Cos(turn);
        Object.Opacity = .7f + .3f * MathF.Sin(turn);
    }
}
