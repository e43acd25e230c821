namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>
/// Animates a rig: plays and queues its clips, applies skins, and computes where each picture is drawn.
/// It does not depend on a scene: its owner calls <see cref="Advance"/> in every frame and draws the <see cref="Slots"/>.
/// </summary>
public sealed class SkeletonPlayer
{
    readonly SkeletonTrack track;
    readonly SkeletonPose pose;
    Dictionary<string, string>? skinPictures,
        clipSkinPictures;
    string skin = "default";

    public SkeletonPlayer(Rig rig)
    {
        Rig = rig;
        pose = new(rig);
        track = new()
        {
            Started = Start,
            Completed = name => Completed.Raise(name),
            EventFired = name => EventFired.Raise(name),
        };
        Pose();
    }

    /// <summary>Raised when a clip reaches its end, in each loop, with the name that was passed to <see cref="Play"/> or <see cref="Queue"/>.</summary>
    public event Action<string>? Completed;

    /// <summary>Raised when the clip passes one of its events, with the event's name.</summary>
    public event Action<string>? EventFired;

    public Rig Rig { get; }

    /// <summary>Name of the clip that is playing, or that has ended and left the skeleton in its last pose. Null if there is none.</summary>
    public string? ClipName => track.Playing?.Name;

    /// <summary>Playing speed; 1 is normal.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>The pictures to draw, from back to front. Valid until the next call that changes the pose.</summary>
    public ReadOnlySpan<SkeletonSlot> Slots => pose.Slots;

    /// <summary>The name of the skin. "default" shows the rig without replaced pictures. A clip whose name ends with a skin shows that one instead.</summary>
    public string Skin
    {
        get => skin;
        set
        {
            skin = value;
            skinPictures = FindSkin(value);
            Pose();
        }
    }

    /// <summary>Plays a clip at once and removes all others from the queue.</summary>
    /// <param name="loop">Whether the clip repeats. Null: as defined in the rig.</param>
    public void Play(string clip, bool? loop = null)
    {
        track.Clear();
        Queue(clip, loop);
    }

    /// <summary>Plays a clip after all others in the queue. A clip that repeats finishes its current loop first.</summary>
    /// <param name="delay">Seconds to wait before this clip starts.</param>
    public void Queue(string clip, bool? loop = null, float delay = 0)
    {
        var found = Rig.FindClip(clip, out var clipSkin);
        if (found == null)
            Rig.LogMissing($"clip \"{clip}\"");
        found ??= RigClip.Missing;
        track.Add(new(clip, found, clipSkin, loop ?? found.Loops, delay));
    }

    /// <summary>Stops the clip, together with the skin in its name, and empties the queue. The pose stays as it is.</summary>
    public void ClearTracks() => track.Clear();

    /// <summary>Returns the skeleton to its set-up pose, until a clip changes the pose again.</summary>
    public void ResetPose()
    {
        clipSkinPictures = null;
        pose.Reset(skinPictures);
    }

    public void ClearCompletionHandlers() => Completed = null;

    /// <summary>Returns the position of a bone relative to the skeleton's pivot; y points up. Zero if the rig has no such bone.</summary>
    public Vector2 BonePosition(string bone)
    {
        int index = Rig.FindBone(bone);
        if (index >= 0)
            return pose.BonePosition(index);
        Rig.LogMissing($"bone \"{bone}\"");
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
        clipSkinPictures = entry.Skin == null ? null : FindSkin(entry.Skin);
        pose.StartBlend(entry.Clip.BlendSeconds);
        Pose();
    }

    void Pose()
    {
        if (track.Playing is { } playing)
            pose.Set(playing.Clip, track.Time, clipSkinPictures ?? skinPictures);
        else
            pose.UpdateSlots(skinPictures);
    }

    Dictionary<string, string>? FindSkin(string name)
    {
        if (Rig.Skins.TryGetValue(name, out var found))
            return found;
        if (name is not ("default" or ""))
            Rig.LogMissing($"skin \"{name}\"");
        return null;
    }
}
