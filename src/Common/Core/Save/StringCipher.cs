using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// Encrypts files that players should not edit, such as the save: AES-256-CBC with a pass phrase and the build's initialisation vector.
/// </summary>
public static class StringCipher
{
    const int KeySize = 32,
        Rounds = 100;

    // Throws on corrupt text instead of replacing invalid bytes.
    static readonly UTF8Encoding strictUtf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    // The keys by pass phrase, because deriving a key takes longer than encrypting a short text, such as an analytics event.
    static readonly ConcurrentDictionary<string, byte[]> keys = new();

    /// <summary>The pass phrase of this build's own files.</summary>
    public static string FilePassPhrase => Settings.filePassPhrase;

    public static string Encrypt(string plainText, string passPhrase) => Convert.ToBase64String(EncryptToBytes(plainText, passPhrase));

    public static byte[] EncryptToBytes(string plainText, string passPhrase) => EncryptToBytes(Encoding.UTF8.GetBytes(plainText), passPhrase);

    public static byte[] EncryptToBytes(ReadOnlySpan<byte> plain, string passPhrase)
    {
        using var aes = CreateAes(passPhrase);
        return aes.EncryptCbc(plain, InitVector);
    }

    /// <summary>Throws if the text is corrupt or was encrypted with another pass phrase.</summary>
    public static string Decrypt(string cipherText, string passPhrase)
    {
        using var aes = CreateAes(passPhrase);
        return strictUtf8.GetString(aes.DecryptCbc(Convert.FromBase64String(cipherText), InitVector));
    }

    // Throws an IOException if the settings are missing, so that the save counts as unreadable, not as corrupt. The save itself may be intact, because the
    // missing file belongs to the game's own folder.
    static CipherSettings Settings =>
        ResourceManager.GetCipherSettings() is { filePassPhrase: not "", initVector.Length: 16 } settings
            ? settings
            : throw new IOException("settings/CipherSettings.json needs a filePassPhrase, and an initVector of 16 characters");

    static byte[] InitVector => Encoding.ASCII.GetBytes(Settings.initVector);

    static Aes CreateAes(string passPhrase)
    {
        var aes = Aes.Create();
        aes.Key = keys.GetOrAdd(passPhrase, DeriveKey);
        return aes;
    }

    // PBKDF1 without salt, extended beyond the 20 bytes of SHA-1. Do not change it, because existing files depend on it.
    static byte[] DeriveKey(string passPhrase)
    {
        Span<byte> last = stackalloc byte[1 + SHA1.HashSizeInBytes];
        last[0] = (byte)'1';
        var hash = last[1..];
        SHA1.HashData(Encoding.UTF8.GetBytes(passPhrase), hash);
        for (int i = 2; i < Rounds; i++)
            SHA1.HashData(hash, hash);
        byte[] key = [.. SHA1.HashData(hash), .. SHA1.HashData(last)];
        return key[..KeySize];
    }
}
