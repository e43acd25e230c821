namespace Hopreel.Game.Ui.Kit;

/// <summary>Calls one action every so many seconds of game time, such as a countdown's text. Safe to stop or restart from inside it.</summary>
public sealed class UIUpdater : Component
{
    /// <summary>Frames add up to a period only nearly.</summary>
    const float Rounding = .0005f;

    Action? updateAction;
    float startDelay, delay;

    /// <summary>The first call comes after one period; 0 calls every frame.</summary>
    public void StartUpdater(Action action, float period)
    {
        updateAction = action;
        startDelay = delay = period;
    }

    public void StopUpdater() => updateAction = null;

    protected override void OnUpdate()
    {
        if (updateAction == null) return;
        delay -= App.Clock.Delta;
        if (delay > Rounding) return;
        delay = startDelay;
        updateAction();
    }
}
