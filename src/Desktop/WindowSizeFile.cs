/*
 * Keeps the size as text such as 540x960 in one small file, which Read checks with the same parser
 * and limits as the --size option.
 */
namespace Hopreel.Desktop;

/// <summary>Stores the size that the player has given the window, for the next start.</summary>
sealed class WindowSizeFile(string folder)
{
    readonly string file = Path.Combine(folder, "window");

    /// <summary>
    /// Null if the file is missing, unreadable or invalid, as on the first start.
    /// </summary>
    public (int Width, int Height)? Read()
    {
        try
        {
            return Options.TryReadSize(File.ReadAllText(file), out var size) ? size : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public void Write((int Width, int Height) size)
    {
        try
        {
            File.WriteAllText(file, $"{size.Width}x{size.Height}");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }
}
