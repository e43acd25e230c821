using System.Security.Cryptography;

namespace Hopreel.Engine.Storage;

/// <summary>Secrets by key, encrypted with a key that only the user's own account can read.</summary>
public static class ProtectedStore
{
    static readonly PerRun<Store> store = new(() => new Store());

    /// <summary>The text under a key, or null.</summary>
    public static string? Get(string key) => store.Value.Texts.GetValueOrDefault(key);

    /// <summary>The text under a key, made at the first time.</summary>
    public static string Get(string key, Func<string> create)
    {
        if (Get(key) is { } known) return known;
        string created = create();
        Set(key, created);
        return created;
    }

    public static void Set(string key, string text)
    {
        if (Get(key) == text) return;
        store.Value.Texts[key] = text;
        store.Value.File.Save();
    }

    public static void Delete(string key)
    {
        if (store.Value.Texts.Remove(key)) store.Value.File.Save();
    }

    public static void DeleteAll() => store.Value.DeleteAll();

    sealed class Store
    {
        const int KeySize = 32, NonceSize = 12, TagSize = 16, Head = NonceSize + TagSize;

        readonly SafeFile keyFile = new(Path.Combine(App.Current.Settings.DataFolder, "protected.key"));
        byte[]? key;

        public Store()
        {
            key = keyFile.Read(ParseKey).Value;
            File = new KeptFile("protected", Close);
            Texts = File.Read(Open).Value ?? [];
        }

        public KeptFile File { get; }

        public Dictionary<string, string> Texts { get; }

        // Without a key that is kept, no file may be written or given up.
        byte[] Key => key ??= CreateKey();

        public void DeleteAll()
        {
            Texts.Clear();
            File.Delete();
            keyFile.Delete();
            key = null;
        }

        // Nonce, tag, then the encrypted texts.
        byte[] Close()
        {
            var plain = FieldJson.WriteBytes(Texts);
            var content = new byte[Head + plain.Length];
            RandomNumberGenerator.Fill(content.AsSpan(0, NonceSize));
            using var aes = new AesGcm(Key, TagSize);
            aes.Encrypt(content.AsSpan(0, NonceSize), plain, content.AsSpan(Head), content.AsSpan(NonceSize, TagSize));
            return content;
        }

        Dictionary<string, string> Open(byte[] content, Action<string> leaveOut)
        {
            var plain = new byte[content.Length - Head];
            using var aes = new AesGcm(Key, TagSize);
            aes.Decrypt(content.AsSpan(0, NonceSize), content.AsSpan(Head), content.AsSpan(NonceSize, TagSize), plain);
            return FieldJson.Read<Dictionary<string, string>>(plain);
        }

        // It stands there twice: halves that differ are damaged, and a power cut may leave nothing but zeroes.
        static byte[] ParseKey(byte[] content, Action<string> leaveOut)
        {
            var found = content[..KeySize];
            bool isWhole = content.Length == KeySize || content.AsSpan(KeySize).SequenceEqual(found);
            return isWhole && found.AsSpan().ContainsAnyExcept((byte)0) ? found : throw new InvalidDataException("no key");
        }

        byte[] CreateKey()
        {
            if (keyFile.IsUnreadable) throw new UnauthorizedAccessException("the key cannot be read");
            var created = RandomNumberGenerator.GetBytes(KeySize);
            if ((keyFile.Write([.. created, .. created]) ?? keyFile.Copy()) is { } problem) throw problem;
            return created;
        }
    }
}
