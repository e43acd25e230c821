using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>Saves an object with all below it as a picture, sharp whatever the size of the window.</summary>
public static class Photograph
{
    /// <summary>Seconds after which a picture that cannot be drawn sharper will do as it is.</summary>
    const double Patience = 2;

    /// <summary>Seconds from one try to the next, so that the game goes on smoothly meanwhile.</summary>
    const float Pace = .1f;

    /// <param name="subject">Upright and in its own size; what holds it may be turned and scaled.</param>
    /// <param name="file">A PNG file, which appears whole or not at all.</param>
    /// <param name="done">Hears what went wrong, if anything did, also when whoever ran this is gone.</param>
    public static IEnumerator<Wait> Save(SceneObject subject, int width, string file, Action<Exception?> done)
    {
        var (bounds, painter) = (subject.Bounds, new Painter { IsStill = true });
        float scale = width / bounds.Width;
        using var surface = SKSurface.Create(new SKImageInfo(width, (int)MathF.Round(bounds.Height * scale), DrawnCache.Pixels, SKAlphaType.Premul));
        surface.Canvas.Scale(scale);
        surface.Canvas.Translate(-bounds.Left - subject.LocalPosition.X, -bounds.Top + subject.LocalPosition.Y);
        for (double end = App.Clock.RealNow + Patience; ;)
        {
            surface.Canvas.Clear();
            painter.Begin(surface.Canvas, scale);
            subject.DrawTree(painter);
            // Each drawing asks for sharper pictures, which other threads make.
            if (!painter.IsSoft || App.Clock.RealNow >= end) break;
            yield return Wait.RealSeconds(Pace);
        }
        var image = surface.Snapshot();
        var place = new SafeFile(file);
        App.InBackground(() => Task.FromResult(Write(image, place)), done, done);
    }

    static Exception? Write(SKImage image, SafeFile place)
    {
        using (image)
        using (var data = image.Encode(SKEncodedImageFormat.Png, 100)) return place.Write(data.ToArray());
    }
}
