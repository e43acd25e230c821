using SkiaSharp;

namespace Hopreel.Engine.Drawing;

// Drawing an SVG file takes long, so its pixels are kept in three places. Each asks the next one only for what it does not have:
//
//     BitmapCache     each object exactly as it is in the window, until it changes. Only without a graphics card.
//     Picture         the picture in about the size in which it is shown, for all objects that show it
//     SvgImageCache   the same images as files, for later starts of the game. Draws the SVG file if there is none.

/// <summary>
/// A picture of the game's art, or a downloaded one. Art is stored as SVG: it is drawn into an image of about the size in which it is shown,
/// and drawn again if it is later shown clearly larger, or the window's size changes. For all sizes in between, the image is scaled.
/// </summary>
public sealed class Picture : IDisposable
{
    // Number of image sizes from one size up to its double. Images are drawn only in these sizes, so that the disk cache often has them already.
    // With fewer sizes, pictures would look less sharp.
    const float SizesPerDoubling = 3;

    /// <summary>An image with fewer pixels than this for each pixel of the screen is drawn again in a larger size.</summary>
    const float MinSharpness = .95f;

    // Number of frames after which an enlarged picture gets a larger image. Not at once, because a popup is a little too large for a moment while it opens.
    const int MinZoomedFrames = 30;

    static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear);

    readonly ArtStore? art;
    readonly float left,
        top,
        right,
        bottom;
    readonly Lock gate = new();
    volatile ScaledImage? drawn;
    int zoomedFrom,
        zoomedLast,
        sharpening;

    /// <param name="slice">Widths of the borders that are not stretched with the picture: left, top, right, bottom. Empty for none.</param>
    /// <param name="art">Draws the images. Null for a downloaded picture, which already has its only image, and for a placeholder, which has none.</param>
    internal Picture(string name, float width, float height, float[] slice, ArtStore? art)
    {
        (Name, Width, Height) = (name, width, height);
        if (slice is [var l, var t, var r, var b])
            (left, top, right, bottom) = (l, t, r, b);
        this.art = art;
    }

    internal Picture(string name, SKImage image)
        : this(name, image.Width, image.Height, [], null) => drawn = new(image, 1, 1);

    /// <summary>An image of the picture. <c>Image</c> is null if the file could not be drawn.</summary>
    /// <param name="Scale">Pixels of the image per canvas unit of the picture's own size.</param>
    /// <param name="Stretch">The size in which the picture was shown when the image was drawn, in multiples of the picture's own size.</param>
    /// <param name="IsMapped">Whether the pixels are mapped from a cache file.</param>
    sealed record ScaledImage(SKImage? Image, float Scale, float Stretch, bool IsMapped = false) : IDisposable
    {
        ScaledImage? half;

        /// <summary>
        /// Returns the image to draw at a smaller scale. The image is halved until it is less than twice as large as needed, because a much larger one
        /// would look rough. Graphics cards can do this too (mipmaps), but then the game stops for a moment with each picture.
        /// </summary>
        public ScaledImage HalvedFor(float scale)
        {
            if (Image == null || Scale < scale * 2 || Math.Min(Image.Width, Image.Height) < 2)
                return this;
            return (half ??= Halve(Image)).HalvedFor(scale);
        }

        public void Dispose()
        {
            Image?.Dispose();
            half?.Dispose();
        }

        ScaledImage Halve(SKImage image)
        {
            using var smaller = new SKBitmap(image.Info.WithSize(image.Width / 2, image.Height / 2));
            using var pixels = smaller.PeekPixels();
            image.ScalePixels(pixels, smooth);
            smaller.SetImmutable();
            return new(SKImage.FromBitmap(smaller), Scale / 2, Stretch);
        }
    }

    public string Name { get; }

    /// <summary>In canvas units.</summary>
    public float Width { get; }

    /// <inheritdoc cref="Width"/>
    public float Height { get; }

    /// <summary>Whether the picture has borders that keep their width when it is stretched.</summary>
    public bool IsSliced => left + top + right + bottom > 0;

    /// <summary>A hash that differs from picture to picture, and changes when the image is drawn again.</summary>
    internal int LookHash => HashCode.Combine(this, drawn?.Image);

    internal static Picture Placeholder(string name) => new(name, 100, 100, [], null);

    public void Draw(Painter painter, SKRect place, SKColor tint) => Draw(painter, place, painter.PicturePaint(tint));

    public void Draw(Painter painter, SKRect place, SKPaint paint)
    {
        if (!(place.Width > 0 && place.Height > 0))
            return;
        var matrix = painter.Canvas.TotalMatrix;
        var (across, down) = (new Vector2(matrix.ScaleX, matrix.SkewY), new Vector2(matrix.SkewX, matrix.ScaleY));
        float pixels = Math.Max(across.Length(), down.Length());
        float stretch = IsSliced ? BorderScale(place) : Math.Max(place.Width / Width, place.Height / Height);
        float zoomed = stretch * pixels;
        // Leaves out the scale of the objects at first, so that a popup that grows while it opens gets images for its final size at once.
        float needed = stretch * painter.PixelsPerUnit;
        if (drawn == null || drawn.Scale < zoomed * MinSharpness && (painter.DrawsOnce || StaysZoomed()))
            needed = Math.Max(needed, zoomed);
        var picked = Pick(needed);
        painter.HasBlurredImages |= picked?.Scale < zoomed * MinSharpness;
        if (picked?.HalvedFor(zoomed) is not { Image: { } image, Scale: var scale })
            DrawPlaceholder(painter, place);
        else if (IsSliced)
            DrawSliced(painter.Canvas, image, scale, place, stretch, paint);
        else
            painter.Canvas.DrawImage(image, place, smooth, paint);
    }

    /// <summary>Draws the image for the given pixels per canvas unit in advance. Any thread may call this method.</summary>
    internal void Prepare(float scale) => ImageAt(scale);

    /// <summary>Draws the image again for the window's current size. Any thread may call this method.</summary>
    internal void RedrawForWindow()
    {
        if (art == null)
            return;
        lock (gate)
            if (drawn is { Image: not null, Stretch: var stretch })
                Redraw(art, stretch * art.PixelsPerUnit);
    }

    internal void Unload()
    {
        if (art == null)
            return;
        lock (gate)
        {
            if (drawn is { } image)
                art.DisposeLater(image);
            drawn = null;
        }
    }

    internal void ReleaseMappedPixels()
    {
        if (drawn is not { Image: { } image, IsMapped: true })
            return;
        using var pixels = image.PeekPixels();
        Memory.ReleaseMappedPages(pixels.GetPixels(), pixels.BytesSize);
    }

    /// <summary>Returns the image for the given pixels per canvas unit, for callers that draw it many times at once, such as particles.</summary>
    internal SKImage? ImageFor(float scale) => Pick(scale)?.HalvedFor(scale).Image;

    public void Dispose() => drawn?.Dispose();

    ScaledImage? Pick(float scale)
    {
        var present = drawn;
        if (art is not { DrawsInBackground: true } || present?.Image == null)
            return ImageAt(scale);
        // The current image is used until a worker thread has drawn a sharper one.
        if (present.Scale < scale * MinSharpness && Interlocked.Exchange(ref sharpening, 1) == 0)
            Sharpen(scale);
        return present;
    }

    void Sharpen(float scale) =>
        ThreadPool.QueueUserWorkItem(_ =>
        {
            ImageAt(scale);
            sharpening = 0;
        });

    ScaledImage? ImageAt(float scale)
    {
        if (art == null || drawn?.Scale >= scale * MinSharpness)
            return drawn;
        lock (gate)
            return drawn?.Scale >= scale * MinSharpness ? drawn : Redraw(art, scale);
    }

    ScaledImage Redraw(ArtStore art, float scale)
    {
        float step = MathF.Pow(2, MathF.Ceiling(MathF.Log2(scale * MinSharpness) * SizesPerDoubling) / SizesPerDoubling);
        step = Math.Min(step, ArtStore.MaxImageSide / Math.Max(Width, Height));
        var present = drawn;
        if (present?.Scale == step)
            return present;
        // Calculated before the image is drawn, because the window's size may change while it is drawn.
        float stretch = scale / art.PixelsPerUnit;
        var image = art.Draw(Name, (int)MathF.Ceiling(Width * step), (int)MathF.Ceiling(Height * step), out bool isMapped);
        // If drawing has failed, keeps the old image, but with the new scale, so that this size is not tried again.
        var next = new ScaledImage(image ?? present?.Image, step, stretch, isMapped);
        if (image != null && present != null)
            art.DisposeLater(present);
        return drawn = next;
    }

    bool StaysZoomed()
    {
        int frame = App.Clock.Frame;
        if (frame - zoomedLast > 1)
            zoomedFrom = frame;
        zoomedLast = frame;
        return frame - zoomedFrom >= MinZoomedFrames;
    }

    // Returns the scale of the borders: 1, or less if they would not fit. But a picture with borders only on the left and right is scaled
    // by its height, and one with borders only at the top and bottom by its width.
    float BorderScale(SKRect place)
    {
        if (left + right == 0)
            return place.Width / Width;
        if (top + bottom == 0)
            return place.Height / Height;
        return Math.Min(1, Math.Min(place.Width / (left + right), place.Height / (top + bottom)));
    }

    void DrawSliced(SKCanvas canvas, SKImage image, float scale, SKRect place, float border, SKPaint paint)
    {
        float scaleX = image.Width / Width,
            scaleY = image.Height / Height;
        var centre = new SKRectI((int)(left * scaleX), (int)(top * scaleY), image.Width - (int)(right * scaleX), image.Height - (int)(bottom * scaleY));
        float toUnits = border / scale;
        canvas.Save();
        canvas.Translate(place.Left, place.Top);
        canvas.Scale(toUnits);
        canvas.DrawImageNinePatch(image, centre, SKRect.Create(place.Width / toUnits, place.Height / toUnits), SKFilterMode.Linear, paint);
        canvas.Restore();
    }

    static void DrawPlaceholder(Painter painter, SKRect place)
    {
        painter.Canvas.DrawRect(place, painter.Fill(new SKColor(0x8a, 0x5c, 0xd6, 0x90)));
        painter.Canvas.DrawLine(place.Left, place.Top, place.Right, place.Bottom, painter.Fill(new SKColor(0xff, 0xf1, 0xda)));
        painter.Canvas.DrawLine(place.Left, place.Bottom, place.Right, place.Top, painter.Paint);
    }
}
