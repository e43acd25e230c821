using System.Diagnostics;
using SkiaSharp;

namespace Hopreel.Game.Developer;

/// <summary>
/// Shows the frame rate, and a bar for the duration of each of the latest frames: green at about 60 frames a second, yellow if slower, red if slower
/// than 24 frames a second. Measured in real time, because the game's clock advances in even steps.
/// </summary>
public sealed class FpsCounterC : SceneObject
{
    const double updateInterval = .5,
        MaxGreenSeconds = 1 / 55.0,
        MaxYellowSeconds = 1 / 24.0;
    const float BarWidth = 3,
        TextWidth = 266;

    static readonly SKColor green = new(0x7f, 0xe0, 0x6a),
        yellow = new(0xff, 0xc9, 0x3c),
        red = new(0xff, 0x66, 0x5a);

    readonly Label text = new("FPS", Styles.Number with { Size = 28 })
    {
        Anchor = Anchor.Left,
        Pivot = new(0, .5f),
        Width = TextWidth,
        Height = 40,
        Align = Anchor.Left,
    };
    readonly double[] frameSeconds = new double[80];
    double drawnAt,
        sum,
        worst;
    int count,
        next;

    public FpsCounterC()
    {
        (Width, Height) = (TextWidth + frameSeconds.Length * BarWidth, 44);
        Add(text);
    }

    /// <summary>Counts a frame that is rendered at the given time, in seconds.</summary>
    public void Count(double now)
    {
        double length = now - drawnAt;
        bool isFirst = drawnAt == 0;
        drawnAt = now;
        if (isFirst)
            return;
        frameSeconds[next++ % frameSeconds.Length] = length;
        (sum, worst, count) = (sum + length, Math.Max(worst, length), count + 1);
        if (sum < updateInterval)
            return;
        text.Text = FormattableString.Invariant($"FPS - {count / sum:f2}  {worst * 1000:f0} ms");
        (sum, worst, count) = (0, 0, 0);
    }

    protected override void OnDisable() => drawnAt = 0;

    protected override void Draw(Painter painter)
    {
        Count(Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency);
        var bounds = Bounds;
        for (int i = 0; i < frameSeconds.Length; i++)
        {
            double length = frameSeconds[(next + i) % frameSeconds.Length];
            float height = (float)Math.Min(length / MaxYellowSeconds, 1) * bounds.Height,
                x = bounds.Left + TextWidth + i * BarWidth;
            var colour =
                length <= MaxGreenSeconds ? green
                : length <= MaxYellowSeconds ? yellow
                : red;
            painter.Canvas.DrawRect(SKRect.Create(x, bounds.Bottom - height, BarWidth - 1, height), painter.Fill(colour));
        }
    }
}
