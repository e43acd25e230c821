using System.Text.Json;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Developer;

/// <summary>
/// Saves that a tester can continue from: the files in content/saves, which contain only the differences from a new player's save, and saves that the
/// tester has stored in the folder "saves" of the game's data.
/// </summary>
public static class TestSaves
{
    const string Folder = "saves",
        Ending = ".json";

    public static string[] Names => [.. Own.Concat(App.Content.NamesIn(Folder, Ending).Order()).Distinct()];

    static string OwnFolder => Path.Combine(App.Current.Settings.DataFolder, Folder);

    static IEnumerable<string> Own =>
        Directory.Exists(OwnFolder)
            ? Directory.GetFiles(OwnFolder, "*" + Ending).Select(Path.GetFileNameWithoutExtension).OfType<string>().OrderDescending()
            : [];

    /// <summary>Stores the current save as a test save, and returns its name.</summary>
    public static string StoreCurrent()
    {
        StorageController.Instance.SaveAll();
        string name = $"{App.Clock.LocalTime:yyyy-MM-dd HH.mm.ss} level {StorageController.Progress.Level}";
        Directory.CreateDirectory(OwnFolder);
        File.WriteAllText(PathOf(name), $"{StorageController.Instance.data}");
        return name;
    }

    /// <summary>
    /// Continues from a test save, both in this game and on the game server. If the save cannot be read, logs the reason, changes nothing and returns false.
    /// </summary>
    public static bool Load(string name)
    {
        SaveUserData save;
        try
        {
            save = FieldJson.Read<SaveUserData>(File.Exists(PathOf(name)) ? File.ReadAllBytes(PathOf(name)) : App.Content.Read($"{Folder}/{name}{Ending}"));
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            App.Log.Error($"Cannot read the test save \"{name}\"", e);
            return false;
        }
        // Makes the test save count as the successor of the server's copy. Otherwise the player would be asked to choose between the two, and would
        // get gifts of the server again.
        var (old, next) = (StorageController.Progress, save.progressData);
        (next.LastSaveDate, next.SavesElsewhere, next.Moments) = (old.LastSaveDate, old.SavesElsewhere, old.Moments);
        (next.LastGrant, next.GrantedTo, next.GrantsElsewhere) = (old.LastGrant, old.GrantedTo, old.GrantsElsewhere);
        save.userData = StorageController.User;
        if (save.Part<SlotsDataLT>().levelPoints == 0)
            SlotLevel.SetLevelInSave(next.Level, save);
        ContinueFrom(save);
        return true;
    }

    /// <summary>Moves the player to another level and unlocks everything that is open there. Sets their stars to one for each level after the first.</summary>
    public static void SetLevel(int level)
    {
        var save = StorageController.Instance.data;
        level = Math.Max(1, level);
        SlotLevel.SetLevelInSave(level, save);
        save.progressData.SetHiddenCurrency(level - 1, SoftCurrencyType.Stars);
        ContinueFrom(save);
    }

    static void ContinueFrom(SaveUserData save)
    {
        UIMainController.Instance.CloseAllWindowByEscape();
        GameServer.SwitchToSave(save);
    }

    static string PathOf(string name) => Path.Combine(OwnFolder, name + Ending);
}
