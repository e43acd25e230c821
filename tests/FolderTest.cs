namespace Hopreel.Tests;

/// <summary>Has a folder of its own, for what is to outlive a run of the game.</summary>
public abstract class FolderTest : IDisposable
{
    protected readonly string folder = Directory.CreateTempSubdirectory("hopreel-").FullName;
    int kills;

    /// <summary>What a kill leaves in a data folder, in a place of its own: the killed game's threads may still write to theirs.</summary>
    protected string LeftIn(string data)
    {
        string left = Directory.CreateDirectory(Path.Combine(folder, $"{++kills}")).FullName;
        foreach (string file in Directory.GetFiles(data))
        {
            try { File.Copy(file, Path.Combine(left, Path.GetFileName(file))); }
            // It has just taken the place of an older one.
            catch (FileNotFoundException) { }
        }
        return left;
    }

    public virtual void Dispose()
    {
        const int mostTries = 100;
        for (int tries = 1; Directory.Exists(folder); tries++)
        {
            try { Directory.Delete(folder, recursive: true); }
            // So do they while it is cleared away.
            catch (IOException) when (tries < mostTries) { Thread.Sleep(10); }
        }
    }
}
