using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Hopreel.Server.Access;

/// <summary>
/// Signs request bodies with a key that clients and server share. The signature proves that a client has sent the body, and that the body has not been
/// changed.
/// </summary>
public static class Signature
{
    static readonly Lazy<byte[]> key = new(ReadKey);

    public static string Of(ReadOnlySpan<byte> body) => Convert.ToBase64String(HMACSHA1.HashData(key.Value, body));

    static byte[] ReadKey()
    {
        string file = Path.Combine(AppContext.BaseDirectory, "content", "settings", "SigningSettings.json");
        try
        {
            using var settings = JsonDocument.Parse(File.ReadAllText(file), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
            return Encoding.UTF8.GetBytes(settings.RootElement.GetProperty("signingKey").GetString()!);
        }
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException or ArgumentNullException)
        {
            throw new CannotStart($"{file} needs a signingKey. {e.Message}", e);
        }
    }
}
