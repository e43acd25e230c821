using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>Passed to objects when they draw: the canvas, the opacity that they inherit from their parents, and ready-made paints.</summary>
public sealed class Painter
{
    // The largest number of tints that are cached.
    const int MaxTints = 500;

    // Each row gives one channel of the new colour: the shares of the old red, green, blue and alpha that it consists of, and a constant.
    // csharpier-ignore
    static readonly float[] greyMatrix =
    [
        .31f, .42f, .09f, 0, .1f,
        .26f, .47f, .09f, 0, .1f,
        .26f, .42f, .16f, 0, .12f,
        0, 0, 0, 1, 0,
    ];

    // csharpier-ignore
    static readonly float[] brightMatrix =
    [
        1.15f, 0, 0, 0, 0,
        0, 1.15f, 0, 0, 0,
        0, 0, 1.15f, 0, 0,
        0, 0, 0, 1, 0,
    ];

    readonly SKRoundRect rounded = new();

    // Leaves out anti-aliasing, because the edges of pictures are transparent or hidden. Smoothing them would take a tenth of the drawing time
    // on the processor, and more shader programs on a graphics card.
    readonly SKPaint picturePaint = new();

    readonly Dictionary<(SKColor, bool IsBright), SKColorFilter> tints = [];
    readonly SKColorFilter greyFilter = SKColorFilter.CreateColorMatrix(greyMatrix),
        brightFilter = SKColorFilter.CreateColorMatrix(brightMatrix);

    bool usesBitmapCache;

    public SKCanvas Canvas { get; internal set; } = null!;

    public float Opacity { get; set; }

    /// <summary>Whether the current object and its children are drawn grey, as a disabled button is.</summary>
    public bool IsGrey { get; set; }

    /// <summary>Whether the current object and its children are drawn a little brighter, as a pressed button is.</summary>
    public bool IsBright { get; set; }

    /// <summary>Pixels per canvas unit, without the scale of the objects.</summary>
    public float PixelsPerUnit { get; private set; }

    /// <summary>Whether this painter makes a single picture, such as a photograph. Enlarged objects then get sharper images without the usual delay.</summary>
    public bool DrawsOnce { get; init; }

    /// <summary>Whether an image in the current frame is too small and so looks blurred. Usually, a worker thread is already drawing a sharper one.</summary>
    public bool HasBlurredImages { get; internal set; }

    /// <summary>Keeps the pixels of objects that do not change from frame to frame. Null for a painter that draws only once.</summary>
    internal BitmapCache? BitmapCache { get; init; }

    /// <summary>The paint that <see cref="Fill"/> and <see cref="FillAndStroke"/> set up and return. Each call changes it.</summary>
    public SKPaint Paint { get; } = new() { IsAntialias = true };

    /// <summary>Returns a paint that fills shapes with the given colour in the current opacity.</summary>
    public SKPaint Fill(SKColor colour)
    {
        Paint.Style = SKPaintStyle.Fill;
        Paint.Shader = null;
        Paint.ColorFilter = IsGrey ? greyFilter : TintFilter(SKColors.White);
        Paint.MaskFilter = null;
        Paint.Color = ApplyOpacity(colour);
        return Paint;
    }

    /// <summary>Like <see cref="Fill"/>, but also draws a rounded line along the edge of the shape. Half of its thickness lies outside the shape.</summary>
    public SKPaint FillAndStroke(SKColor colour, float thickness)
    {
        var paint = Fill(colour);
        if (thickness <= 0)
            return paint;
        paint.Style = SKPaintStyle.StrokeAndFill;
        paint.StrokeWidth = thickness;
        paint.StrokeJoin = SKStrokeJoin.Round;
        return paint;
    }

    /// <summary>Returns a paint that multiplies a picture's colours by the tint or, if <see cref="IsGrey"/> is set, makes the picture grey.</summary>
    public SKPaint PicturePaint(SKColor tint, bool glow = false)
    {
        picturePaint.Color = ApplyOpacity(SKColors.White.WithAlpha(tint.Alpha));
        picturePaint.ColorFilter = IsGrey ? greyFilter : TintFilter(tint.WithAlpha(255));
        picturePaint.BlendMode = glow ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        return picturePaint;
    }

    public SKColor ApplyOpacity(SKColor colour) => Opacity >= 1 ? colour : colour.WithAlpha((byte)(colour.Alpha * Opacity + .5f));

    public void Clip(SKRect bounds, float radius)
    {
        if (radius <= 0)
        {
            Canvas.ClipRect(bounds);
            return;
        }
        rounded.SetRect(bounds, radius, radius);
        Canvas.ClipRoundRect(rounded, SKClipOperation.Intersect, antialias: true);
    }

    /// <summary>
    /// Draws an object that often stays the same for several frames. Without a graphics card, its pixels are then kept and copied, which is faster.
    /// </summary>
    /// <param name="lookHash">A hash of all that changes the object's look, except its place and its opacity.</param>
    /// <param name="singlePictureBlend">
    /// The blend mode of an object that consists of a single picture. The kept pixels of such an object can be copied in any opacity.
    /// Null for an object of several parts. Its pixels are drawn again when the opacity changes, because overlapping parts fade one by one.
    /// </param>
    public void DrawCached<T>(T drawn, int lookHash, Action<T, Painter> draw, SKBlendMode? singlePictureBlend = null)
        where T : class
    {
        if (usesBitmapCache)
            BitmapCache!.Draw(this, drawn, lookHash, draw, singlePictureBlend);
        else
            draw(drawn, this);
    }

    internal static SKColor Multiply(SKColor colour, SKColor tint)
    {
        if (tint == SKColors.White)
            return colour;
        return new(Product(colour.Red, tint.Red), Product(colour.Green, tint.Green), Product(colour.Blue, tint.Blue), Product(colour.Alpha, tint.Alpha));

        static byte Product(byte one, byte other) => (byte)(one * other / 255);
    }

    SKColorFilter? TintFilter(SKColor tint)
    {
        if (tint == SKColors.White)
            return IsBright ? brightFilter : null;
        if (tints.TryGetValue((tint, IsBright), out var filter))
            return filter;
        // Empties the full cache, because a colour that changes in every frame adds a filter each time.
        if (tints.Count == MaxTints)
            tints.Clear();
        filter = SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
        return tints[(tint, IsBright)] = IsBright ? SKColorFilter.CreateCompose(brightFilter, filter) : filter;
    }

    /// <summary>Without a graphics card, rounds a position to quarters of a pixel. See <see cref="SceneObject.SnapsToQuarterPixels"/>.</summary>
    internal Vector2 SnapPosition(Vector2 place)
    {
        float steps = PixelsPerUnit * 4;
        return usesBitmapCache ? Vector2.Round(place * steps) / steps : place;
    }

    internal void Begin(SKCanvas canvas, float pixelsPerUnit)
    {
        // Uses the cache only if the processor draws, which is the case without a context. A graphics card draws an object as fast as it copies one.
        usesBitmapCache = BitmapCache != null && canvas.Context == null;
        Canvas = canvas;
        PixelsPerUnit = pixelsPerUnit;
        Opacity = 1;
        IsGrey = IsBright = HasBlurredImages = false;
    }
}
