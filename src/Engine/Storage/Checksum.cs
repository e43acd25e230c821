using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Engine.Storage;

/// <summary>
/// A checksum as the last member of a JSON object: a text with one wrong letter may still read well, and must not pass
/// for a whole one. Other readers skip it; whoever changes such a file by hand takes it out.
/// </summary>
public static class Checksum
{
    static ReadOnlySpan<byte> Start => ",\"checksum\":\""u8;

    public static byte[] Add(ReadOnlySpan<byte> json)
    {
        if (json.SequenceEqual("{}"u8)) return [.. json];
        string sum = Convert.ToHexStringLower(SHA256.HashData(json).AsSpan(0, 8));
        return [.. json[..^1], .. Start, .. Encoding.ASCII.GetBytes(sum), .. "\"}"u8];
    }

    /// <summary>The object as it was. Fails when it has changed since; one without a checksum is taken as it is.</summary>
    public static string Remove(string json)
    {
        int end = json.LastIndexOf(Encoding.ASCII.GetString(Start), StringComparison.Ordinal);
        if (end < 0) return json;
        string bare = json[..end] + "}";
        bool isWhole = Add(Encoding.UTF8.GetBytes(bare)).AsSpan().SequenceEqual(Encoding.UTF8.GetBytes(json));
        return isWhole ? bare : throw new InvalidDataException("its checksum is not that of its content");
    }
}
