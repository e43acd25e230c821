using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Keeps the pixels of objects that do not change from frame to frame. Used without a graphics card, where copying these pixels takes a tenth
/// of the time for scaling a picture or filling letters.
/// </summary>
sealed class Stills : IDisposable
{
    /// <summary>Frames after which the pixels of an object that is no longer drawn are freed.</summary>
    const int Patience = 60;

    /// <summary>Limit of the kept pixels. In a very large window, objects beyond it are drawn normally.</summary>
    const int Most = 8_000_000;

    readonly Dictionary<object, Still> stills = [];
    readonly SKPictureRecorder recorder = new();
    readonly SKPaint copying = new();
    int drawing, kept;

    /// <inheritdoc cref="Painter.DrawStill"/>
    public void Draw<T>(Painter painter, T drawn, int look, Action<T, Painter> draw, SKBlendMode? single) where T : class
    {
        if (!stills.TryGetValue(drawn, out var still)) stills[drawn] = still = new();
        still.SeenAt = drawing;
        var canvas = painter.Canvas;
        float opacity = single == null ? painter.Opacity : 1;
        var seen = (canvas.TotalMatrix, HashCode.Combine(look, painter.Grey, opacity));
        bool rests = still.Seen == seen;
        still.Seen = seen;
        // An object that was at rest until now is kept again at once, as it will probably rest again: large objects that sway slowly move in steps.
        if (!rests && !still.HasRested || still.Pixels == 0 && kept > Most)
        {
            LetGo(still);
            draw(drawn, painter);
            return;
        }
        if (!rests || still.Image == null) Keep(still, painter, drawn, draw, opacity);
        still.HasRested = rests;
        if (still.Image == null) return;
        copying.Color = single == null ? SKColors.White : painter.Fade(SKColors.White);
        copying.BlendMode = single ?? SKBlendMode.SrcOver;
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawImage(still.Image, still.Place.Left, still.Place.Top, SKSamplingOptions.Default, copying);
        canvas.Restore();
    }

    /// <summary>Frees what is no longer needed. Call it after each frame.</summary>
    public void Tidy()
    {
        if (++drawing % Patience != 0) return;
        foreach (var (drawn, still) in stills)
        {
            if (drawing - still.SeenAt <= Patience) continue;
            LetGo(still);
            stills.Remove(drawn);
        }
    }

    public void Dispose()
    {
        foreach (var still in stills.Values) still.LetGo();
        recorder.Dispose();
        copying.Dispose();
    }

    void LetGo(Still still)
    {
        kept -= still.Pixels;
        still.LetGo();
    }

    void Keep<T>(Still still, Painter painter, T drawn, Action<T, Painter> draw, float opacity)
    {
        var (canvas, present, isSoft) = (painter.Canvas, painter.Opacity, painter.IsSoft);
        var window = SKRect.Create(App.Screen.PixelWidth, App.Screen.PixelHeight);
        (painter.Opacity, painter.IsSoft) = (opacity, false);
        // With an R-tree, the recorded picture knows the area that it really covers.
        painter.Canvas = recorder.BeginRecording(window, useRTree: true);
        painter.Canvas.SetMatrix(canvas.TotalMatrix);
        try { draw(drawn, painter); }
        finally
        {
            (painter.Canvas, painter.Opacity) = (canvas, present);
            using var picture = recorder.EndRecording();
            kept -= still.Pixels;
            still.Take(picture, SKRectI.Ceiling(SKRect.Intersect(picture.CullRect, window), outwards: true));
            kept += still.Pixels;
        }
        // Draw the object again in the next frame, as a sharper image is on its way.
        if (painter.IsSoft) still.Seen = default;
        painter.IsSoft |= isSoft;
    }

    sealed class Still
    {
        /// <summary>Width and height of the surface are rounded up to multiples of this, so that it still fits when the object has moved a little.</summary>
        const int Block = 16;

        SKSurface? surface;

        /// <summary>The place and the look of the object when it was last drawn.</summary>
        public (SKMatrix Place, int Look) Seen { get; set; }

        /// <summary>Number of the frame in which the object was last drawn.</summary>
        public int SeenAt { get; set; }

        /// <summary>Whether the object was unchanged when it was last drawn.</summary>
        public bool HasRested { get; set; }

        public SKImage? Image { get; private set; }

        /// <summary>Number of pixels of the surface; 0 if there is none.</summary>
        public int Pixels { get; private set; }

        /// <summary>The part of the window that the image covers, in pixels.</summary>
        public SKRectI Place { get; private set; }

        public void Take(SKPicture picture, SKRectI place)
        {
            Image?.Dispose();
            Image = null;
            Place = place;
            if (place.IsEmpty) return;
            var info = new SKImageInfo((place.Width + Block - 1) / Block * Block, (place.Height + Block - 1) / Block * Block, DrawnCache.Pixels, SKAlphaType.Premul);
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

        public void LetGo()
        {
            Image?.Dispose();
            surface?.Dispose();
            (Image, surface, Pixels) = (null, null, 0);
        }
    }
}
