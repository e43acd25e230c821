namespace Hopreel.Bench;

/// <summary>Provides a temporary database for a game server while something is measured.</summary>
static class TemporaryDatabase
{
    /// <param name="measure">Called with the path of the database file.</param>
    public static Figure[] Use(Func<string, Task<Figure[]>> measure)
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-server-");
        try
        {
            return measure(Path.Combine(folder.FullName, "server.db")).GetAwaiter().GetResult();
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
