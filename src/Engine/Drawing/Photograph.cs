using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>Saves an object with its children as a PNG file. The picture is sharp even if the window is small.</summary>
public static class Photograph
{
    /// <summary>Seconds to wait for sharp images. After that, the picture is saved as it is.</summary>
    const double TimeoutSeconds = 2;

    /// <summary>Seconds between two attempts to draw the picture. In between, the game keeps running.</summary>
    const float SecondsBetweenAttempts = .1f;

    /// <param name="subject">The object to save. It must not be rotated or scaled itself, but its parents may be.</param>
    /// <param name="width">Width of the picture in pixels.</param>
    /// <param name="file">Path of the PNG file. It is written completely or not at all.</param>
    /// <param name="done">Called with the exception, or with null on success. Also called if the routine is stopped while the file is being written.</param>
    public static IEnumerator<Wait> Save(SceneObject subject, int width, string file, Action<Exception?> done)
    {
        var (bounds, painter) = (subject.Bounds, new Painter { DrawsOnce = true });
        float scale = width / bounds.Width;
        using var surface = SKSurface.Create(new SKImageInfo(width, (int)MathF.Round(bounds.Height * scale), SvgImageCache.PixelFormat, SKAlphaType.Premul));
        surface.Canvas.Scale(scale);
        surface.Canvas.Translate(-bounds.Left - subject.LocalPosition.X, -bounds.Top + subject.LocalPosition.Y);
        for (double end = App.Clock.RealNow + TimeoutSeconds; ; )
        {
            surface.Canvas.Clear();
            painter.Begin(surface.Canvas, scale);
            subject.DrawTree(painter);
            // Done once no image is blurred. Drawing a blurred one has made a worker thread draw a sharper one for the next attempt.
            if (!painter.HasBlurredImages || App.Clock.RealNow >= end)
                break;
            yield return Wait.RealSeconds(SecondsBetweenAttempts);
        }
        var image = surface.Snapshot();
        var place = new SafeFile(file);
        App.RunInBackground(() => Task.FromResult(Write(image, place)), done, done);
    }

    static Exception? Write(SKImage image, SafeFile place)
    {
        using (image)
        using (var data = image.Encode(SKEncodedImageFormat.Png, 100))
            return place.Write(data.ToArray());
    }
}
