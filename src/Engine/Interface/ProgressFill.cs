using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>
/// The filled part of a progress bar. Its right end is round at any fill amount, because the picture is never squeezed: at a small fill amount,
/// the picture is partly hidden beyond the left end of the bar.
/// </summary>
public class ProgressFill(string picture) : Image(picture)
{
    protected override void Draw(Painter painter)
    {
        if (Picture == null || FillAmount <= 0)
            return;
        int lookHash = HashCode.Combine(Picture.LookHash, Size, Pivot, Tint, FillAmount);
        painter.DrawCached(this, lookHash, static (fill, painter) => fill.DrawPart(painter), SKBlendMode.SrcOver);
    }

    void DrawPart(Painter painter)
    {
        var place = Bounds;
        float length = place.Width * Math.Min(FillAmount, 1),
            least = Math.Min(place.Height * 1.25f, place.Width);
        painter.Canvas.Save();
        painter.Clip(place, place.Height / 2);
        Picture!.Draw(painter, SKRect.Create(place.Left + Math.Min(0, length - least), place.Top, Math.Max(length, least), place.Height), Tint);
        painter.Canvas.Restore();
    }
}
