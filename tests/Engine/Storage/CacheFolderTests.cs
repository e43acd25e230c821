/*
 * Checks that CacheFolder deletes old files, carries on past a folder it cannot open and leaves
 * nothing behind when a write fails. Files are made old by setting their time of last writing back
 * 70 days.
 */
namespace Hopreel.Tests.Engine.Storage;

public sealed class CacheFolderTests : FolderTest
{
    [Fact]
    public void Only_files_unused_for_a_long_time_are_deleted()
    {
        // Puts the file into a subfolder, so the cleanup has to look below the folder it is given.
        // The two files differ only in the call of MarkUsed.
        string Old(string name)
        {
            string file = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "pictures")).FullName, name);
            File.WriteAllText(file, name);
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-70));
            return file;
        }
        string used = Old("used"),
            unused = Old("unused");
        CacheFolder.MarkUsed(used);
        CacheFolder.DeleteUnused(folder);
        Assert.True(File.Exists(used));
        Assert.False(File.Exists(unused));
    }

    [LinuxFact]
    public void A_subfolder_that_cannot_be_opened_does_not_stop_the_program()
    {
        string unused = Path.Combine(folder, "unused");
        File.WriteAllText(unused, "");
        File.SetLastWriteTimeUtc(unused, DateTime.UtcNow.AddDays(-70));
        // The link leads back to the folder, so the path of the subfolder gets longer until it cannot be opened. A folder without permissions would not do,
        // because the tests may run as root, who can open it.
        string longName = new('x', 250);
        Directory.CreateDirectory(Path.Combine(folder, longName));
        Directory.CreateSymbolicLink(Path.Combine(folder, $"{longName}y"), folder);
        CacheFolder.DeleteUnused(folder);
        Assert.False(File.Exists(unused));
    }

    [Fact]
    public void Nothing_is_cached_on_a_nearly_full_disk_so_that_the_save_still_fits()
    {
        string file = Path.Combine(folder, "picture");
        // No disk has this much free space, so the write has to be refused. The next one fails
        // after its first byte, so the unfinished file has to be removed.
        CacheFolder.Write(file, static stream => stream.WriteByte(1), minFreeBytes: long.MaxValue);
        CacheFolder.Write(file, static stream =>
        {
            stream.WriteByte(1);
            throw new IOException("No space left on device");
        });
        Assert.Empty(Directory.GetFiles(folder));
        // Shows that the same path can be written under normal conditions, so the empty folder
        // above was due to the two refusals.
        CacheFolder.Write(file, static stream => stream.WriteByte(1));
        Assert.Equal([1], File.ReadAllBytes(Assert.Single(Directory.GetFiles(folder))));
    }
}
