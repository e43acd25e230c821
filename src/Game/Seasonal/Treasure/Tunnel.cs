using SkiaSharp;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>Draws the way from one treasure to the next: a tunnel as far as the mole has dug, and a dotted line from there on.</summary>
sealed class Tunnel : SceneObject
{
    /// <summary>How far the grass is below the upper edge, the first treasure below the grass, and each other treasure below the one before.</summary>
    public const float Surface = 470, FirstBelow = 270, Pitch = 340;

    /// <summary>Distance of the treasures, and of the tunnel beside them, from the middle. Treasures lie to the right and to the left in turn.</summary>
    public const float TreasureAside = 280, WayAside = 64;

    const float Breadth = 150, NicheBreadth = 210, Outline = 16, Wall = 26, DotRadius = 8, DotGap = .11f, Smoothness = .08f;

    static readonly SKColor dots = new(0xff, 0xe2, 0xa8, 0x90);

    /// <summary>The tunnel is drawn several times in different colours, each time narrower than before.</summary>
    static readonly (SKColor Colour, float Narrower)[] coats = [(Styles.Brown, 0), (new(0x4f, 0x26, 0x1c), Outline), (new(0x7c, 0x47, 0x2e), Outline + Wall)];

    public Tunnel() => (Anchor, Pivot) = (Anchor.Fill, new(.5f, 1));

    /// <summary>How far the tunnel is dug, as the index of a treasure: 1.5 is halfway from the second treasure to the third, −1 is the grass.</summary>
    public float Dug { get; set; }

    /// <summary>Index of the last treasure that the way leads to.</summary>
    public int Last { get; set; }

    public static int SideOf(int place) => place % 2 == 0 ? 1 : -1;

    /// <summary>Where the way is at the index of a treasure, seen from the middle of the upper edge.</summary>
    public static Vector2 At(float place)
    {
        const float bend = .55f;
        int above = (int)MathF.Floor(place);
        Vector2 start = StopAt(above), end = StopAt(above + 1), down = new(0, (end.Y - start.Y) * bend);
        return Bezier.At(place - above, start, start + down, end - down, end);
    }

    protected override void Draw(Painter painter)
    {
        var seen = painter.Canvas.LocalClipBounds;
        float from = Math.Max(-1, PlaceAt(seen.Top) - 1), to = Math.Min(Last, PlaceAt(seen.Bottom) + 1), end = Math.Min(to, Dug);
        if (end > from) DrawDug(painter, from, end);
        for (float place = Math.Max(from, Dug + 2 * DotGap); place < to; place += DotGap)
            if (At(place) is var dot) painter.Canvas.DrawCircle(dot.X, -dot.Y, DotRadius, painter.Fill(dots));
    }

    static Vector2 StopAt(int place) => place < 0 ? new(0, -Surface) : new(SideOf(place) * WayAside, -Surface - FirstBelow - place * Pitch);

    static float PlaceAt(float y) => (y - Surface - FirstBelow) / Pitch;

    void DrawDug(Painter painter, float from, float to)
    {
        using SKPathBuilder way = new(), niches = new();
        for (float place = from; ; place = Math.Min(to, place + Smoothness))
        {
            var point = At(place);
            if (place == from) way.MoveTo(point.X, -point.Y);
            else way.LineTo(point.X, -point.Y);
            if (place == to) break;
        }
        for (int place = Math.Max(0, (int)MathF.Ceiling(from)); place <= to; place++)
        {
            var stop = StopAt(place);
            niches.MoveTo(stop.X, -stop.Y);
            niches.LineTo(SideOf(place) * TreasureAside, -stop.Y);
        }
        using SKPath wayDown = way.Detach(), aside = niches.Detach();
        foreach (var (colour, narrower) in coats)
        {
            var paint = painter.Fill(colour);
            (paint.Style, paint.StrokeCap, paint.StrokeJoin) = (SKPaintStyle.Stroke, SKStrokeCap.Round, SKStrokeJoin.Round);
            paint.StrokeWidth = Breadth + Outline - narrower;
            painter.Canvas.DrawPath(wayDown, paint);
            paint.StrokeWidth = NicheBreadth + Outline - narrower;
            painter.Canvas.DrawPath(aside, paint);
        }
    }
}
