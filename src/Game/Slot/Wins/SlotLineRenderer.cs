/*
 * Builds the path of one payline from its cells once, then reveals, pulses and wipes it by moving
 * a clip rectangle over it. LineFlashing and LineBurn both go through Show, which restarts the
 * clock; OnUpdate advances age and switches the line off at endAge, and Draw derives clip and
 * brightness from age alone.
 */
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;
using SkiaSharp;

namespace Hopreel.Game.Slot.Wins;

/// <summary>Draws a payline: a light that runs through its cells from left to right, and pulses while a win is shown.</summary>
public sealed class SlotLineRenderer : SceneObject
{
    /// <summary>Distance of the line's two ends from the middle.</summary>
    const float EndX = ReelGrid.Width / 2 + 16;

    const float RunTime = .28f,
        BurnTime = 1.1f,
        PulsesPerSecond = 1.4f,
        MinBrightness = .55f;

    static readonly SKColor[] colours =
    [
        new(0xff, 0xc8, 0x1c),
        new(0x2f, 0xd9, 0xc4),
        new(0xff, 0x7a, 0x3c),
        new(0xb0, 0x6a, 0xff),
        new(0xff, 0x5c, 0x8a),
        new(0x9a, 0xe0, 0x3a),
    ];

    readonly SKPath path;
    readonly SKColor colour;
    LineLook look = LineLooks.Solid;
    float age,
        endAge;

    /// <summary>
    /// The line needs at least one cell, because the first and last cells give the heights of the
    /// two ends. Y is negated because the grid counts upwards and the canvas downwards.
    /// </summary>
    public SlotLineRenderer(LineBehavior line, ReelGrid grid)
    {
        Name = $"Line {line.Number}";
        (Anchor, Active) = (Anchor.Fill, false);
        colour = ColourOf(line.Number);
        var cells = line.rayCasters.Select(cell => grid[cell.Reel, cell.Row]).ToArray();
        using var through = new SKPathBuilder();
        through.MoveTo(-EndX, -cells[0].Y);
        foreach (var cell in cells)
            through.LineTo(cell.X, -cell.Y);
        through.LineTo(EndX, -cells[^1].Y);
        path = through.Detach();
        line.LineFlashingEvent += LineFlashing;
    }

    /// <summary>The style of the line while a win is shown.</summary>
    public LineLook WinLook { private get; set; } = LineLooks.Solid;

    public static SKColor ColourOf(int number) => colours[(number - 1) % colours.Length];

    /// <summary>
    /// With an infinite end time the line stays until it is called with false. WinLook is read
    /// here, so a later change waits for the next call.
    /// </summary>
    public void LineFlashing(bool flashing) => Show(flashing, WinLook, float.PositiveInfinity);

    /// <summary>Shows once, for about a second, where the line is.</summary>
    public void LineBurn(float delay = 0)
    {
        Show(true, LineLooks.Dotted, BurnTime);
        // Must follow Show, which sets age to 0. While age is negative, the clip has no width and
        // nothing is visible.
        age = -delay;
    }

    protected override void OnUpdate()
    {
        age += App.Clock.Delta;
        if (age >= endAge)
            Active = false;
    }

    protected override void OnDestroy() => path.Dispose();

    protected override void Draw(Painter painter)
    {
        // The right edge of the clip follows run and the left edge follows gone. For a burn of 1.1
        // s, gone is 0 until .82 s, .5 at .96 s and 1 at the end; with an infinite endAge it stays
        // 0.
        float run = Math.Clamp(age / RunTime, 0, 1),
            gone = Math.Max(0, 1 + (age - endAge) / RunTime);
        // The cosine starts at its peak when the run ends, so brightness goes on from 1 without a
        // jump.
        float light = run < 1 ? 1 : MinBrightness + (1 - MinBrightness) * (1 + MathF.Cos((age - RunTime) * PulsesPerSecond * MathF.Tau)) / 2;
        painter.Clip(new(-EndX + 2 * EndX * gone, -Screen.CanvasHeight / 2, -EndX + 2 * EndX * run, Screen.CanvasHeight / 2), 0);
        look(painter, path, colour, light, age);
    }

    void Show(bool shown, LineLook how, float seconds)
    {
        (look, age, endAge) = (how, 0, seconds);
        Active = shown;
    }
}
