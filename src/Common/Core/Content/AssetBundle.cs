using System.IO.Compression;
using System.Security.Cryptography;

namespace Hopreel.Common.Core.Content;

/// <summary>
/// A content bundle: content that players get without a new build of the game. It is a zip archive with the same folders as the content folder. Any thread
/// may create a bundle.
/// </summary>
public sealed class AssetBundle
{
    /// <summary>In bytes, unpacked. A larger bundle must be a mistake or an attack.</summary>
    const int MaxUnpackedBytes = 128 << 20;

    readonly Dictionary<(Type, string), object?> settings = [];

    /// <summary>Unpacks the archive into memory. Throws if it is corrupt or too large.</summary>
    public AssetBundle(byte[] archive)
    {
        Hash = Convert.ToHexStringLower(SHA256.HashData(archive));
        using var zip = new ZipArchive(new MemoryStream(archive));
        long size = 0;
        Files = zip
            .Entries.Where(file => file.Name != "")
            .ToDictionary(
                file => file.FullName,
                file =>
                {
                    // Checks the size before unpacking each file. The sizes are only what the archive claims, so they may even be negative.
                    if (file.Length < 0 || (size += file.Length) > MaxUnpackedBytes)
                        throw new InvalidDataException("the bundle is too large");
                    return Unpack(file);
                }
            );
    }

    /// <summary>SHA-256 of the archive, in hexadecimal. Differs between bundles, and between versions of the same bundle.</summary>
    public string Hash { get; }

    /// <summary>The contents of all files, by path, such as "art/season/ticket.svg". They stay in memory, so a malicious path is harmless.</summary>
    public IReadOnlyDictionary<string, byte[]> Files { get; }

    /// <summary>Returns the settings with that name, or null if the bundle has none or they cannot be read. Each file is parsed only once.</summary>
    public T? GetSettings<T>(string name)
        where T : class
    {
        if (settings.TryGetValue((typeof(T), name), out var known))
            return (T?)known;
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
