namespace Hopreel.Bench;

/// <summary>Records of a game server that are there only while something is measured.</summary>
static class ServerRecords
{
    /// <param name="measure">Is told their file.</param>
    public static Figure[] For(Func<string, Task<Figure[]>> measure)
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-server-");
        try { return measure(Path.Combine(folder.FullName, "server.db")).GetAwaiter().GetResult(); }
        finally { folder.Delete(recursive: true); }
    }
}
