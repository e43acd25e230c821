namespace Hopreel.Engine.Motion;

/// <summary>
/// The named animations of an object: <c>Clips = { ["Push"] = button => new Sequence(button).Append(…).Call(…) }</c>.
/// A clip is built anew each time it is played, so it goes on from where the last one left the object.
/// Drawn characters have theirs in files: see <see cref="SkeletonPlayer"/>.
/// </summary>
public sealed class ClipPlayer : Component
{
    readonly Queue<string> waiting = new();
    string? playing;
    Tween? tween;

    public Dictionary<string, Func<SceneObject, Tween>> Clips { get; } = [];

    /// <summary>Plays it in place of any other. The answer tells its duration and can be waited for, completed or played backwards.</summary>
    public Tween Play(string clip)
    {
        Stop();
        return Begin(clip);
    }

    /// <summary>Plays it after what plays and waits now.</summary>
    public void Queue(string clip)
    {
        if (IsPlaying()) waiting.Enqueue(clip);
        else Begin(clip);
    }

    /// <summary>Leaves everything as it is now and forgets what waits.</summary>
    public void Stop()
    {
        waiting.Clear();
        tween?.Kill();
    }

    /// <summary>Whether that one plays, or any.</summary>
    public bool IsPlaying(string? clip = null) => tween is { IsPlaying: true } && (clip == null || clip == playing);

    protected override void OnDestroy() => Stop();

    Tween Begin(string clip)
    {
        playing = clip;
        tween = Build(clip);
        return tween.OnComplete(() =>
        {
            if (waiting.TryDequeue(out var next)) Begin(next);
        });
    }

    // What cannot be built still ends, so that whoever waits for it goes on.
    Tween Build(string clip)
    {
        if (!Clips.TryGetValue(clip, out var build))
        {
            App.Log.Warn($"{this} has no clip \"{clip}\"; it has {string.Join(", ", Clips.Keys)}");
            return new Sequence(Object);
        }
        try { return build(Object); }
        catch (Exception e)
        {
            App.Log.Error($"clip \"{clip}\" of {this}", e);
            return new Sequence(Object);
        }
    }
}
