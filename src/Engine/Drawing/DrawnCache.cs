using System.Security.Cryptography;
using SkiaSharp;
using Svg.Skia;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Draws SVG files into images and keeps those on disk as bare pixels, named by content and size. A kept image is
/// mapped into memory, not read.
/// </summary>
sealed class DrawnCache(string folder)
{
    // Part of each name: raise it when the same file would be drawn differently.
    const string Version = "2";

    /// <summary>The order of colours that surfaces in memory have too: drawing there is several times as fast as with any other.</summary>
    public static readonly SKColorType Pixels = SKImageInfo.PlatformColorType;

    /// <param name="isMapped">Whether its pixels lie in their file only, and come from there when they are looked at.</param>
    public SKImage Get(byte[] svg, int width, int height, out bool isMapped)
    {
        var info = new SKImageInfo(width, height, Pixels, SKAlphaType.Premul);
        string file = Path.Combine(folder, $"{Convert.ToHexStringLower(SHA256.HashData(svg).AsSpan(0, 16))}-{Version}-{width}x{height}");
        isMapped = true;
        if (Load(file, info) is { } kept) return kept;
        var image = Draw(svg, info);
        using (var pixels = image.PeekPixels()) CacheFolder.Keep(file, stream => stream.Write(pixels.GetPixelSpan()));
        if (Load(file, info) is { } mapped)
        {
            image.Dispose();
            return mapped;
        }
        isMapped = false;
        return image;
    }

    static SKImage? Load(string file, SKImageInfo info)
    {
        if (!File.Exists(file)) return null;
        CacheFolder.MarkUsed(file);
        // The image holds on to the data.
        using var data = SKData.Create(file);
        return data?.Size == info.BytesSize64 && HasPixels(file) ? SKImage.FromPixels(info, data, info.RowBytes) : null;
    }

    // After a power cut, some disks have a new file in its full length with nothing in it. It is read for that, as what is looked at where it is mapped
    // stays in memory.
    static bool HasPixels(string file)
    {
        using var stream = File.OpenRead(file);
        Span<byte> part = stackalloc byte[4096];
        while (stream.Read(part) is > 0 and var count)
            if (part[..count].ContainsAnyExcept((byte)0)) return true;
        return false;
    }

    static SKImage Draw(byte[] svg, SKImageInfo info)
    {
        using var document = new SKSvg();
        using var stream = new MemoryStream(svg);
        var picture = document.Load(stream) ?? throw new FormatException("nothing in it can be drawn");
        using var surface = SKSurface.Create(info);
        var bounds = picture.CullRect;
        surface.Canvas.Scale(info.Width / bounds.Width, info.Height / bounds.Height);
        surface.Canvas.Translate(-bounds.Left, -bounds.Top);
        surface.Canvas.DrawPicture(picture);
        return surface.Snapshot();
    }
}
