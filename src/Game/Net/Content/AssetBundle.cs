using System.IO.Compression;

namespace Hopreel.Game.Net.Content;

/// <summary>Content that came after the build: a zip archive of the same files as in the content folder's "settings".</summary>
public sealed class AssetBundle(byte[] archive) : IDisposable
{
    readonly ZipArchive files = new(new MemoryStream(archive));
    readonly Dictionary<(Type, string), object?> cache = [];

    /// <summary>The asset, or null. Looked for once: one that is missing stays missing.</summary>
    public T? Load<T>(string path) where T : class
    {
        if (!cache.TryGetValue((typeof(T), path), out var known)) cache[(typeof(T), path)] = known = Read<T>(path);
        return (T?)known;
    }

    public void Dispose() => files.Dispose();

    T? Read<T>(string path) where T : class
    {
        if (files.GetEntry(ResourceManager.FileName<T>(path)) is not { } file) return null;
        return ResourceManager.Read<T>($"{file.Name} in a content bundle", () =>
        {
            using var reader = new StreamReader(file.Open());
            return reader.ReadToEnd();
        });
    }
}
