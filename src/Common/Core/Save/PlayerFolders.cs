using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Hopreel.Phone;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// The folders of the players who share this computer. Within their folder, everything is as if a player had the computer to themselves. This list is a file in
/// the data folder.
/// </summary>
public sealed class PlayerFolders
{
    /// <summary>The folder that was opened last, as in <see cref="AppSettings.Player"/>.</summary>
    public string last = "";

    /// <summary>Whose each folder is: a hash of the player's id in the guest book (the game's own accounts), or "" for the game without a name.</summary>
    public Dictionary<string, string> owners = [];

    /// <summary>Returns the folder that was opened last, for the start of the program.</summary>
    public static string FindLast(string dataFolder)
    {
        try
        {
            return Read(dataFolder).last;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }

    /// <summary>Returns the player's folder, as in <see cref="AppSettings.Player"/>. Null if they have none on this computer.</summary>
    /// <param name="player">Null for the game without a name.</param>
    public static string? Find(SocialUser? player) => ReadNow().FolderOf(player);

    /// <summary>Ends this run, and begins another one in the player's folder. Creates the folder if they have none.</summary>
    /// <param name="player">Null for the game without a name.</param>
    /// <param name="begin">Called in the new run. If the program crashes before that, its next start opens the present folder again.</param>
    public static void Open(SocialUser? player, Action begin)
    {
        var folders = ReadNow();
        folders.last = folders.FolderOf(player) ?? NewName();
        folders.owners[folders.last] = HashOf(player);
        App.BeginAgain(folders.last, () =>
        {
            begin();
            folders.Write();
        });
    }

    // The player may have signed in since the open folder was entered in the list.
    static PlayerFolders ReadNow()
    {
        var settings = App.Current.Settings;
        var folders = Read(settings.DataFolder);
        if (Device.SocialNetwork.User is { } user)
            folders.owners[settings.Player] = HashOf(user);
        else
            folders.owners.TryAdd(settings.Player, HashOf(null));
        return folders;
    }

    static PlayerFolders Read(string dataFolder)
    {
        try
        {
            return FieldJson.Read<PlayerFolders>(File.ReadAllBytes(FileIn(dataFolder)));
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException or JsonException)
        {
            return new();
        }
    }

    static string FileIn(string dataFolder) => Path.Combine(dataFolder, "players.json");

    static string NewName() =>
        Enumerable
            .Range(2, int.MaxValue - 2)
            .Select(static number => $"player-{number}")
            .First(static name => !Directory.Exists(Path.Combine(App.Current.Settings.DataFolder, name)));

    static string HashOf(SocialUser? player) => player == null ? "" : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(player.Id)));

    string? FolderOf(SocialUser? player) => owners.Where(folder => folder.Value == HashOf(player)).Select(static folder => folder.Key).FirstOrDefault();

    // Replaces the file in one step, so that a crash leaves either the old or the new one.
    void Write()
    {
        string file = FileIn(App.Current.Settings.DataFolder);
        Disk.Current.Write(file + ".new", FieldJson.WriteBytes(this), DateTime.UtcNow, flush: true);
        Disk.Current.Move(file + ".new", file);
    }
}
