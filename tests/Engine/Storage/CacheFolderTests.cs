namespace Hopreel.Tests.Engine.Storage;

public class CacheFolderTests
{
    [Fact]
    public void Only_files_unused_for_a_long_time_are_deleted()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-cache-");
        string Old(string name)
        {
            string file = Path.Combine(folder.CreateSubdirectory("pictures").FullName, name);
            File.WriteAllText(file, name);
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-70));
            return file;
        }
        string used = Old("used"),
            unused = Old("unused");
        CacheFolder.MarkUsed(used);
        CacheFolder.DeleteUnused(folder.FullName);
        Assert.True(File.Exists(used));
        Assert.False(File.Exists(unused));
        folder.Delete(recursive: true);
    }

    [Fact]
    public void A_subfolder_that_cannot_be_opened_does_not_stop_the_program()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-cache-");
        string unused = Path.Combine(folder.FullName, "unused");
        File.WriteAllText(unused, "");
        File.SetLastWriteTimeUtc(unused, DateTime.UtcNow.AddDays(-70));
        // The link leads back to the folder, so the path of the subfolder gets longer until it cannot be opened. Missing permissions would not stop root.
        string longName = new('x', 250);
        folder.CreateSubdirectory(longName);
        Directory.CreateSymbolicLink(Path.Combine(folder.FullName, $"{longName}y"), folder.FullName);
        CacheFolder.DeleteUnused(folder.FullName);
        Assert.False(File.Exists(unused));
        folder.Delete(recursive: true);
    }

    [Fact]
    public void Nothing_is_cached_on_a_nearly_full_disk_so_that_the_save_still_fits()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-cache-");
        string file = Path.Combine(folder.FullName, "picture");
        CacheFolder.Write(file, static stream => stream.WriteByte(1), minFreeBytes: long.MaxValue);
        CacheFolder.Write(file, static stream =>
        {
            stream.WriteByte(1);
            throw new IOException("No space left on device");
        });
        Assert.Empty(folder.GetFiles());
        CacheFolder.Write(file, static stream => stream.WriteByte(1));
        Assert.Equal([1], File.ReadAllBytes(Assert.Single(folder.GetFiles()).FullName));
        folder.Delete(recursive: true);
    }
}
