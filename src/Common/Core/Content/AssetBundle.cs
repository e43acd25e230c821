using System.IO.Compression;
using System.Security.Cryptography;

namespace Hopreel.Common.Core.Content;

/// <summary>Content that comes after the build: a zip archive with the folders of the content folder. Any thread may open one.</summary>
public sealed class AssetBundle
{
    /// <summary>Unpacked. More would be a mistake, or an attack.</summary>
    const int LargestSize = 128 << 20;

    readonly Dictionary<(Type, string), object?> settings = [];

    /// <summary>Fails when the archive is damaged, or larger than anybody would make it.</summary>
    public AssetBundle(byte[] archive)
    {
        Hash = Convert.ToHexStringLower(SHA256.HashData(archive));
        using var zip = new ZipArchive(new MemoryStream(archive));
        long size = 0;
        Files = zip.Entries.Where(file => file.Name != "").ToDictionary(file => file.FullName, file =>
        {
            // Each by itself: sizes in an archive are only what it claims, and may even be negative.
            if (file.Length < 0 || (size += file.Length) > LargestSize) throw new InvalidDataException("the bundle is too large");
            return Unpack(file);
        });
    }

    /// <summary>Tells it from every other bundle, also from another version of itself.</summary>
    public string Hash { get; }

    /// <summary>By their paths: "art/season/ticket.svg". They stay in memory, so no path leads out of the bundle.</summary>
    public IReadOnlyDictionary<string, byte[]> Files { get; }

    /// <summary>Settings by name, or null. Read once.</summary>
    public T? GetSettings<T>(string name) where T : class
    {
        if (settings.TryGetValue((typeof(T), name), out var known)) return (T?)known;
        string file = $"settings/{ResourceManager.FileName<T>(name)}";
        var found = Files.TryGetValue(file, out var content)
            ? ResourceManager.Read<T>($"{file} in a content bundle", new StreamReader(new MemoryStream(content)).ReadToEnd)
            : null;
        settings[(typeof(T), name)] = found;
        return found;
    }

    static byte[] Unpack(ZipArchiveEntry entry)
    {
        var content = new byte[entry.Length];
        using var file = entry.Open();
        file.ReadExactly(content);
        return content;
    }
}
