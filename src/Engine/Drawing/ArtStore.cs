using System.Collections.Concurrent;
using System.Globalization;
using System.Xml;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// The pictures in content/art. Their names are paths without the extension, such as "symbols/gold".
/// A missing or broken picture is logged once, and a placeholder is shown in its place.
/// </summary>
public sealed class ArtStore : IDisposable
{
    /// <summary>The largest width or height of an image, in pixels.</summary>
    public const int MaxImageSide = 8192;

    /// <summary>The largest width or height of a downloaded picture, in pixels. Even a small file may contain a huge picture.</summary>
    const int MaxDownloadedSide = 512;

    /// <summary>Seconds for which the window must keep a new size before all pictures are drawn again for it.</summary>
    const float RedrawDelaySeconds = 1;

    readonly App app;
    readonly Screen screen = App.Screen;
    readonly ContentFiles content;
    readonly SvgImageCache cache;
    readonly ConcurrentDictionary<string, Picture> pictures = new();

    internal ArtStore(App app)
    {
        this.app = app;
        content = App.Content;
        cache = new SvgImageCache(Path.Combine(app.Settings.CacheFolder, "pictures"));
        // Forgets a picture whose file has changed, so that it is read again when it is next needed. Objects that show it already keep the old version.
        content.Changed += path =>
        {
            if (path.StartsWith("art/"))
                pictures.TryRemove(path["art/".Length..], out _);
        };
        screen.Resized += () =>
        {
            var size = (screen.PixelWidth, screen.PixelHeight);
            App.After(RedrawDelaySeconds, () =>
            {
                if (size == (screen.PixelWidth, screen.PixelHeight))
                    Load(pictures.Keys, picture => picture.RedrawForWindow());
            });
        };
    }

    internal bool DrawsInBackground => app.Settings.DrawsInBackground;

    internal float PixelsPerUnit => screen.PixelsPerUnit;

    public bool Has(string name) => content.Has(FileOf(name));

    /// <summary>Returns the names of all pictures in a folder.</summary>
    public string[] NamesIn(string folder)
    {
        string[] names = [.. content.NamesIn($"art/{folder}", ".svg").Select(name => $"{folder}/{name}")];
        if (names.Length == 0)
            App.Log.Error($"there are no pictures in \"{folder}\"");
        return names;
    }

    /// <summary>
    /// Returns the picture with the given name: the same object until its file changes. Its pixels are drawn only when it is first shown or preloaded.
    /// </summary>
    public Picture Get(string name) => pictures.TryGetValue(name, out var known) ? known : pictures.GetOrAdd(name, Read);

    /// <summary>
    /// Creates a picture from a downloaded PNG or JPEG file. Returns false if the file is damaged or the picture too large. Any thread may call this method.
    /// </summary>
    public static bool TryDecode(string name, byte[] bytes, out Picture picture)
    {
        picture = Picture.Placeholder(name);
        using var data = SKData.CreateCopy(bytes);
        using var codec = SKCodec.Create(data);
        if (codec == null || Math.Max(codec.Info.Width, codec.Info.Height) > MaxDownloadedSide)
            return false;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SvgImageCache.PixelFormat, SKAlphaType.Premul);
        using var bitmap = new SKBitmap(info);
        // Also rejects an incomplete download, because Skia reports it, although it decodes the part that has arrived.
        if (codec.GetPixels(info, bitmap.GetPixels()) != SKCodecResult.Success)
            return false;
        bitmap.SetImmutable();
        picture = new Picture(name, SKImage.FromBitmap(bitmap));
        return true;
    }

    /// <summary>
    /// Draws pictures on worker threads, in the size for the current window. Does nothing if <see cref="AppSettings.DrawsInBackground"/> is false.
    /// </summary>
    public PicturesLoading Preload(params IEnumerable<string> names)
    {
        float scale = PixelsPerUnit;
        return Load(names, picture => picture.Prepare(scale));
    }

    /// <summary>Frees the images of pictures that will not be shown for some time. The images are drawn again when they are needed.</summary>
    public void Unload(IEnumerable<string> names)
    {
        foreach (string name in names)
            if (pictures.TryGetValue(name, out var picture))
                picture.Unload();
    }

    /// <summary>
    /// Frees the memory of all pixels that are mapped from cache files, because otherwise every picture shown once would stay in memory. The pixels are
    /// read from the files again when they are needed. Only for windows with a graphics card, which has its own copies of the pictures in use.
    /// Must be called on the game thread.
    /// </summary>
    public void ReleaseMappedPixels()
    {
        foreach (var (_, picture) in pictures)
            picture.ReleaseMappedPixels();
    }

    public void Dispose()
    {
        foreach (var picture in pictures.Values)
            picture.Dispose();
    }

    /// <summary>Draws a picture into an image of the given size in pixels. Returns null if that fails, and logs why.</summary>
    /// <param name="isMapped">Whether the pixels are mapped from a cache file.</param>
    internal SKImage? Draw(string name, int width, int height, out bool isMapped)
    {
        try
        {
            return cache.Get(content.Read(FileOf(name)), width, height, out isMapped);
        }
        catch (Exception e)
        {
            app.Post(() => LogProblem(name, e));
            isMapped = false;
            return null;
        }
    }

    /// <summary>Disposes an image before the next frame is drawn. Not at once, because the game thread may be drawing the image now.</summary>
    internal void DisposeLater(IDisposable image) => app.Post(image.Dispose);

    PicturesLoading Load(IEnumerable<string> names, Action<Picture> work) => new(DrawsInBackground ? [.. names.Distinct()] : [], name => work(Get(name)));

    static string FileOf(string name) => $"art/{name}.svg";

    // Reads the size and the borders of a picture, but draws nothing yet. May also run on worker threads.
    Picture Read(string name)
    {
        string file = FileOf(name);
        try
        {
            using var opened = content.Open(file);
            using var reader = XmlReader.Create(opened, new() { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null });
            reader.MoveToContent();
            var box = ParseNumbers(reader.GetAttribute("viewBox"));
            if (box.Length != 4 || !(box[2] > 0 && box[3] > 0))
                throw new FormatException("the root element has no viewBox with a width and a height");
            if (Math.Max(box[2], box[3]) > MaxImageSide)
                throw new FormatException($"the viewBox is wider or higher than {MaxImageSide} units");
            var slice = ParseNumbers(reader.GetAttribute("data-slice"));
            if (slice.Length is not (0 or 4))
                throw new FormatException("data-slice needs four numbers: left, top, right, bottom");
            return new Picture(name, box[2], box[3], slice, this);
        }
        catch (Exception e)
        {
            app.Post(() => LogProblem(name, e));
            return Picture.Placeholder(name);
        }
    }

    static void LogProblem(string name, Exception reason) => App.Log.Error($"picture \"{name}\": {reason.Message}");

    static float[] ParseNumbers(string? list)
    {
        string[] numbers = list?.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries) ?? [];
        return Array.ConvertAll(numbers, static number => float.Parse(number, CultureInfo.InvariantCulture));
    }
}
