using System.Collections.Concurrent;
using System.Xml;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// The pictures under content/art, by their path without the extension: "symbols/gold".
/// A missing or broken one is told once in the log, and a placeholder stands in.
/// </summary>
public sealed class ArtStore : IDisposable
{
    /// <summary>Pixels a side that no picture may exceed.</summary>
    public const int LargestSide = 8192;

    /// <summary>Pixels a side up to which pictures from elsewhere are taken: a small file may hold a huge one.</summary>
    const int LargestDownload = 512;

    /// <summary>Seconds for which the window has kept a size before all pictures follow.</summary>
    const float Settled = 1;

    readonly App app;
    readonly Screen screen = App.Screen;
    readonly ContentFiles content;
    readonly DrawnCache cache;
    readonly ConcurrentDictionary<string, Picture> pictures = new();

    internal ArtStore(App app)
    {
        this.app = app;
        content = App.Content;
        cache = new DrawnCache(Path.Combine(app.Settings.CacheFolder, "pictures"));
        // What is on screen already keeps the picture that it has.
        content.Changed += path => { if (path.StartsWith("art/")) pictures.TryRemove(path["art/".Length..], out _); };
        screen.Resized += () =>
        {
            float size = PixelsPerUnit;
            App.After(Settled, () =>
            {
                if (size == PixelsPerUnit) Load(pictures.Keys, picture => picture.FollowWindow());
            });
        };
    }

    internal bool DrawsAhead => app.Settings.DrawsAhead;

    internal float PixelsPerUnit => screen.PixelsPerUnit;

    public bool Has(string name) => content.Has(FileOf(name));

    /// <summary>The names of all pictures in a folder.</summary>
    public string[] NamesIn(string part)
    {
        string[] names = [.. content.NamesIn($"art/{part}", ".svg").Select(name => $"{part}/{name}")];
        if (names.Length == 0) App.Log.Error($"there are no pictures \"{part}\"");
        return names;
    }

    /// <summary>Always the same picture for a name. Only its size is read now; it is drawn when it is first shown or preloaded.</summary>
    public Picture Get(string name) => pictures.TryGetValue(name, out var known) ? known : pictures.GetOrAdd(name, Read);

    /// <summary>A picture from the bytes of a PNG or JPEG file, such as a download; false when they are none, or too large a one. Any thread may call it.</summary>
    public static bool TryDecode(string name, byte[] bytes, out Picture picture)
    {
        picture = Picture.Placeholder(name);
        using var data = SKData.CreateCopy(bytes);
        using var codec = SKCodec.Create(data);
        if (codec == null || Math.Max(codec.Info.Width, codec.Info.Height) > LargestDownload) return false;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, DrawnCache.Pixels, SKAlphaType.Premul);
        using var bitmap = new SKBitmap(info);
        // A download that broke off would decode in part.
        if (codec.GetPixels(info, bitmap.GetPixels()) != SKCodecResult.Success) return false;
        bitmap.SetImmutable();
        picture = new Picture(name, SKImage.FromBitmap(bitmap));
        return true;
    }

    /// <summary>Draws pictures on worker threads, at the size in which the present window shows them.</summary>
    public PicturesLoading Preload(params IEnumerable<string> names)
    {
        float scale = PixelsPerUnit;
        return Load(names, picture => picture.Prepare(scale));
    }

    /// <summary>Gives back the memory of pictures that will not be seen for long. Shown again, they are drawn again.</summary>
    public void Forget(IEnumerable<string> names)
    {
        foreach (string name in names)
            if (pictures.TryGetValue(name, out var picture)) picture.Forget();
    }

    /// <summary>
    /// Leaves the pixels of all pictures to their files, for a window that has copies of those it shows. Otherwise whatever was seen once
    /// counts as the program's memory for good. For the game thread.
    /// </summary>
    public void LeaveToFiles()
    {
        foreach (var (_, picture) in pictures) picture.LeaveToFile();
    }

    public void Dispose()
    {
        foreach (var picture in pictures.Values) picture.Dispose();
    }

    /// <summary>An image of a picture in that many pixels; null, and a word in the log, when its file is broken.</summary>
    /// <param name="isMapped">Whether it lies in a file that can be looked at again.</param>
    internal SKImage? Draw(string name, int width, int height, out bool isMapped)
    {
        try { return cache.Get(content.Read(FileOf(name)), width, height, out isMapped); }
        catch (Exception e)
        {
            app.Post(() => Complain(name, e));
            isMapped = false;
            return null;
        }
    }

    /// <summary>Ends an image between two frames: the game thread may be drawing it.</summary>
    internal void LetGo(IDisposable image) => app.Post(image.Dispose);

    PicturesLoading Load(IEnumerable<string> names, Action<Picture> work) =>
        new(DrawsAhead ? [.. names.Distinct()] : [], name => work(Get(name)));

    static string FileOf(string name) => $"art/{name}.svg";

    // This and what follows may also run on worker threads.
    Picture Read(string name)
    {
        string file = FileOf(name);
        try
        {
            using var opened = content.Open(file);
            using var reader = XmlReader.Create(opened, new() { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null });
            reader.MoveToContent();
            var box = Numbers(reader.GetAttribute("viewBox"));
            if (box.Length != 4 || !(box[2] > 0 && box[3] > 0)) throw new FormatException("its root has no viewBox with a width and a height");
            if (Math.Max(box[2], box[3]) > LargestSide) throw new FormatException($"it is over {LargestSide} units a side");
            var slice = Numbers(reader.GetAttribute("data-slice"));
            if (slice.Length is not (0 or 4)) throw new FormatException("data-slice needs four numbers: left, top, right, bottom");
            return new Picture(name, box[2], box[3], slice, this);
        }
        catch (Exception e)
        {
            app.Post(() => Complain(name, e));
            return Picture.Placeholder(name);
        }
    }

    static void Complain(string name, Exception reason) => App.Log.Error($"picture \"{name}\": {reason.Message}");

    static float[] Numbers(string? list) => list == null ? [] :
        [.. list.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(number => float.Parse(number, System.Globalization.CultureInfo.InvariantCulture))];
}
