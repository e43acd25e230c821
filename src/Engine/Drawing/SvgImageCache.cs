using System.Security.Cryptography;
using SkiaSharp;
using Svg.Skia;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Draws SVG files into images, and stores the raw pixels of these images in cache files. The name of a cache file contains the hash of the SVG file
/// and the image's size. Cache files are memory-mapped, not read.
/// </summary>
sealed class SvgImageCache(string folder)
{
    // Part of each cache file's name. Increase the version when the program draws the same SVG file differently than before.
    const string Version = "2";

    /// <summary>The pixel format of images and of surfaces in memory. With two different formats, drawing would take several times as long.</summary>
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
        // Disposes only this reference to the data, because the image keeps its own.
        using var data = SKData.Create(file);
        return data?.Size == info.BytesSize64 && HasNonZeroBytes(file) ? SKImage.FromPixels(info, data, info.RowBytes) : null;
    }

    // Detects files that a power loss has damaged: some disks then have a new file in its full length, but filled with zeros.
    // Reads the file instead of the mapped pixels, because those would all stay in memory.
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
