using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Engine.Storage;

/// <summary>
/// Adds a checksum to a JSON object, as its last member. The checksum reveals a damaged file even if the file is still valid JSON.
/// Other JSON readers ignore the checksum. Remove it if you edit such a file by hand.
/// </summary>
public static class Checksum
{
    static ReadOnlySpan<byte> Start => ",\"checksum\":\""u8;

    public static byte[] Add(ReadOnlySpan<byte> json)
    {
        if (json.SequenceEqual("{}"u8))
            return [.. json];
        string sum = Convert.ToHexStringLower(SHA256.HashData(json).AsSpan(0, 8));
        return [.. json[..^1], .. Start, .. Encoding.ASCII.GetBytes(sum), .. "\"}"u8];
    }

    /// <summary>Removes the checksum. Throws if it does not match the content. Returns an object without a checksum as it is.</summary>
    public static string Remove(string json)
    {
        int end = json.LastIndexOf(Encoding.ASCII.GetString(Start), StringComparison.Ordinal);
        if (end < 0)
            return json;
        string bare = json[..end] + "}";
        bool isWhole = Add(Encoding.UTF8.GetBytes(bare)).AsSpan().SequenceEqual(Encoding.UTF8.GetBytes(json));
        return isWhole ? bare : throw new InvalidDataException("the checksum does not match the content");
    }
}
