using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>
/// Shows an animated rig on the canvas. The object has the rig's size, and its pivot lies on the root bone. To attach a child to a bone,
/// set the child's LocalPosition to <see cref="SkeletonPlayer.BonePosition"/> in every frame.
/// </summary>
public class Skeleton : SceneObject
{
    static readonly PerRun<Action<string>?> signalled = new(() => null);

    /// <param name="rig">Name of a file in content/rigs, without its extension.</param>
    /// <param name="clip">The clip to play at once, if any.</param>
    public Skeleton(string rig, string? clip = null)
        : base(rig)
    {
        Player = null!;
        ShowRig(rig);
        if (clip != null)
            Player.Play(clip);
    }

    /// <summary>Called with an event's name when a clip of any skeleton passes this event. Used to play the event's sound.</summary>
    public static Action<string>? EventFired
    {
        get => signalled.Value;
        set => signalled.Value = value;
    }

    /// <summary>Plays the clips. <see cref="ShowRig"/> replaces it by a new player.</summary>
    public SkeletonPlayer Player { get; private set; }

    /// <summary>All colours are multiplied by this one.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>Replaces the current rig by another one, which starts in its set-up pose.</summary>
    public void ShowRig(string rig)
    {
        Player = new(Rigs.Get(rig));
        Player.EventFired += name => EventFired?.Invoke(name);
        Size = Player.Rig.Size;
        Pivot = Player.Rig.Pivot;
    }

    protected override void OnUpdate() => Player.Advance(App.Clock.Delta);

    protected override void Draw(Painter painter)
    {
        var canvas = painter.Canvas;
        var place = canvas.TotalMatrix;
        SKPath? mask = null;
        int saved = canvas.Save();
        foreach (ref readonly var slot in Player.Slots)
        {
            if (slot.Mask != mask)
            {
                canvas.RestoreToCount(saved);
                canvas.Save();
                mask = slot.Mask;
                if (mask != null)
                {
                    canvas.Concat(in slot.MaskMatrix);
                    // The edge of a mask is hidden behind other pictures, so it needs no antialiasing, which would be much slower.
                    canvas.ClipPath(mask, antialias: false);
                }
            }
            canvas.SetMatrix(in place);
            canvas.Concat(in slot.Matrix);
            var picture = App.Art.Get(slot.Picture);
            var colour = Painter.Multiply(slot.Colour, Tint).WithAlpha((byte)(slot.Opacity * Tint.Alpha));
            picture.Draw(painter, SKRect.Create(picture.Width, picture.Height), colour);
        }
        canvas.RestoreToCount(saved);
    }
}
