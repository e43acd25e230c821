using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// Encrypts the files that a player should not edit (the save, the ranking cache): AES-256-CBC
/// with a pass phrase and the build's start vector. Signs requests too.
/// </summary>
public static class StringCipher
{
    const int KeySize = 32, Rounds = 100;

    // Damaged text must fail, not turn into question marks.
    static readonly UTF8Encoding strictUtf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    /// <summary>The pass phrase of this build's own files.</summary>
    public static string FilePassPhrase => Settings.filePassPhrase;

    public static string Encrypt(string plainText, string passPhrase) => Convert.ToBase64String(EncryptToBytes(plainText, passPhrase));

    public static byte[] EncryptToBytes(string plainText, string passPhrase) => EncryptToBytes(Encoding.UTF8.GetBytes(plainText), passPhrase);

    public static byte[] EncryptToBytes(ReadOnlySpan<byte> plain, string passPhrase)
    {
        using var aes = CreateAes(passPhrase);
        return aes.EncryptCbc(plain, InitVector);
    }

    /// <summary>Fails when the text is damaged or was written with another pass phrase.</summary>
    public static string Decrypt(string cipherText, string passPhrase)
    {
        using var aes = CreateAes(passPhrase);
        return strictUtf8.GetString(aes.DecryptCbc(Convert.FromBase64String(cipherText), InitVector));
    }

    // A game whose folder is not whole can read no file, and must take none for damaged.
    static CipherSettings Settings => ResourceManager.GetCipherSettings() is { filePassPhrase: not "", initVector.Length: 16 } settings
        ? settings
        : throw new IOException("settings/CipherSettings.json needs a filePassPhrase, and an initVector of 16 characters");

    static byte[] InitVector => Encoding.ASCII.GetBytes(Settings.initVector);

    static Aes CreateAes(string passPhrase)
    {
        var aes = Aes.Create();
        aes.Key = DeriveKey(passPhrase);
        return aes;
    }

    // PBKDF1 without salt, stretched past the 20 bytes of SHA-1: existing files rest on it.
    static byte[] DeriveKey(string passPhrase)
    {
        Span<byte> last = stackalloc byte[1 + SHA1.HashSizeInBytes];
        last[0] = (byte)'1';
        var hash = last[1..];
        SHA1.HashData(Encoding.UTF8.GetBytes(passPhrase), hash);
        for (int i = 2; i < Rounds; i++) SHA1.HashData(hash, hash);
        byte[] key = [.. SHA1.HashData(hash), .. SHA1.HashData(last)];
        return key[..KeySize];
    }
}
