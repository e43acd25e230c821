namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>A character that plays a resting clip, and one of its other clips now and then and at a tap.</summary>
sealed class FairCharacter(string sound, string rest, params string[] acts) : Component
{
    const float MouthHeight = .45f;

    /// <summary>The position of the character's mouth, in world units. Food that is thrown to the character flies there.</summary>
    public Vector2 Mouth => Object.ToCanvas(new(0, Object.Height * MouthHeight)) / SceneObject.UnitsPerWorldUnit;

    SkeletonPlayer Player => ((Skeleton)Object).Player;

    public void Act()
    {
        if (Player.ClipName != rest)
            return;
        Player.Play(acts[App.Random.Range(0, acts.Length)]);
        Player.Queue(rest, loop: true);
    }

    protected override void OnCreate()
    {
        Player.Play(rest, loop: true);
        Object.AddComponent(new RandomTimer(6, 16, Act));
        Object.AddComponent(new TapReaction(sound)).Tapped += Act;
    }
}
