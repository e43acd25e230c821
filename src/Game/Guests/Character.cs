using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Game.Guests;

/// <summary>A guest in person: shows what he feels, and has a word for whoever taps him.</summary>
public sealed class Character : Skeleton
{
    /// <summary>How far the steps of every guest take him in a second, as he is drawn.</summary>
    public const float Pace = 90 * Haste;

    const string Resting = "idle", Walking = "walk";

    /// <summary>How much quicker he walks than drawn.</summary>
    const float Haste = 1.5f;

    /// <summary>What he says leaves the way into the booth free: he speaks only so far aside, in world units.</summary>
    const float Aside = 2.8f;

    const float SecondsToRead = 7;

    static readonly Dictionary<CharacterSkeletalPose, string[]> clips = new()
    {
        [CharacterSkeletalPose.idle] = [], [CharacterSkeletalPose.greeting] = ["greeting"], [CharacterSkeletalPose.crying] = ["fail", "failloop"],
        [CharacterSkeletalPose.curious] = ["curious"], [CharacterSkeletalPose.dancing] = ["win"], [CharacterSkeletalPose.fear] = ["terror"],
    };

    readonly NPCConfigure guest;
    int said;

    public Character(NPCConfigure guest) : base(guest.template)
    {
        this.guest = guest;
        // A damaged save may count below nothing.
        said = Math.Max(0, NPCController.Instance!.GetNPCStatByID(guest.id)?.Collected ?? 0);
        AddComponent(new Lively(guest.sound, Resting, clips[CharacterSkeletalPose.curious]));
    }

    /// <summary>He shows something, and would rather not be led on.</summary>
    public bool IsPosing => Player.ClipName is not (Resting or Walking);

    /// <summary>He shows it once, then rests.</summary>
    public void SetPose(CharacterSkeletalPose pose)
    {
        Player.Speed = 1;
        Player.ClearTracks();
        foreach (string clip in clips[pose]) Player.Queue(clip);
        Player.Queue(Resting, loop: true);
    }

    public void Walk(bool walks)
    {
        if (walks == (Player.ClipName == Walking)) return;
        SetPose(CharacterSkeletalPose.idle);
        if (!walks) return;
        Player.Play(Walking, loop: true);
        Player.Speed = Haste;
    }

    /// <summary>He says who he is.</summary>
    public void Greet() => Say(guest.Hello, CharacterSkeletalPose.greeting);

    protected override void OnStart() => Get<Springy>()!.Tapped += Answer;

    void Answer()
    {
        int line = said % guest.says.Length;
        if (MathF.Abs(WorldPosition.X) < Aside)
        {
            SetPose(guest.says[line]);
            return;
        }
        said++;
        Say(guest.Line(line), guest.says[line]);
    }

    void Say(string textKey, CharacterSkeletalPose pose)
    {
        SetPose(pose);
        UIGameWindow.Instance?.ShowBubble(this, textKey, SecondsToRead);
    }
}
