namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Hides its object behind the layers in front of it. The object comes up to look around now and then, and at a tap.</summary>
/// <param name="depth">How far below its place the object hides.</param>
sealed class Hiding(float depth) : Component
{
    const float Shortest = 8, Longest = 18, Rising = .9f, Looking = 3.5f, Sinking = .8f;

    Tween? look;

    protected override void OnStart()
    {
        Object.Y -= depth;
        Object.AddComponent(new NowAndThen(Shortest, Longest, LookOut));
        if (Object.Get<Springy>() is { } springy) springy.Tapped += LookOut;
    }

    void LookOut()
    {
        if (look != null) return;
        float down = Object.Y;
        look = new Sequence(Object)
            .Append(Object.MoveYTo(down + depth, Rising).Ease(Ease.OutBack))
            .Wait(Looking)
            .Append(Object.MoveYTo(down, Sinking).Ease(Ease.InQuad))
            .OnComplete(() => look = null);
    }
}
