namespace Hopreel.Engine.Storage;

/// <summary>Writes nothing over what another folder brings that comes to the place of the run's own.</summary>
public sealed class LockedDisk(FolderLock folder) : Disk
{
    public override FileStream Create(string path) =>
        folder.IsAnother ? throw new IOException("another disk is there now; start the game again to go on with what it has") : base.Create(path);
}
