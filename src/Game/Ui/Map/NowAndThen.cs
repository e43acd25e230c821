namespace Hopreel.Game.Ui.Map;

/// <summary>A character that rests and now and then does something; at once when it is tapped.</summary>
sealed class NowAndThen(string rest, string act) : Component
{
    const float Shortest = 6, Longest = 16;

    float left;

    SkeletonPlayer Player => ((Skeleton)Object).Player;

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
}
