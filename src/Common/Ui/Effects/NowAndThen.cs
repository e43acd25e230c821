namespace Hopreel.Common.Ui.Effects;

/// <summary>Does something again and again, each time after another while.</summary>
/// <param name="shortest">Seconds, as all times.</param>
public sealed class NowAndThen(float shortest, float longest, Action act) : Component
{
    float left = App.Random.Range(0, longest);

    protected override void OnUpdate()
    {
        left -= App.Clock.Delta;
        if (left > 0) return;
        left = App.Random.Range(shortest, longest);
        act();
    }
}
