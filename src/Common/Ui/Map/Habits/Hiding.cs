namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Hides its object behind the layers in front of it. The object comes up to look around now and then, and at a tap.</summary>
/// <param name="depth">How far below its place the object hides.</param>
sealed class Hiding(float depth) : Component
{
    const float MinPauseSeconds = 8,
        MaxPauseSeconds = 18,
        RiseSeconds = .9f,
        LookSeconds = 3.5f,
        SinkSeconds = .8f;

    Tween? look;

    protected override void OnStart()
    {
        Object.Y -= depth;
        Object.AddComponent(new RandomTimer(MinPauseSeconds, MaxPauseSeconds, LookOut));
        if (Object.Get<TapReaction>() is { } reaction)
            reaction.Tapped += LookOut;
    }

    void LookOut()
    {
        if (look != null)
            return;
        float down = Object.Y;
        look = new Sequence(Object)
            .Append(Object.MoveYTo(down + depth, RiseSeconds).Ease(Ease.OutBack))
            .Wait(LookSeconds)
            .Append(Object.MoveYTo(down, SinkSeconds).Ease(Ease.InQuad))
            .OnComplete(() => look = null);
    }
}
