namespace Hopreel.Game.Ui.Map;

/// <summary>Turns like a big wheel.</summary>
sealed class Turning : Component
{
    const float DegreesPerSecond = -7;

    protected override void OnUpdate() => Object.Rotation += DegreesPerSecond * App.Clock.Delta;
}

/// <summary>Waves in the wind, held at its pole.</summary>
sealed class Waving : Component
{
    readonly float start = App.Random.Range(0, MathF.Tau);

    protected override void OnUpdate()
    {
        float time = (float)App.Clock.Now + start;
        Object.Rotation = MathF.Sin(time * 1.7f) * 2.5f;
        Object.ScaleX = 1 + MathF.Sin(time * 3.1f) * .06f;
    }
}

/// <summary>Glows like an old lamp: breathing, and now and then it winks.</summary>
sealed class Flickering : Component
{
    readonly float start = App.Random.Range(0, 100f);
    float wink;

    protected override void OnUpdate()
    {
        if (wink <= 0 && App.Random.Value < .0012f) wink = .35f;
        wink = Math.Max(0, wink - App.Clock.Delta);
        float breath = .8f + .2f * MathF.Sin((float)App.Clock.Now * 1.9f + start);
        Object.Opacity = wink > 0 ? breath * (.35f + .4f * MathF.Abs(MathF.Sin(wink * 40))) : breath;
    }
}

/// <summary>Drifts across the sky and comes back on the other side.</summary>
sealed class Wandering : Component
{
    const float UnitsPerSecond = 5, Edge = 1100;

    protected override void OnUpdate()
    {
        Object.X += UnitsPerSecond * App.Clock.Delta;
        if (Object.Parent!.X + Object.X > Edge) Object.X -= 2 * Edge;
    }
}

/// <summary>Rises and sinks, leaning a little.</summary>
sealed class Bobbing : Component
{
    readonly float start = App.Random.Range(0, MathF.Tau);

    public float Reach { get; init; }
    public float Seconds { get; init; }

    protected override void OnUpdate()
    {
        float turn = (float)App.Clock.Now * MathF.Tau / Seconds + start;
        Object.Y = MathF.Sin(turn) * Reach;
        Object.Rotation = MathF.Sin(turn * .5f) * 2;
    }
}

/// <summary>A lamp in a row along which light runs.</summary>
sealed class Chasing(int place) : Component
{
    const float LampsPerSecond = 5;
    const int Gap = 4;

    protected override void OnUpdate()
    {
        float behind = ((float)App.Clock.Now * LampsPerSecond - place) % Gap;
        Object.Opacity = 1 - (behind < 0 ? behind + Gap : behind) / 2;
    }
}

/// <summary>A character that rests and now and then does something; at once when it is tapped.</summary>
sealed class NowAndThen(string rest, string act) : Component
{
    const float Shortest = 6, Longest = 16;

    float left;

    protected override void OnCreate()
    {
        Object.AddComponent(new Springy("rabbitClick")).Tapped += () => left = 0;
        Player.Play(rest, loop: true);
        left = App.Random.Range(1, Shortest);
    }

    protected override void OnUpdate()
    {
        if (Player.ClipName == act) return;
        left -= App.Clock.Delta;
        if (left > 0) return;
        left = App.Random.Range(Shortest, Longest);
        Player.Play(act);
        Player.Queue(rest, loop: true);
    }

    SkeletonPlayer Player => ((Skeleton)Object).Player;
}
