using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>
/// A rig on the canvas. It takes the rig's size, and the root bone lies on its pivot, so a child whose
/// LocalPosition is set to the player's BonePosition each frame stays on that bone.
/// </summary>
public class Skeleton : SceneObject
{
    static readonly PerRun<Action<string>?> signalled = new(() => null);

    /// <param name="rig">Name of a file in content/rigs.</param>
    /// <param name="clip">Played from the start, if any.</param>
    public Skeleton(string rig, string? clip = null) : base(rig)
    {
        Player = null!;
        Show(rig);
        if (clip != null) Player.Play(clip);
    }

    /// <summary>Called with every event that the clips of any skeleton pass, for its sound.</summary>
    public static Action<string>? Signalled
    {
        get => signalled.Value;
        set => signalled.Value = value;
    }

    /// <summary>Plays its clips. Another one after <see cref="Show"/>.</summary>
    public SkeletonPlayer Player { get; private set; }

    /// <summary>What its colours are multiplied by.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>Puts another rig in place of the present one, in its set-up pose.</summary>
    public void Show(string rig)
    {
        Player = new(Rigs.Get(rig));
        Player.Signalled += name => Signalled?.Invoke(name);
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
                    // Its edge lies behind other pictures, and a hard one is much quicker to draw.
                    canvas.ClipPath(mask, antialias: false);
                }
            }
            canvas.SetMatrix(in place);
            canvas.Concat(in slot.Matrix);
            var picture = App.Art.Get(slot.Picture);
            picture.Draw(painter, SKRect.Create(picture.Width, picture.Height), Multiply(slot.Colour, Tint).WithAlpha((byte)(slot.Opacity * Tint.Alpha)));
        }
        canvas.RestoreToCount(saved);
    }

    static SKColor Multiply(SKColor one, SKColor other) =>
        new((byte)(one.Red * other.Red / 255), (byte)(one.Green * other.Green / 255), (byte)(one.Blue * other.Blue / 255));
}
