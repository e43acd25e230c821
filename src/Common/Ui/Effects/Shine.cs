using SkiaSharp;

namespace Hopreel.Common.Ui.Effects;

/// <summary>A stripe of light that sweeps over the parent picture every few seconds, to draw attention to it.</summary>
public sealed class Shine : SceneObject
{
    const float MinPauseSeconds = 5,
        MaxPauseSeconds = 12,
        Seconds = .7f,
        Slant = .5f;

    /// <summary>
    /// The two stripes of the light: a broad one and a thin one behind it. Behind is the distance from the front of the light. Both values are shares of the
    /// picture's height.
    /// </summary>
    static readonly (float Behind, float Width)[] stripes = [(0, .42f), (.62f, .12f)];

    /// <summary>
    /// The colour of the light. Within the stripes, the picture is rendered a second time in this colour and added to itself, which makes it brighter.
    /// </summary>
    static readonly SKColor light = new(0x70, 0x70, 0x70);

    float progress = 1;

    public Shine()
    {
        Anchor = Anchor.Fill;
        AddComponent(new RandomTimer(MinPauseSeconds, MaxPauseSeconds, Run));
    }

    /// <summary>Returns whether the light should sweep over the picture. Called before each sweep.</summary>
    public Func<bool> ShouldShine { get; init; } = () => true;

    protected override void Draw(Painter painter)
    {
        if (progress >= 1 || Parent is not Image { Picture: { } picture })
            return;
        var bounds = Bounds;
        float height = bounds.Height,
            slant = height * Slant,
            head = bounds.Left + (bounds.Width + 2 * height) * progress;
        using var outline = new SKPathBuilder();
        foreach (var (behind, width) in stripes)
        {
            float right = head - behind * height,
                left = right - width * height;
            outline.AddPoly([new(left, bounds.Bottom), new(left + slant, bounds.Top), new(right + slant, bounds.Top), new(right, bounds.Bottom)]);
        }
        using var path = outline.Detach();
        painter.Canvas.Save();
        painter.Canvas.ClipPath(path, antialias: true);
        picture.Draw(painter, bounds, painter.PicturePaint(light, glow: true));
        painter.Canvas.Restore();
    }

    void Run()
    {
        if (IsInteractableInTree && ShouldShine())
            Tweens.Value(0, 1, Seconds, part => progress = part, this).Ease(Ease.InOutSine);
    }
}
