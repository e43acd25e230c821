using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>Saves an object and all below it as a PNG file, which is sharp even if the window is small.</summary>
public static class Photograph
{
    /// <summary>Seconds to wait for sharp images. After that, the picture is saved as it is.</summary>
    const double TimeoutSeconds = 2;

    /// <summary>Seconds between two attempts, so that the game keeps running smoothly.</summary>
    const float SecondsBetweenAttempts = .1f;

    /// <param name="subject">Must not be rotated or scaled itself, though its parents may be.</param>
    /// <param name="width">Width of the picture in pixels.</param>
    /// <param name="file">Path of the PNG file. It is written completely or not at all.</param>
    /// <param name="done">Gets the exception, or null on success. Once the file is being written, it is called even if the routine has ended.</param>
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
            // Drawing also requests sharper images, which other threads make.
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
