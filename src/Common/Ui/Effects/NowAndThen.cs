namespace Hopreel.Common.Ui.Effects;

/// <summary>Runs an action again and again, at random intervals.</summary>
/// <param name="shortest">In seconds, like the longest interval. Only the first interval may be shorter.</param>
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
