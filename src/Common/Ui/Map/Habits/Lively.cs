namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>A character that rests, and now and then does one of the things it can; at once when it is tapped.</summary>
sealed class Lively(string sound, string rest, params string[] acts) : Component
{
    const float MouthHeight = .45f;

    /// <summary>Where it can be fed, in the world.</summary>
    public Vector2 Mouth => Object.ToCanvas(new(0, Object.Height * MouthHeight)) / SceneObject.UnitsPerWorldUnit;

    SkeletonPlayer Player => ((Skeleton)Object).Player;

    public void Act()
    {
        if (Player.ClipName != rest) return;
        Player.Play(acts[App.Random.Range(0, acts.Length)]);
        Player.Queue(rest, loop: true);
    }

    protected override void OnCreate()
    {
        Player.Play(rest, loop: true);
        Object.AddComponent(new NowAndThen(6, 16, Act));
        Object.AddComponent(new Springy(sound)).Tapped += Act;
    }
}
