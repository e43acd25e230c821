using System.Buffers.Text;
using System.Text;

namespace Hopreel.Game.Core.Save;

/// <summary>
/// The save file and what else this device keeps of the player. The file is written at most once a frame, and it
/// never breaks what changed the save: a failed write is reported and tried again.
/// </summary>
public sealed class LocalStorage
{
    const float SecondsToRetry = 10;
    const string LastSaveDateKey = "Userconf.LastSaveDate", SaveLostKey = "savelost";

    readonly SafeFile file = new(PathOf("data.json"));
    bool writeWaits, writeFails;

    public LocalStorage() => App.Quitting += () => { if (writeWaits) Write(); };

    /// <summary>Raised once when the save can no longer be written, until it can be again.</summary>
    public event Action? CannotSave;

    /// <summary>The save last read or written.</summary>
    public SaveUserData? CachedUserProgress { get; private set; }

    /// <summary>A new save stands in for one that could not be read: the game server may still have the player's own.</summary>
    public bool isInitialSave { get; private set; }

    /// <summary>The save file was damaged, and so was its copy; both are kept aside. True until the player has been told.</summary>
    public bool IsSaveLost
    {
        get => Preferences.GetInt(SaveLostKey) == 1;
        set => Preferences.SetInt(SaveLostKey, value ? 1 : 0, saveNow: true);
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

    /// <summary>Writes before the next frame; at once, and safe against a power cut, when the player is leaving.</summary>
    public void SaveUserProgress(SaveUserData save)
    {
        CachedUserProgress = save;
        save.progressData.TryInitCurrency();
        if (IsLeaving) Write();
        else if (!writeWaits)
        {
            writeWaits = true;
            App.Current.Post(WriteIfWaiting);
        }
    }

    /// <summary>Forgets the save; the file stays.</summary>
    public void ClearSave()
    {
        WriteIfWaiting();
        CachedUserProgress = null;
        writeWaits = false;
    }

    /// <summary>Removes everything that this device knows of the player.</summary>
    public void DeleteSave()
    {
        CachedUserProgress = null;
        writeWaits = false;
        file.Delete();
        new SafeFile(PathOf("analyticsOffline.json")).Delete();
        new SafeFile(PathOf("playerInfo.json")).Delete();
        if (Directory.Exists(PathOf("Images"))) Directory.Delete(PathOf("Images"), recursive: true);
        ProtectedStore.Delete(GameTokenKey);
        Preferences.DeleteAll();
        Preferences.Save();
    }

    /// <summary>What the game server knows this player by. A secret.</summary>
    public string? GetGameToken() => ProtectedStore.Get(GameTokenKey);

    public void SaveGameToken(string token) => ProtectedStore.Set(GameTokenKey, token);

    public string? GetUserTag() => Preferences.HasKey(UserTagKey) ? Preferences.GetString(UserTagKey) : null;

    public void SaveUserTag(string tag) => Preferences.SetString(UserTagKey, tag, saveNow: true);

    /// <summary>The server's date of the last save that it took; −1 before the first.</summary>
    public long GetLastSaveDate() => long.TryParse(Preferences.GetString(LastSaveDateKey), out long date) ? date : -1;

    public void SetLastSaveDate(string date) => Preferences.SetString(LastSaveDateKey, date, saveNow: true);

    static bool IsLeaving => App.Current.HasQuit || !App.Current.HasFocus;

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

    static string PathOf(string name) => Path.Combine(App.Current.Settings.DataFolder, name);

    SaveUserData? ReadLocalSaves()
    {
        var (save, damaged) = file.Read(Decode);
        if (save == null && damaged)
        {
            App.Log.Error("the save and its copy are damaged: the player starts anew");
            IsSaveLost = true;
            return null;
        }
        if (save == null) SaveUserProgress(save = SaveUserData.CreateInitial());
        save.progressData.LastSaveDate = GetLastSaveDate();
        return save;
    }

    void WriteIfWaiting()
    {
        if (writeWaits) Write();
    }

    void Write()
    {
        writeWaits = false;
        Exception? problem;
        try { problem = file.Write(Encode(CachedUserProgress!), flush: IsLeaving); }
        catch (Exception e) { problem = e; }

        bool failedBefore = writeFails;
        writeFails = problem != null;
        if (problem == null) return;

        App.Log.Error("saving", problem);
        writeWaits = true;
        App.After(SecondsToRetry, WriteIfWaiting);
        if (!failedBefore) CannotSave.Raise();
    }

    static byte[] Encode(SaveUserData save)
    {
        var json = FieldJson.WriteBytes(save);
        if (ResourceManager.GetGeneralSettings().DontEncryptLocalSaves) return json;
        var cipher = StringCipher.EncryptToBytes(json, StringCipher.FilePassPhrase);
        var text = new byte[Base64.GetMaxEncodedToUtf8Length(cipher.Length)];
        Base64.EncodeToUtf8(cipher, text, out _, out _);
        return text;
    }

    static SaveUserData Decode(byte[] content)
    {
        var text = Encoding.UTF8.GetString(content);
        if (!text.StartsWith('{')) text = StringCipher.Decrypt(text, StringCipher.FilePassPhrase);
        if (!text.Contains("\"progressData\"")) throw new InvalidDataException("this is no save of the game");
        return FieldJson.Read<SaveUserData>(text);
    }
}
