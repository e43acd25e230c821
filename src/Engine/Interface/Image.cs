using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>The direction in which an image is filled while its fill amount is below 1.</summary>
public enum Fill
{
    Whole,
    ToRight,
    ToLeft,
    ToTop,
    ToBottom,
    Clockwise,
    CounterClockwise,
}

/// <summary>Shows a picture, stretched to the object's rectangle. The initial size is that of the picture.</summary>
public class Image : SceneObject
{
    public Image(string picture)
        : this(App.Art.Get(picture)) { }

    public Image(Picture? picture = null)
        : base(picture?.Name)
    {
        Picture = picture;
        SetNativeSize();
    }

    /// <summary>The picture to show; null for none.</summary>
    public Picture? Picture { get; set; }

    /// <summary>The colour by which the picture's colours are multiplied. White changes nothing.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>Whether the picture keeps its proportions within the rectangle.</summary>
    public bool KeepAspect { get; set; }

    /// <summary>Whether the picture's colours are added to those behind it, like light.</summary>
    public bool Glow { get; set; }

    public Fill Fill { get; set; }

    /// <summary>
    /// How much of the picture is visible, from 0 to 1. A plain image also needs a direction in <see cref="Fill"/> for this. Clockwise and
    /// counterclockwise, the visible part starts at the top.
    /// </summary>
    public float FillAmount { get; set; } = 1;

    public void SetNativeSize()
    {
        if (Picture != null)
            (Width, Height) = (Picture.Width, Picture.Height);
    }

    protected override void Draw(Painter painter)
    {
        if (Picture == null)
            return;
        int lookHash = HashCode.Combine(Picture.LookHash, Size, Pivot, Tint, KeepAspect, Fill, FillAmount);
        painter.DrawCached(this, lookHash, static (image, painter) => image.DrawPicture(painter), Glow ? SKBlendMode.Plus : SKBlendMode.SrcOver);
    }

    void DrawPicture(Painter painter)
    {
        if (Picture == null)
            return;
        var place = KeepAspect ? Bounds.AspectFit(new(Picture.Width, Picture.Height)) : Bounds;
        var paint = painter.PicturePaint(Tint, Glow);
        if (Fill == Fill.Whole || FillAmount >= 1)
        {
            Picture.Draw(painter, place, paint);
            return;
        }
        if (FillAmount <= 0)
            return;
        painter.Canvas.Save();
        ClipToFill(painter.Canvas, place);
        Picture.Draw(painter, place, paint);
        painter.Canvas.Restore();
    }

    void ClipToFill(SKCanvas canvas, SKRect place)
    {
        if (Fill is Fill.Clockwise or Fill.CounterClockwise)
        {
            float reach = place.Width + place.Height;
            var round = SKRect.Create(place.MidX - reach, place.MidY - reach, reach * 2, reach * 2);
            using var outline = new SKPathBuilder();
            outline.MoveTo(place.MidX, place.MidY);
            outline.ArcTo(round, -90, 360 * FillAmount * (Fill == Fill.Clockwise ? 1 : -1), forceMoveTo: false);
            outline.Close();
            using var wedge = outline.Detach();
            canvas.ClipPath(wedge, antialias: true);
            return;
        }
        if (Fill == Fill.ToRight)
            place.Right = place.Left + place.Width * FillAmount;
        if (Fill == Fill.ToLeft)
            place.Left = place.Right - place.Width * FillAmount;
        if (Fill == Fill.ToTop)
            place.Top = place.Bottom - place.Height * FillAmount;
        if (Fill == Fill.ToBottom)
            place.Bottom = place.Top + place.Height * FillAmount;
        canvas.ClipRect(place, antialias: true);
    }
}
