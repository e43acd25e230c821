using System.Security.Cryptography;
using SkiaSharp;
using Svg.Skia;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Draws SVG files into images, and caches those on the disk as raw pixels. A cache file is named after the hash of the SVG file and the
/// image's size, and it is memory-mapped, not read.
/// </summary>
sealed class SvgImageCache(string folder)
{
    // Part of each file name. Raise it when the same SVG file would be drawn differently than before.
    const string Version = "2";

    /// <summary>The pixel format of images. Surfaces in memory have the same: drawing there is several times as fast as with any other.</summary>
    public static readonly SKColorType PixelFormat = SKImageInfo.PlatformColorType;

    /// <param name="isMapped">Whether the pixels are mapped from a cache file, so that they are read from there when they are needed.</param>
    public SKImage Get(byte[] svg, int width, int height, out bool isMapped)
    {
        var info = new SKImageInfo(width, height, PixelFormat, SKAlphaType.Premul);
        string file = Path.Combine(folder, $"{Convert.ToHexStringLower(SHA256.HashData(svg).AsSpan(0, 16))}-{Version}-{width}x{height}");
        isMapped = true;
        if (Load(file, info) is { } kept)
            return kept;
        var image = Draw(svg, info);
        using (var pixels = image.PeekPixels())
            CacheFolder.Write(file, stream => stream.Write(pixels.GetPixelSpan()));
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
        if (!File.Exists(file))
            return null;
        CacheFolder.MarkUsed(file);
        // The image keeps a reference of its own to the data.
        using var data = SKData.Create(file);
        return data?.Size == info.BytesSize64 && HasNonZeroBytes(file) ? SKImage.FromPixels(info, data, info.RowBytes) : null;
    }

    // After a power loss, some disks have a new file in its full length, but filled with zeros. This reads the file, as checking the mapped
    // pixels would keep all of them in memory.
    static bool HasNonZeroBytes(string file)
    {
        using var stream = File.OpenRead(file);
        Span<byte> part = stackalloc byte[4096];
        while (stream.Read(part) is > 0 and var count)
            if (part[..count].ContainsAnyExcept((byte)0))
                return true;
        return false;
    }

    static SKImage Draw(byte[] svg, SKImageInfo info)
    {
        using var document = new SKSvg();
        using var stream = new MemoryStream(svg);
        var picture = document.Load(stream) ?? throw new FormatException("the file has nothing that can be drawn");
        using var surface = SKSurface.Create(info);
        var bounds = picture.CullRect;
        surface.Canvas.Scale(info.Width / bounds.Width, info.Height / bounds.Height);
        surface.Canvas.Translate(-bounds.Left, -bounds.Top);
        surface.Canvas.DrawPicture(picture);
        return surface.Snapshot();
    }
}
