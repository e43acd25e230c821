using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Keeps the pixels of objects that do not change from frame to frame. Used only without a graphics card: there, copying these pixels takes a
/// tenth of the time that scaling a picture or filling letters takes.
/// </summary>
sealed class BitmapCache : IDisposable
{
    /// <summary>Number of frames between two clean-ups, which free the pixels of objects that have not been drawn for longer than this.</summary>
    const int MaxUnusedFrames = 60;

    /// <summary>How many pixels may be kept. Above this limit, as in a very large window, further objects are drawn without the cache.</summary>
    const int MaxPixels = 8_000_000;

    readonly Dictionary<object, CachedBitmap> bitmaps = [];
    readonly SKPictureRecorder recorder = new();
    readonly SKPaint copyPaint = new();
    int frame,
        totalPixels;

    /// <inheritdoc cref="Painter.DrawCached"/>
    public void Draw<T>(Painter painter, T drawn, int lookHash, Action<T, Painter> draw, SKBlendMode? singlePictureBlend)
        where T : class
    {
        if (!bitmaps.TryGetValue(drawn, out var entry))
            bitmaps[drawn] = entry = new();
        entry.LastFrame = frame;
        var canvas = painter.Canvas;
        float opacity = singlePictureBlend == null ? painter.Opacity : 1;
        var state = (canvas.TotalMatrix, HashCode.Combine(lookHash, painter.IsGrey, painter.IsBright, opacity));
        bool isUnchanged = entry.LastState == state;
        entry.LastState = state;
        // Draws an object without the cache if it has changed in two frames in a row, or if the cache is full. After a single change, the object's pixels are
        // kept again at once, because it will probably stay the same for some frames: large objects that sway slowly move in steps.
        if (!isUnchanged && !entry.WasUnchanged || entry.Pixels == 0 && totalPixels > MaxPixels)
        {
            Free(entry);
            draw(drawn, painter);
            return;
        }
        if (!isUnchanged || entry.Image == null)
            Redraw(entry, painter, drawn, draw, opacity);
        entry.WasUnchanged = isUnchanged;
        if (entry.Image == null)
            return;
        copyPaint.Color = singlePictureBlend == null ? SKColors.White : painter.ApplyOpacity(SKColors.White);
        copyPaint.BlendMode = singlePictureBlend ?? SKBlendMode.SrcOver;
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawImage(entry.Image, entry.Place.Left, entry.Place.Top, SKSamplingOptions.Default, copyPaint);
        canvas.Restore();
    }

    /// <summary>Frees the pixels of objects that are no longer drawn. Call this method after each frame.</summary>
    public void FreeUnused()
    {
        if (++frame % MaxUnusedFrames != 0)
            return;
        foreach (var (drawn, entry) in bitmaps)
        {
            if (frame - entry.LastFrame <= MaxUnusedFrames)
                continue;
            Free(entry);
            bitmaps.Remove(drawn);
        }
    }

    public void Dispose()
    {
        foreach (var bitmap in bitmaps.Values)
            bitmap.Free();
        recorder.Dispose();
        copyPaint.Dispose();
    }

    void Free(CachedBitmap entry)
    {
        totalPixels -= entry.Pixels;
        entry.Free();
    }

    void Redraw<T>(CachedBitmap entry, Painter painter, T drawn, Action<T, Painter> draw, float opacity)
    {
        var (canvas, previousOpacity, hadBlurredImages) = (painter.Canvas, painter.Opacity, painter.HasBlurredImages);
        var window = SKRect.Create(App.Screen.PixelWidth, App.Screen.PixelHeight);
        (painter.Opacity, painter.HasBlurredImages) = (opacity, false);
        // Uses an R-tree, because only then the CullRect of the recorded picture is the area that the object really covers.
        painter.Canvas = recorder.BeginRecording(window, useRTree: true);
        painter.Canvas.SetMatrix(canvas.TotalMatrix);
        try
        {
            draw(drawn, painter);
        }
        finally
        {
            (painter.Canvas, painter.Opacity) = (canvas, previousOpacity);
            using var picture = recorder.EndRecording();
            totalPixels -= entry.Pixels;
            entry.Draw(picture, SKRectI.Ceiling(SKRect.Intersect(picture.CullRect, window), outwards: true));
            totalPixels += entry.Pixels;
        }
        // Makes the next frame draw the object again, because a sharper image is being made.
        if (painter.HasBlurredImages)
            entry.LastState = default;
        painter.HasBlurredImages |= hadBlurredImages;
    }

    sealed class CachedBitmap
    {
        /// <summary>Width and height of the surface are multiples of this, so that the same surface still fits after the object has moved a little.</summary>
        const int SizeStep = 16;

        SKSurface? surface;

        /// <summary>The place and the look of the object when it was last drawn.</summary>
        public (SKMatrix Place, int Look) LastState { get; set; }

        /// <summary>Number of the frame in which the object was last drawn.</summary>
        public int LastFrame { get; set; }

        /// <summary>Whether the object was unchanged when it was last drawn.</summary>
        public bool WasUnchanged { get; set; }

        public SKImage? Image { get; private set; }

        /// <summary>Number of pixels of the surface; 0 if there is none.</summary>
        public int Pixels { get; private set; }

        /// <summary>The part of the window that the image covers, in pixels.</summary>
        public SKRectI Place { get; private set; }

        public void Draw(SKPicture picture, SKRectI place)
        {
            Image?.Dispose();
            Image = null;
            Place = place;
            if (place.IsEmpty)
                return;
            var info = new SKImageInfo(
                (place.Width + SizeStep - 1) / SizeStep * SizeStep,
                (place.Height + SizeStep - 1) / SizeStep * SizeStep,
                SvgImageCache.PixelFormat,
                SKAlphaType.Premul
            );
            if (surface?.Canvas.DeviceClipBounds.Size != info.Size)
            {
                surface?.Dispose();
                surface = SKSurface.Create(info);
                Pixels = info.Width * info.Height;
            }
            surface.Canvas.Clear();
            surface.Canvas.DrawPicture(picture, -place.Left, -place.Top);
            Image = surface.Snapshot();
        }

        public void Free()
        {
            Image?.Dispose();
            surface?.Dispose();
            (Image, surface, Pixels) = (null, null, 0);
        }
    }
}
