using System.Text;
using Hopreel.Phone;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// The folders of the players who share this computer: the data folder itself, and further ones in it. Within a folder, everything is as if its player had the
/// computer to themselves. A folder belongs to the player who is signed in there.
/// </summary>
public static class PlayerFolders
{
    const string NameStart = "player-";

    /// <summary>Returns the folder that was opened last, as in <see cref="AppSettings.Player"/>, for the start of the program.</summary>
    public static string FindLast(string dataFolder)
    {
        try
        {
            string last = File.ReadAllText(FileWithLast(dataFolder));
            return Directory.Exists(Path.Combine(dataFolder, last)) ? last : "";
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }

    /// <summary>Returns the player's folder, as in <see cref="AppSettings.Player"/>. Null if they have none on this computer.</summary>
    /// <param name="player">Null for the game without a name.</param>
    public static string? Find(SocialUser? player)
    {
        string data = App.Current.Settings.DataFolder;
        string[] others = Directory.Exists(data) ? Directory.GetDirectories(data, NameStart + "*") : [];
        // The oldest comes first, because a crash may have left an empty folder in which nobody is signed in.
        var folders = others.Select(static path => Path.GetFileName(path)).OrderBy(static folder => (folder.Length, folder)).Prepend("");
        return folders.FirstOrDefault(folder => Device.SocialNetwork.FindUserId(folder) == player?.Id);
    }

    /// <summary>Ends this run, and begins another one in the player's folder. Creates the folder if they have none.</summary>
    /// <param name="player">Null for the game without a name.</param>
    /// <param name="begin">
    /// Called in the new run, to sign the player in. If the program crashes before that, its next start opens the present folder again.
    /// </param>
    public static void Open(SocialUser? player, Action begin)
    {
        string folder = Find(player) ?? NewName();
        App.BeginAgain(folder, () =>
        {
            begin();
            string file = FileWithLast(App.Current.Settings.DataFolder);
            // Replaces the file in one step, so that a crash leaves either the old or the new one.
            Disk.Current.Write(file + ".new", Encoding.UTF8.GetBytes(folder), DateTime.UtcNow, flush: true);
            Disk.Current.Move(file + ".new", file);
        });
    }

    static string FileWithLast(string dataFolder) => Path.Combine(dataFolder, "last-player");

    static string NewName() =>
        Enumerable
            .Range(2, int.MaxValue - 2)
            .Select(static number => $"{NameStart}{number}")
            .First(static name => !Directory.Exists(Path.Combine(App.Current.Settings.DataFolder, name)));
}
