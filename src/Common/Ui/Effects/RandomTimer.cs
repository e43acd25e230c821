namespace Hopreel.Common.Ui.Effects;

/// <summary>Runs an action again and again, at random intervals.</summary>
/// <param name="minSeconds">Minimum seconds between two runs of the action. Only the time before the first run may be shorter.</param>
public sealed class RandomTimer(float minSeconds, float maxSeconds, Action action) : Component
{
    float left = App.Random.Range(0, maxSeconds);

    protected override void OnUpdate()
    {
        left -= App.Clock.Delta;
        if (left > 0)
            return;
        left = App.Random.Range(minSeconds, maxSeconds);
        action();
    }
}
