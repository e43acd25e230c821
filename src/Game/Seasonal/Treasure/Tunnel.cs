using SkiaSharp;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>Draws the way from one treasure to the next: a tunnel as far as the mole has dug, and a dotted line from there on.</summary>
sealed class Tunnel : SceneObject
{
    /// <summary>Distance from the upper edge down to the grass.</summary>
    public const float Surface = 470;

    /// <summary>Distance from the grass down to the first treasure.</summary>
    public const float FirstTreasureDepth = 270;

    /// <summary>Distance from each treasure down to the next one.</summary>
    public const float Pitch = 340;

    /// <summary>Horizontal distance of each treasure from the middle. Treasures lie to the right and to the left in turn.</summary>
    public const float TreasureDistance = 280;

    /// <summary>Horizontal distance of the tunnel from the middle, at the height of each treasure.</summary>
    public const float TunnelDistance = 64;

    const float TunnelWidth = 150,
        NicheWidth = 210,
        Outline = 16,
        Wall = 26,
        DotRadius = 8,
        DotGap = .11f,
        Smoothness = .08f;

    static readonly SKColor dots = new(0xff, 0xe2, 0xa8, 0x90);

    /// <summary>The tunnel is drawn several times in different colours, each time narrower than before.</summary>
    static readonly (SKColor Colour, float Narrower)[] layers = [(Styles.Brown, 0), (new(0x4f, 0x26, 0x1c), Outline), (new(0x7c, 0x47, 0x2e), Outline + Wall)];

    public Tunnel() => (Anchor, Pivot) = (Anchor.Fill, new(.5f, 1));

    /// <summary>How far the tunnel is dug, as the index of a treasure: 1.5 is halfway from the second treasure to the third, −1 is the grass.</summary>
    public float DugTo { get; set; }

    /// <summary>Index of the last treasure that the way leads to.</summary>
    public int LastIndex { get; set; }

    public static int SideOf(int index) => index % 2 == 0 ? 1 : -1;

    /// <summary>
    /// Returns the point that the way reaches at this index of a treasure, relative to the middle of the upper edge. 1.5 is halfway from the second
    /// treasure to the third.
    /// </summary>
    public static Vector2 GetPoint(float index)
    {
        const float bend = .55f;
        int above = (int)MathF.Floor(index);
        Vector2 start = GetTreasurePoint(above),
            end = GetTreasurePoint(above + 1),
            down = new(0, (end.Y - start.Y) * bend);
        return Bezier.PointAt(index - above, start, start + down, end - down, end);
    }

    protected override void Draw(Painter painter)
    {
        var seen = painter.Canvas.LocalClipBounds;
        float from = Math.Max(-1, GetIndexAt(seen.Top) - 1),
            to = Math.Min(LastIndex, GetIndexAt(seen.Bottom) + 1),
            end = Math.Min(to, DugTo);
        if (end > from)
            DrawDug(painter, from, end);
        for (float index = Math.Max(from, DugTo + 2 * DotGap); index < to; index += DotGap)
        {
            var dot = GetPoint(index);
            painter.Canvas.DrawCircle(dot.X, -dot.Y, DotRadius, painter.Fill(dots));
        }
    }

    static Vector2 GetTreasurePoint(int index) =>
        index < 0 ? new(0, -Surface) : new(SideOf(index) * TunnelDistance, -Surface - FirstTreasureDepth - index * Pitch);

    static float GetIndexAt(float y) => (y - Surface - FirstTreasureDepth) / Pitch;

    void DrawDug(Painter painter, float from, float to)
    {
        using SKPathBuilder way = new(),
            niches = new();
        for (float index = from; ; index = Math.Min(to, index + Smoothness))
        {
            var point = GetPoint(index);
            if (index == from)
                way.MoveTo(point.X, -point.Y);
            else
                way.LineTo(point.X, -point.Y);
            if (index == to)
                break;
        }
        for (int index = Math.Max(0, (int)MathF.Ceiling(from)); index <= to; index++)
        {
            var stop = GetTreasurePoint(index);
            niches.MoveTo(stop.X, -stop.Y);
            niches.LineTo(SideOf(index) * TreasureDistance, -stop.Y);
        }
        using SKPath wayDown = way.Detach(),
            aside = niches.Detach();
        foreach (var (colour, narrower) in layers)
        {
            var paint = painter.Fill(colour);
            (paint.Style, paint.StrokeCap, paint.StrokeJoin) = (SKPaintStyle.Stroke, SKStrokeCap.Round, SKStrokeJoin.Round);
            paint.StrokeWidth = TunnelWidth + Outline - narrower;
            painter.Canvas.DrawPath(wayDown, paint);
            paint.StrokeWidth = NicheWidth + Outline - narrower;
            painter.Canvas.DrawPath(aside, paint);
        }
    }
}
