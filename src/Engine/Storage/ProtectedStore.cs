using System.Security.Cryptography;

namespace Hopreel.Engine.Storage;

/// <summary>Secrets by key, encrypted with a key that only the user's own account can read.</summary>
public static class ProtectedStore
{
    static readonly PerRun<Store> store = new(() => new Store(App.Current.Settings.DataFolder));

    /// <summary>The text under a key, or null.</summary>
    public static string? Get(string key) => store.Value.Texts.GetValueOrDefault(key);

    public static void Set(string key, string text)
    {
        if (Get(key) == text) return;
        store.Value.Texts[key] = text;
        store.Value.Save();
    }

    public static void Delete(string key)
    {
        if (store.Value.Texts.Remove(key)) store.Value.Save();
    }

    sealed class Store
    {
        const int KeySize = 32, NonceSize = 12, TagSize = 16, Head = NonceSize + TagSize;

        readonly SafeFile file;
        readonly byte[] key;

        public Store(string folder)
        {
            file = new SafeFile(Path.Combine(folder, "protected"));
            key = ReadOrCreateKey(Path.Combine(folder, "protected.key"));
            Texts = file.Read(Open).Value ?? [];
        }

        public Dictionary<string, string> Texts { get; }

        // Nonce, tag, then the encrypted texts.
        public void Save()
        {
            var plain = FieldJson.WriteBytes(Texts);
            var content = new byte[Head + plain.Length];
            RandomNumberGenerator.Fill(content.AsSpan(0, NonceSize));
            using var aes = new AesGcm(key, TagSize);
            aes.Encrypt(content.AsSpan(0, NonceSize), plain, content.AsSpan(Head), content.AsSpan(NonceSize, TagSize));
            if (file.Write(content, flush: true) is { } problem) App.Log.Error("saving protected texts", problem);
        }

        Dictionary<string, string> Open(byte[] content)
        {
            var plain = new byte[content.Length - Head];
            using var aes = new AesGcm(key, TagSize);
            aes.Decrypt(content.AsSpan(0, NonceSize), content.AsSpan(Head), content.AsSpan(NonceSize, TagSize), plain);
            return FieldJson.Read<Dictionary<string, string>>(plain);
        }

        static byte[] ReadOrCreateKey(string path)
        {
            try
            {
                if (File.Exists(path) && File.ReadAllBytes(path) is { Length: KeySize } found) return found;
                var created = RandomNumberGenerator.GetBytes(KeySize);
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
                if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
                using var stream = new FileStream(path, options);
                stream.Write(created);
                return created;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                App.Log.Error("the key for protected texts", e);
                // Good for this run only: nothing can be kept anyway.
                return RandomNumberGenerator.GetBytes(KeySize);
            }
        }
    }
}
