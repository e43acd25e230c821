using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using SkiaSharp;

namespace Hopreel.Game.Slot.Wins;

/// <summary>A payline as it is seen: light that runs through its cells from side to side, and pulses while its win is shown.</summary>
public sealed class SlotLineRenderer : SceneObject
{
    /// <summary>Where lines begin and end, from the middle.</summary>
    const float Side = 424;

    const float RunTime = .28f, BurnTime = 1.1f, PulsesPerSecond = 1.4f, Dimmest = .55f;

    static readonly SKColor[] colours =
        [new(0xff, 0xc8, 0x1c), new(0x2f, 0xd9, 0xc4), new(0xff, 0x7a, 0x3c), new(0xb0, 0x6a, 0xff), new(0xff, 0x5c, 0x8a), new(0x9a, 0xe0, 0x3a)];

    readonly SKPath path;
    readonly SKColor colour;
    float age, end;

    public SlotLineRenderer(LineBehavior line)
    {
        Name = $"Line {line.Number}";
        (Anchor, Active) = (Anchor.Fill, false);
        colour = colours[(line.Number - 1) % colours.Length];
        var cells = line.rayCasters.Select(cell => SlotCabinet.Cell(cell.Reel, cell.Row)).ToArray();
        using var through = new SKPathBuilder();
        through.MoveTo(-Side, -cells[0].Y);
        foreach (var cell in cells) through.LineTo(cell.X, -cell.Y);
        through.LineTo(Side, -cells[^1].Y);
        path = through.Detach();
        line.LineFlashingEvent += LineFlashing;
    }

    public void LineFlashing(bool flashing) => Show(flashing, float.PositiveInfinity);

    /// <summary>Shows once where the line runs.</summary>
    public void LineBurn() => Show(true, BurnTime);

    protected override void OnUpdate()
    {
        age += App.Clock.Delta;
        if (age >= end) Active = false;
    }

    protected override void OnDestroy() => path.Dispose();

    protected override void Draw(Painter painter)
    {
        float run = Math.Min(1, age / RunTime), gone = Math.Max(0, 1 + (age - end) / RunTime);
        float light = run < 1 ? 1 : Dimmest + (1 - Dimmest) * (1 + MathF.Cos((age - RunTime) * PulsesPerSecond * MathF.Tau)) / 2;
        painter.Clip(new(-Side + 2 * Side * gone, -Screen.CanvasHeight / 2, -Side + 2 * Side * run, Screen.CanvasHeight / 2), 0);
        Stroke(painter, colour.WithAlpha((byte)(70 * light)), 54);
        Stroke(painter, colour.WithAlpha((byte)(110 * light)), 36);
        Stroke(painter, Styles.Brown, 24);
        Stroke(painter, colour, 14);
        Stroke(painter, SKColors.White.WithAlpha((byte)(255 * light)), 6);
    }

    void Show(bool shown, float seconds)
    {
        (age, end) = (0, seconds);
        Active = shown;
    }

    void Stroke(Painter painter, SKColor with, float width)
    {
        var paint = painter.Fill(with);
        (paint.Style, paint.StrokeWidth, paint.StrokeJoin) = (SKPaintStyle.Stroke, width, SKStrokeJoin.Round);
        painter.Canvas.DrawPath(path, paint);
    }
}
