using SkiaSharp;

namespace Hopreel.Common.Ui.Effects;

/// <summary>
/// The rainbow over the map. It is visible while the timed effect "rainbow" brings the player luck at the slot machine. It grows from left to right, and
/// disappears in the same direction.
/// </summary>
public sealed class Rainbow(float radius) : SceneObject
{
    const float BandWidth = 17,
        SpanSeconds = 1.8f;
    const byte Strength = 0x98;

    static readonly SKColor[] bands =
    [
        new(0xff, 0x5f, 0x6b),
        new(0xff, 0xa2, 0x3f),
        new(0xff, 0xe2, 0x5c),
        new(0x7d, 0xe0, 0x6c),
        new(0x5a, 0xc4, 0xff),
        new(0xa4, 0x78, 0xff),
    ];

    float from,
        to;

    protected override void OnUpdate()
    {
        float step = App.Clock.Delta / SpanSeconds;
        if (GameController.Instance.TimedRainbow.IsRunning)
            (from, to) = (0, Math.Min(1, to + step));
        else if (from < to)
            from = Math.Min(to, from + step);
        else
            from = to = 0;
    }

    protected override void Draw(Painter painter)
    {
        if (from >= to)
            return;
        for (int i = 0; i < bands.Length; i++)
        {
            float reach = radius - i * BandWidth;
            var paint = painter.Fill(bands[i].WithAlpha(Strength));
            // Each line is a little wider than its band. Otherwise the sky would show between two bands.
            (paint.Style, paint.StrokeWidth, paint.StrokeCap) = (SKPaintStyle.Stroke, BandWidth + 1, SKStrokeCap.Butt);
            painter.Canvas.DrawArc(new(-reach, -reach, reach, reach), 180 + 180 * from, 180 * (to - from), useCenter: false, paint);
        }
    }
}
