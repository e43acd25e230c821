using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Common.Core.Save;

/// <summary>The save file and what else this device keeps of the player.</summary>
public sealed class LocalStorage
{
    const string LossKey = "savelost", ComputerSecretKey = "computer", GuestKey = "signed", HasTokensKey = "tokens", ForeignSecretKey = "foreign";

    static readonly PerRun<LocalStorage> instance = new(() => new());

    readonly KeptFile file;

    LocalStorage() => file = new KeptFile("data.json", () => Encode(CachedUserProgress!));

    /// <summary>The one of this run, which there is before any scene.</summary>
    public static LocalStorage Instance => instance.Value;

    /// <summary>Raised when the save can no longer be written; again only after it could.</summary>
    public event Action? CannotSave
    {
        add => file.Refused += value;
        remove => file.Refused -= value;
    }

    /// <summary>The save last read or written.</summary>
    public SaveUserData? CachedUserProgress { get; private set; }

    /// <summary>The save is a new one of this run: the game server may still have the player's own.</summary>
    public bool isInitialSave { get; private set; }

    /// <summary>What was lost of the save. It stays until the player has been told.</summary>
    public Loss Loss
    {
        get => (Loss)Preferences.GetInt(LossKey);
        set => Preferences.SetInt(LossKey, (int)value);
    }

    /// <summary>The player's save, a new one at the first start, or null when what there was is damaged.</summary>
    public SaveUserData? GetLocalSaves() => CachedUserProgress ??= ReadLocalSaves();

    /// <summary>The cached save or a new one, which is not written yet.</summary>
    public SaveUserData GetNewLocalSaves()
    {
        if (CachedUserProgress != null) return CachedUserProgress;
        isInitialSave = true;
        return CachedUserProgress = SaveUserData.CreateInitial();
    }

    /// <summary>Keeps this save from now on. It is written before the next frame.</summary>
    public void SaveUserProgress(SaveUserData save)
    {
        CachedUserProgress = save;
        file.Save();
    }

    /// <inheritdoc cref="KeptFile.Finish"/>
    public bool Finish() => file.Finish();

    /// <summary>Removes everything that this device knows of the player.</summary>
    public void DeleteSave()
    {
        CachedUserProgress = null;
        file.Delete();
        new SafeFile(PathOf("playerInfo.json")).Delete();
        ClearKeyChain();
        Preferences.DeleteAll();
        if (Directory.Exists(PathOf("Images"))) Directory.Delete(PathOf("Images"), recursive: true);
    }

    /// <summary>Forgets all secrets, and with them who this device is.</summary>
    public void ClearKeyChain() => ProtectedStore.DeleteAll();

    /// <summary>What the game server knows this player by. A secret, which earlier builds kept in the preferences.</summary>
    public string? GetGameToken()
    {
        // They had one for all servers. It counts where he plays now.
        return Find(GameTokenKey + ForeignHost) ?? (ProtectedStore.Get(HasTokensKey) == null ? Find(GameTokenKey) : null);

        static string? Find(string key) => ProtectedStore.Get(key) ?? GetText(key);
    }

    public void SaveGameToken(string token)
    {
        ProtectedStore.Set(GameTokenKey + ForeignHost, token);
        ProtectedStore.Set(HasTokensKey, "");
        if (ForeignHost != "") ProtectedStore.Get(ForeignSecretKey, MakeSecret);
    }

    /// <summary>
    /// Proves to the game server that it is this computer. Nobody else ever sees it: unlike the device's id, it is neither shown nor logged nor
    /// written to anybody. Each server is told another one, and the token that it gave itself: so whoever runs one cannot play elsewhere as his guests.
    /// </summary>
    public string GetComputerSecret()
    {
        string secret = ProtectedStore.Get(ComputerSecretKey, static () =>
        {
            ProtectedStore.Get(ForeignSecretKey, MakeSecret);
            return MakeSecret();
        });
        // Earlier builds told all servers the same. Who has played at several of them is found by that on the first other computer where he plays now.
        bool isKnownByIt = ProtectedStore.Get(ForeignSecretKey) == null && StorageController.Progress.GrantsElsewhere.Count > 0;
        return ForeignHost == "" || isKnownByIt ? secret : Convert.ToHexStringLower(
            HMACSHA256.HashData(Encoding.UTF8.GetBytes(ProtectedStore.Get(ForeignSecretKey, MakeSecret)), Encoding.UTF8.GetBytes(ForeignHost)));
    }

    /// <summary>
    /// Whether the game server may hear who the player is in the social network. Whoever runs one on another computer could sign in elsewhere with what it
    /// hears, so there he must have signed in himself.
    /// </summary>
    public bool HasSigned(string guest)
    {
        // Who had signed before this was kept goes on as he is where he plays now.
        if (ProtectedStore.Get(GuestKey) == null) NoteSigned(guest);
        return ForeignHost == "" || ProtectedStore.Get(GuestKey + ForeignHost) == guest;
    }

    public void NoteSigned(string guest)
    {
        ProtectedStore.Set(GuestKey, guest);
        ProtectedStore.Set(GuestKey + ForeignHost, guest);
    }

    public string? GetUserTag() => GetText(UserTagKey);

    public void SaveUserTag(string tag) => Preferences.SetString(UserTagKey, tag);

    static string MakeSecret() => RandomNumberGenerator.GetHexString(64, lowercase: true);

    static string ForeignHost => ResourceManager.GetGeneralSettings().ForeignHost;

    static ServerEnvironment Server => ResourceManager.GetGeneralSettings().environment;

    static string GameTokenKey => Server switch
    {
        ServerEnvironment.Production => "p_game_token",
        ServerEnvironment.OfficeLan => "office_game_token",
        _ => "game_token",
    };

    static string UserTagKey => Server switch
    {
        ServerEnvironment.Production => "p_usertag",
        ServerEnvironment.OfficeLan => "office_usertag",
        _ => "game_usertag",
    };

    static string? GetText(string key) => Preferences.HasKey(key) ? Preferences.GetString(key) : null;

    static string PathOf(string name) => Path.Combine(App.Current.Settings.DataFolder, name);

    SaveUserData? ReadLocalSaves()
    {
        var (save, loss) = file.Read(Decode);
        // What could not be read in another run is there again.
        if (loss != Loss.Nothing || Loss == Loss.Unreadable) Loss = loss;
        if (save == null)
        {
            if (loss != Loss.Nothing) return null;
            isInitialSave = true;
            SaveUserProgress(save = SaveUserData.CreateInitial());
        }
        save.ReadEarlierBuild();
        return save;
    }

    static byte[] Encode(SaveUserData save)
    {
        var json = Checksum.Add(FieldJson.WriteBytes(save));
        if (ResourceManager.GetGeneralSettings().DontEncryptLocalSaves) return json;
        var cipher = StringCipher.EncryptToBytes(json, StringCipher.FilePassPhrase);
        var text = new byte[Base64.GetMaxEncodedToUtf8Length(cipher.Length)];
        Base64.EncodeToUtf8(cipher, text, out _, out _);
        return text;
    }

    static SaveUserData Decode(byte[] content, Action<string> leaveOut)
    {
        var text = Encoding.UTF8.GetString(content);
        bool isPlain = text.StartsWith('{');
        if (!isPlain) text = StringCipher.Decrypt(text, StringCipher.FilePassPhrase);
        if (!text.Contains("\"progressData\"")) throw new InvalidDataException("this is no save of the game");
        string json = Checksum.Remove(text);
        // What the game itself has written in plain text has a checksum. It counts: a slip in the settings must cost nobody his save.
        if (isPlain && json == text && !ResourceManager.GetGeneralSettings().TakesHandmadeSaves) throw new InvalidDataException("it was written by hand");
        return FieldJson.ReadWhatFits<SaveUserData>(json, leaveOut);
    }
}
