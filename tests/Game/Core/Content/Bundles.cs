using System.IO.Compression;

namespace Hopreel.Tests.Game.Core.Content;

static class Bundles
{
    /// <summary>Creates a content bundle in the format that the game server sends.</summary>
    public static AssetBundle Of(params (string Path, string Text)[] files)
    {
        var stream = new MemoryStream();
        using (var archive = new ZipArchive(stream, ZipArchiveMode.Create))
            foreach (var (path, text) in files)
            {
                using var writer = new StreamWriter(archive.CreateEntry(path).Open());
                writer.Write(text);
            }
        return new AssetBundle(stream.ToArray());
    }
}
