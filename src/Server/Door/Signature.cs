using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Hopreel.Server.Door;

/// <summary>Shows that a body comes from a game as it was sent: both sides know the key.</summary>
public static class Signature
{
    static readonly byte[] key = ReadKey();

    public static string Of(ReadOnlySpan<byte> body) => Convert.ToBase64String(HMACSHA1.HashData(key, body));

    static byte[] ReadKey()
    {
        string file = Path.Combine(AppContext.BaseDirectory, "content", "settings", "SigningSettings.json");
        using var settings = JsonDocument.Parse(File.ReadAllText(file), new() { CommentHandling = JsonCommentHandling.Skip });
        return Encoding.UTF8.GetBytes(settings.RootElement.GetProperty("signingKey").GetString()!);
    }
}
