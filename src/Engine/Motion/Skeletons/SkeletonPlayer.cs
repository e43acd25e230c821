namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>
/// Moves a rig: plays and queues its clips, wears its skins, and says where each picture stands.
/// It knows nothing of scenes: whoever shows it calls <see cref="Advance"/> and draws <see cref="Slots"/>.
/// </summary>
public sealed class SkeletonPlayer
{
    readonly SkeletonTrack track;
    readonly SkeletonPose pose;
    Dictionary<string, string>? worn, wornByClip;
    string skin = "default";

    public SkeletonPlayer(Rig rig)
    {
        Rig = rig;
        pose = new(rig);
        track = new() { Started = Start, Completed = name => Completed.Raise(name), Passed = name => Signalled.Raise(name) };
        Pose();
    }

    /// <summary>A clip has reached its end: once for each loop, with the name it was asked for.</summary>
    public event Action<string>? Completed;

    /// <summary>The clip has passed one of its events.</summary>
    public event Action<string>? Signalled;

    public Rig Rig { get; }

    /// <summary>The clip that plays, or has ended and holds its last pose.</summary>
    public string? ClipName => track.Playing?.Name;

    /// <summary>How fast time passes for it; 1 is as drawn.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>The pictures to draw, from back to front. Valid until the next call that changes the pose.</summary>
    public ReadOnlySpan<SkeletonSlot> Slots => pose.Slots;

    /// <summary>"default" is the rig as drawn.</summary>
    public string Skin
    {
        get => skin;
        set
        {
            skin = value;
            worn = FindSkin(value);
            Pose();
        }
    }

    /// <summary>Plays a clip in place of everything on the track. The rig knows whether it loops when the caller does not say.</summary>
    public void Play(string clip, bool? loop = null)
    {
        track.Clear();
        Queue(clip, loop);
    }

    /// <summary>Plays a clip after everything on the track; a looping one is let finish its loop.</summary>
    /// <param name="delay">Seconds to wait between the two.</param>
    public void Queue(string clip, bool? loop = null, float delay = 0)
    {
        var found = Rig.FindClip(clip, out var clipSkin);
        if (found == null) Rig.Miss($"clip \"{clip}\"");
        found ??= RigClip.Missing;
        track.Add(new(clip, found, clipSkin, loop ?? found.Loops, delay));
    }

    /// <summary>Stops and forgets all clips. The pose stays as it is.</summary>
    public void ClearTracks() => track.Clear();

    /// <summary>Back to the pose in which the rig was drawn, until a clip moves it again.</summary>
    public void ResetPose()
    {
        wornByClip = null;
        pose.Reset(worn);
    }

    public void ClearCompletionHandlers() => Completed = null;

    /// <summary>Where a bone is, from the root bone's place; y points up.</summary>
    public Vector2 BonePosition(string bone)
    {
        int index = Rig.FindBone(bone);
        if (index >= 0) return pose.BonePosition(index);
        Rig.Miss($"bone \"{bone}\"");
        return Vector2.Zero;
    }

    public void Advance(float seconds)
    {
        seconds *= Speed;
        track.Advance(seconds);
        pose.Advance(seconds);
        Pose();
    }

    void Start(SkeletonTrack.Entry entry)
    {
        wornByClip = entry.Skin == null ? null : FindSkin(entry.Skin);
        pose.Enter(entry.Clip.Fade);
        Pose();
    }

    void Pose()
    {
        if (track.Playing is { } playing) pose.Set(playing.Clip, track.Time, wornByClip ?? worn);
        else pose.Wear(worn);
    }

    Dictionary<string, string>? FindSkin(string name)
    {
        if (Rig.Skins.TryGetValue(name, out var found)) return found;
        if (name is not ("default" or "")) Rig.Miss($"skin \"{name}\"");
        return null;
    }
}
