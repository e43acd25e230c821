namespace Hopreel.Tests;

/// <summary>Has a folder of its own, for what is to outlive a run of the game.</summary>
public abstract class FolderTest : IDisposable
{
    protected readonly string folder = Directory.CreateTempSubdirectory("hopreel-").FullName;

    public virtual void Dispose() => Directory.Delete(folder, recursive: true);
}
