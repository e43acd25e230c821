using System.Text.Json;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Developer;

/// <summary>
/// Games to go on from: the files of content/saves, which say only what is different from a new player, and those that a tester has
/// kept, in the folder "saves" among the game's data.
/// </summary>
public static class TestSaves
{
    const string Folder = "saves", Ending = ".json";

    public static string[] Names => [.. Own.Concat(App.Content.NamesIn(Folder, Ending)).Distinct()];

    static string OwnFolder => Path.Combine(App.Current.Settings.DataFolder, Folder);

    static IEnumerable<string> Own =>
        Directory.Exists(OwnFolder) ? Directory.GetFiles(OwnFolder, "*" + Ending).Select(Path.GetFileNameWithoutExtension).OfType<string>().OrderDescending() : [];

    /// <summary>Keeps the game as it is now, and returns the name that it got.</summary>
    public static string Keep()
    {
        StorageController.Instance!.SaveAll();
        string name = $"{App.Clock.Local:yyyy-MM-dd HH.mm.ss} level {StorageController.Progress.Level}";
        Directory.CreateDirectory(OwnFolder);
        File.WriteAllText(PathOf(name), $"{StorageController.Instance.data}");
        return name;
    }

    /// <summary>Goes on from one, here and on the game server. False, with the reason in the log, when it cannot be read; then nothing changes.</summary>
    public static bool Load(string name)
    {
        SaveUserData save;
        try
        {
            save = FieldJson.Read<SaveUserData>(File.Exists(PathOf(name)) ? File.ReadAllBytes(PathOf(name)) : App.Content.Read($"{Folder}/{name}{Ending}"));
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            App.Log.Error($"the test save \"{name}\"", e);
            return false;
        }
        // It follows the server's copy, which would be asked for otherwise, and no gift of the server comes again.
        var (old, next) = (StorageController.Progress, save.progressData);
        (next.LastSaveDate, next.SavesElsewhere, next.Moments) = (old.LastSaveDate, old.SavesElsewhere, old.Moments);
        (next.LastGrant, next.GrantedTo, next.GrantsElsewhere) = (old.LastGrant, old.GrantedTo, old.GrantsElsewhere);
        save.userData = StorageController.User;
        if (save.Part<SlotsDataLT>().levelPoints < 0) SlotLevel.ComeTo(next.Level, save);
        GoOn(save);
        return true;
    }

    /// <summary>The same player at another level, with all that is open there and the stars that its fairs ask for.</summary>
    public static void ComeTo(int level)
    {
        var save = StorageController.Instance!.data;
        level = Math.Max(1, level);
        SlotLevel.ComeTo(level, save);
        save.progressData.SetHiddenCurrency(level - 1, SoftCurrencyType.Stars);
        GoOn(save);
    }

    static void GoOn(SaveUserData save)
    {
        UIMainController.Instance.CloseAllWindowByEscape();
        GameServer.Adopt(save);
    }

    static string PathOf(string name) => Path.Combine(OwnFolder, name + Ending);
}
