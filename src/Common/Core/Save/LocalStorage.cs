using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Common.Core.Save;

/// <summary>Reads and writes the save file, and stores the player's identity and secrets on this device.</summary>
public sealed class LocalStorage
{
    const string LossKey = "savelost",
        ComputerSecretKey = "computer",
        RemoteSecretKey = "foreign",
        SignInKey = "signed";

    static readonly PerRun<LocalStorage> instance = new(() => new());

    readonly DataFile file;

    LocalStorage() => file = new DataFile("data.json", () => Encode(CachedUserProgress!));

    /// <summary>The instance of this run. It can be used before any scene is loaded.</summary>
    public static LocalStorage Instance => instance.Value;

    /// <summary>Raised when writing the save fails. Further failures do not raise it again until the save has been written successfully.</summary>
    public event Action? SaveFailed
    {
        add => file.WriteFailed += value;
        remove => file.WriteFailed -= value;
    }

    /// <summary>The player's current save. Null until it has been read or created.</summary>
    public SaveUserData? CachedUserProgress { get; private set; }

    /// <summary>Whether the save was newly created in this run. The game server may still have an older save of the player.</summary>
    public bool isInitialSave { get; private set; }

    /// <summary>How much of the save was lost. Stored until the player has been told.</summary>
    public Loss Loss
    {
        get => (Loss)Preferences.GetInt(LossKey);
        set => Preferences.SetInt(LossKey, (int)value);
    }

    /// <summary>Returns the player's save, or creates one at the first start. Null if there is a save but it cannot be used.</summary>
    public SaveUserData? GetLocalSaves() => CachedUserProgress ??= ReadLocalSaves();

    /// <summary>Returns the cached save, or creates one without writing it to the disk.</summary>
    public SaveUserData GetNewLocalSaves()
    {
        if (CachedUserProgress != null)
            return CachedUserProgress;
        isInitialSave = true;
        return CachedUserProgress = SaveUserData.CreateInitial();
    }

    /// <summary>Replaces the player's save. The new one is written at the start of the next frame, or at once if there may be no next frame.</summary>
    public void SaveUserProgress(SaveUserData save)
    {
        CachedUserProgress = save;
        file.Save();
    }

    /// <inheritdoc cref="DataFile.IsUnreadable"/>
    public bool IsUnreadable => file.IsUnreadable;

    /// <inheritdoc cref="DataFile.Flush"/>
    public bool Flush() => file.Flush();

    /// <summary>Deletes the save, and all secrets and preferences.</summary>
    public void DeleteSave()
    {
        CachedUserProgress = null;
        file.Delete();
        ClearKeyChain();
        Preferences.DeleteAll();
    }

    /// <summary>Deletes all secrets, including the one by which game servers recognise this computer.</summary>
    public void ClearKeyChain() => ProtectedStore.DeleteAll();

    /// <summary>
    /// Returns the secret token by which the current game server recognises the player. Each server gets only the token that it has issued itself.
    /// </summary>
    public string? GetGameToken() => ProtectedStore.Get(GameTokenKey + RemoteHost);

    public void SaveGameToken(string token) => ProtectedStore.Set(GameTokenKey + RemoteHost, token);

    /// <summary>
    /// Returns the secret that proves this computer's identity to the game server. Unlike the device's ID, it is never shown, logged or sent to anybody else.
    /// Each server on another computer gets a different secret, so that its operator cannot log in to another server as the player.
    /// </summary>
    public string GetComputerSecret()
    {
        if (RemoteHost == "")
            return GetSecret(ComputerSecretKey);
        // Uses a second secret, because servers on other computers already recognise their players by it.
        return Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(GetSecret(RemoteSecretKey)), Encoding.UTF8.GetBytes(RemoteHost)));

        static string GetSecret(string key) => ProtectedStore.Get(key, static () => RandomNumberGenerator.GetHexString(64, lowercase: true));
    }

    /// <summary>
    /// Whether the game may tell the game server who the player is in the social network. The operator of a server on another computer could use that
    /// to sign in elsewhere as the player. So such a server is told only if the player has signed in while playing on it.
    /// </summary>
    public bool MayShareIdentity(string userId) => RemoteHost == "" || ProtectedStore.Get(SignInKey + RemoteHost) == userId;

    /// <summary>
    /// Whether the current game server may have learned a player's name in this folder. A server on this computer learns it wherever they have signed in. In
    /// earlier builds, they may have signed out since and played on in the same game.
    /// </summary>
    public bool HasSignedIn => RemoteHost == "" ? ProtectedStore.HasAny(SignInKey) : ProtectedStore.Get(SignInKey + RemoteHost) != null;

    /// <summary>Records that the player has signed in to the social network while playing on the current game server.</summary>
    public void RecordSignIn(string userId) => ProtectedStore.Set(SignInKey + RemoteHost, userId);

    public string? GetUserTag() => Preferences.HasKey(UserTagKey) ? Preferences.GetString(UserTagKey) : null;

    public void SaveUserTag(string tag) => Preferences.SetString(UserTagKey, tag);

    static string RemoteHost => ResourceManager.GetGeneralSettings().RemoteHost;

    static ServerEnvironment Server => ResourceManager.GetGeneralSettings().environment;

    static string GameTokenKey =>
        Server switch
        {
            ServerEnvironment.Production => "p_game_token",
            ServerEnvironment.OfficeLan => "office_game_token",
            _ => "game_token",
        };

    static string UserTagKey =>
        Server switch
        {
            ServerEnvironment.Production => "p_usertag",
            ServerEnvironment.OfficeLan => "office_usertag",
            _ => "game_usertag",
        };

    SaveUserData? ReadLocalSaves()
    {
        var (save, loss) = file.Read(Decode);
        // Also resets the recorded loss if the save was unreadable in an earlier run but can be read now, because then nothing is lost.
        if (loss != Loss.Nothing || Loss == Loss.Unreadable)
            Loss = loss;
        if (save == null)
        {
            if (loss != Loss.Nothing)
                return null;
            isInitialSave = true;
            SaveUserProgress(save = SaveUserData.CreateInitial());
        }
        return save;
    }

    static byte[] Encode(SaveUserData save)
    {
        var json = Checksum.Add(FieldJson.WriteBytes(save));
        if (ResourceManager.GetGeneralSettings().DontEncryptLocalSaves)
            return json;
        var cipher = StringCipher.EncryptToBytes(json, StringCipher.FilePassPhrase);
        var text = new byte[Base64.GetMaxEncodedToUtf8Length(cipher.Length)];
        Base64.EncodeToUtf8(cipher, text, out _, out _);
        return text;
    }

    static SaveUserData Decode(byte[] content, Action<string> leaveOut)
    {
        var text = Encoding.UTF8.GetString(content);
        bool isPlain = text.StartsWith('{');
        if (!isPlain)
            text = StringCipher.Decrypt(text, StringCipher.FilePassPhrase);
        if (!text.Contains("\"progressData\""))
            throw new InvalidDataException("this is not a save of the game");
        string json = Checksum.Remove(text);
        // Always accepts plain text with a checksum, because the game itself has written it. Otherwise a wrong setting could cost players their save.
        if (isPlain && json == text && !ResourceManager.GetGeneralSettings().AcceptsEditedSaves)
            throw new InvalidDataException("it was written or edited by hand");
        return FieldJson.ReadWhatFits<SaveUserData>(json, leaveOut);
    }
}
