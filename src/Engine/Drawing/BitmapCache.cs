using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Keeps the pixels of objects that do not change from frame to frame. Used without a graphics card, where copying these pixels takes a tenth
/// of the time for scaling a picture or filling letters.
/// </summary>
sealed class BitmapCache : IDisposable
{
    /// <summary>Frames after which the pixels of an object that is no longer drawn are freed.</summary>
    const int MaxUnusedFrames = 60;

    /// <summary>Limit of the kept pixels. In a very large window, objects beyond it are drawn normally.</summary>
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
        var state = (canvas.TotalMatrix, HashCode.Combine(lookHash, painter.IsGrey, opacity));
        bool isUnchanged = entry.LastState == state;
        entry.LastState = state;
        // An object that was at rest until now is kept again at once, as it will probably rest again: large objects that sway slowly move in steps.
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

    /// <summary>Frees what is no longer needed. Call it after each frame.</summary>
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
        var (canvas, present, hadBlurredImages) = (painter.Canvas, painter.Opacity, painter.HasBlurredImages);
        var window = SKRect.Create(App.Screen.PixelWidth, App.Screen.PixelHeight);
        (painter.Opacity, painter.HasBlurredImages) = (opacity, false);
        // With an R-tree, the recorded picture knows the area that it really covers.
        painter.Canvas = recorder.BeginRecording(window, useRTree: true);
        painter.Canvas.SetMatrix(canvas.TotalMatrix);
        try
        {
            draw(drawn, painter);
        }
        finally
        {
            (painter.Canvas, painter.Opacity) = (canvas, present);
            using var picture = recorder.EndRecording();
            totalPixels -= entry.Pixels;
            entry.Draw(picture, SKRectI.Ceiling(SKRect.Intersect(picture.CullRect, window), outwards: true));
            totalPixels += entry.Pixels;
        }
        // Draw the object again in the next frame, as a sharper image is on its way.
        if (painter.HasBlurredImages)
            entry.LastState = default;
        painter.HasBlurredImages |= hadBlurredImages;
    }

    sealed class CachedBitmap
    {
        /// <summary>Width and height of the surface are rounded up to multiples of this, so that it still fits when the object has moved a little.</summary>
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
