using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Game.Guests;

/// <summary>A guest (a character that lives at a fair) on the map. Can show moods, and says something when the player taps it.</summary>
public sealed class Character : Skeleton
{
    /// <summary>
    /// Speed of a guest at scale 1, in canvas units per second. Fits the steps in the walk animation, which are equally long for every guest.
    /// </summary>
    public const float WalkSpeed = 90 * WalkClipSpeed;

    const string IdleClip = "idle",
        WalkClip = "walk";

    /// <summary>Playback speed of the walk animation. 1 is its original speed.</summary>
    const float WalkClipSpeed = 1.5f;

    /// <summary>
    /// Guests answer a tap with words only if they are at least this far to the left or right of
    /// the middle, in world units. Otherwise the speech bubble would cover the way into the booth.
    /// </summary>
    const float MinSpeakingDistance = 2.8f;

    const float SecondsToRead = 7;

    static readonly Dictionary<CharacterSkeletalPose, string[]> clips = new()
    {
        [CharacterSkeletalPose.idle] = [],
        [CharacterSkeletalPose.greeting] = ["greeting"],
        [CharacterSkeletalPose.crying] = ["fail", "failloop"],
        [CharacterSkeletalPose.curious] = ["curious"],
        [CharacterSkeletalPose.dancing] = ["win"],
        [CharacterSkeletalPose.fear] = ["terror"],
    };

    readonly NPCConfigure guest;
    int saidLines;

    public Character(NPCConfigure guest)
        : base(guest.template)
    {
        this.guest = guest;
        // A damaged save may contain a negative number.
        saidLines = Math.Max(0, NPCController.Instance.GetNPCStatByID(guest.id)?.Collected ?? 0);
        AddComponent(new FairCharacter(guest.sound, IdleClip, clips[CharacterSkeletalPose.curious]));
    }

    /// <summary>Whether the guest is showing a mood. The guest should not walk on until the animation of the mood has ended.</summary>
    public bool IsPosing => Player.ClipName is not (IdleClip or WalkClip);

    /// <summary>Shows a mood once. After that the guest stands still.</summary>
    public void SetPose(CharacterSkeletalPose pose)
    {
        Player.Speed = 1;
        Player.ClearTracks();
        foreach (string clip in clips[pose])
            Player.Queue(clip);
        Player.Queue(IdleClip, loop: true);
    }

    public void Walk(bool walks)
    {
        if (walks == (Player.ClipName == WalkClip))
            return;
        SetPose(CharacterSkeletalPose.idle);
        if (!walks)
            return;
        Player.Play(WalkClip, loop: true);
        Player.Speed = WalkClipSpeed;
    }

    /// <summary>The guest introduces itself.</summary>
    public void Greet() => Say(guest.HelloKey, CharacterSkeletalPose.greeting);

    protected override void OnStart() => Get<TapReaction>()!.Tapped += Answer;

    void Answer()
    {
        int line = saidLines % guest.says.Length;
        if (MathF.Abs(WorldPosition.X) < MinSpeakingDistance)
        {
            SetPose(guest.says[line]);
            return;
        }
        saidLines++;
        Say(guest.GetLineKey(line), guest.says[line]);
    }

    void Say(string textKey, CharacterSkeletalPose pose)
    {
        SetPose(pose);
        UIGameWindow.Instance?.ShowBubble(this, textKey, SecondsToRead);
    }
}
