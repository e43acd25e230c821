using System.Security.Cryptography;

namespace Hopreel.Engine.Storage;

/// <summary>Stores secrets, such as tokens, by name. They are encrypted with a key that only the user's own account can read.</summary>
public static class ProtectedStore
{
    const string FileName = "protected";

    static readonly PerRun<Store> store = new(() => new Store());

    /// <summary>Returns the secret with this name, or null.</summary>
    public static string? Get(string key) => store.Value.Secrets.GetValueOrDefault(key);

    /// <summary>Returns a secret that is stored in the folder of the given player, or null.</summary>
    /// <param name="player">See <see cref="AppSettings.Player"/>.</param>
    public static string? GetFrom(string player, string key)
    {
        var settings = App.Current.Settings;
        if (player == settings.Player)
            return Get(key);
        string folder = Path.Combine(settings.DataFolder, player);
        return new SafeFile(Path.Combine(folder, FileName)).Read(new Encryption(folder).Decrypt).Value?.GetValueOrDefault(key);
    }

    /// <summary>Returns the secret with this name. If there is none, creates and stores it.</summary>
    public static string Get(string key, Func<string> create)
    {
        if (Get(key) is { } known)
            return known;
        string created = create();
        Set(key, created);
        return created;
    }

    /// <summary>Whether there is a secret whose name begins like this.</summary>
    public static bool HasAny(string start) => store.Value.Secrets.Keys.Any(key => key.StartsWith(start, StringComparison.Ordinal));

    public static void Set(string key, string text)
    {
        if (Get(key) == text)
            return;
        store.Value.Secrets[key] = text;
        store.Value.File.Save();
    }

    /// <inheritdoc cref="DataFile.Flush"/>
    public static bool Flush() => store.Value.File.Flush();

    /// <summary>Deletes all secrets. Those that are stored in the same frame replace them in one step, even if the program crashes.</summary>
    public static void DeleteAll()
    {
        store.Value.Secrets.Clear();
        store.Value.File.Save();
    }

    sealed class Store
    {
        readonly Encryption encryption = new(App.Current.Settings.PlayerFolder);

        public Store()
        {
            File = new DataFile(FileName, () => encryption.Encrypt(Secrets!));
            Secrets = File.Read(encryption.Decrypt).Value ?? [];
        }

        public DataFile File { get; }

        public Dictionary<string, string> Secrets { get; }
    }

    sealed class Encryption
    {
        const int KeySize = 32,
            NonceSize = 12,
            TagSize = 16,
            HeaderSize = NonceSize + TagSize;

        readonly SafeFile keyFile;
        byte[]? key;

        public Encryption(string folder)
        {
            keyFile = new(Path.Combine(folder, "protected.key"));
            key = keyFile.Read(ParseKey).Value;
        }

        // Throws if the key file cannot be read, or a new key cannot be stored. Otherwise new secrets would be encrypted with a key that is
        // lost at the next start, and the stored secrets would be taken for damaged.
        byte[] Key => key ??= CreateKey();

        /// <summary>Returns the content of the file, which consists of the nonce, the tag and the encrypted text.</summary>
        public byte[] Encrypt(Dictionary<string, string> secrets)
        {
            var plain = FieldJson.WriteBytes(secrets);
            var content = new byte[HeaderSize + plain.Length];
            RandomNumberGenerator.Fill(content.AsSpan(0, NonceSize));
            using var aes = new AesGcm(Key, TagSize);
            aes.Encrypt(content.AsSpan(0, NonceSize), plain, content.AsSpan(HeaderSize), content.AsSpan(NonceSize, TagSize));
            return content;
        }

        public Dictionary<string, string> Decrypt(byte[] content, Action<string> leaveOut)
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
