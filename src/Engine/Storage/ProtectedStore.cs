using System.Security.Cryptography;

namespace Hopreel.Engine.Storage;

/// <summary>Stores secrets, such as tokens, by name. They are encrypted with a key that only the user's own account can read.</summary>
public static class ProtectedStore
{
    static readonly PerRun<Store> store = new(() => new Store());

    /// <summary>Returns the secret with this name, or null.</summary>
    public static string? Get(string key) => store.Value.Secrets.GetValueOrDefault(key);

    /// <summary>Returns the secret with this name. If there is none, creates and stores it.</summary>
    public static string Get(string key, Func<string> create)
    {
        if (Get(key) is { } known)
            return known;
        string created = create();
        Set(key, created);
        return created;
    }

    public static void Set(string key, string text)
    {
        if (Get(key) == text)
            return;
        store.Value.Secrets[key] = text;
        store.Value.File.Save();
    }

    public static void Delete(string key)
    {
        if (store.Value.Secrets.Remove(key))
            store.Value.File.Save();
    }

    /// <inheritdoc cref="DataFile.Flush"/>
    public static bool Flush() => store.Value.File.Flush();

    public static void DeleteAll() => store.Value.DeleteAll();

    sealed class Store
    {
        const int KeySize = 32,
            NonceSize = 12,
            TagSize = 16,
            HeaderSize = NonceSize + TagSize;

        readonly SafeFile keyFile = new(Path.Combine(App.Current.Settings.PlayerFolder, "protected.key"));
        byte[]? key;

        public Store()
        {
            key = keyFile.Read(ParseKey).Value;
            File = new DataFile("protected", Encrypt);
            Secrets = File.Read(Decrypt).Value ?? [];
        }

        public DataFile File { get; }

        public Dictionary<string, string> Secrets { get; }

        // Throws if the key file cannot be read, or a new key cannot be stored. Otherwise new secrets would be encrypted with a key that is
        // lost at the next start, and the stored secrets would be taken for damaged.
        byte[] Key => key ??= CreateKey();

        public void DeleteAll()
        {
            Secrets.Clear();
            File.Delete();
            keyFile.Delete();
            key = null;
        }

        // Encrypts the secrets. The file consists of the nonce, the tag and the encrypted text.
        byte[] Encrypt()
        {
            var plain = FieldJson.WriteBytes(Secrets);
            var content = new byte[HeaderSize + plain.Length];
            RandomNumberGenerator.Fill(content.AsSpan(0, NonceSize));
            using var aes = new AesGcm(Key, TagSize);
            aes.Encrypt(content.AsSpan(0, NonceSize), plain, content.AsSpan(HeaderSize), content.AsSpan(NonceSize, TagSize));
            return content;
        }

        Dictionary<string, string> Decrypt(byte[] content, Action<string> leaveOut)
        {
            var plain = new byte[content.Length - HeaderSize];
            using var aes = new AesGcm(Key, TagSize);
            aes.Decrypt(content.AsSpan(0, NonceSize), content.AsSpan(HeaderSize), content.AsSpan(NonceSize, TagSize), plain);
            return FieldJson.Read<Dictionary<string, string>>(plain);
        }

        // The file contains the key twice, so that damage is noticed: the halves then differ. Files of the first builds contain it only once.
        // After a power loss, the file may contain only zeroes.
        static byte[] ParseKey(byte[] content, Action<string> leaveOut)
        {
            var found = content[..KeySize];
            bool isWhole = content.Length == KeySize || content.AsSpan(KeySize).SequenceEqual(found);
            return isWhole && found.AsSpan().ContainsAnyExcept((byte)0) ? found : throw new InvalidDataException("the key is damaged");
        }

        byte[] CreateKey()
        {
            if (keyFile.IsUnreadable)
                throw new UnauthorizedAccessException("the key cannot be read");
            var created = RandomNumberGenerator.GetBytes(KeySize);
            if ((keyFile.Write([.. created, .. created]) ?? keyFile.WriteBackup()) is { } problem)
                throw problem;
            return created;
        }
    }
}
